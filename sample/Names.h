// What scripts call the pictures and sounds of the game: names.txt.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class SampleNames {
public:
    /// Throws SourceMistake.
    explicit SampleNames(std::string_view source);

    const std::vector<std::string>& Backgrounds() const { return m_lists.at("backgrounds"); }
    const std::vector<std::string>& Figures() const { return m_lists.at("figures"); }
    /// Empty names are numbers that nobody has.
    const std::vector<std::string>& Music() const { return m_lists.at("music"); }
    const std::vector<std::string>& Sounds() const { return m_lists.at("sounds"); }
    const std::vector<std::string>& Voices() const { return m_lists.at("voices"); }

    /// The numbers behind the names, in the words of scripts.
    const std::string& Constants() const { return m_constants; }

private:
    void BeginList(std::string_view heading);
    void Add(std::string_view name);

    std::map<std::string, std::vector<std::string>, std::less<>> m_lists;
    std::set<std::string, std::less<>> m_names;  // of all lists
    std::string m_constants;
    std::string m_list;          // the one that grows
    std::int32_t m_speaker = 0;  // of the voices that follow
};
