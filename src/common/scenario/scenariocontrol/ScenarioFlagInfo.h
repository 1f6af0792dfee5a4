// Names and comments of the story's flags, for those who write and test it.
//
//     flags "chapter 1" "main.txt" 3 {
//         flag "met the cat";
//         comment "opens the walk";
//         separator "evening";
//         flag "stayed";
//         index 20;
//     }
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/Result.h"
#include "user/DefFileFormA.h"

struct SScenarioFlag {
    static constexpr std::int32_t Separator = -1;

    std::int32_t index = 0;  ///< Or Separator: the name is then a heading.
    std::u16string name;
    std::u16string comment;
};

class CScenarioFlagInfoSet {
public:
    std::u16string fileName;
    std::int32_t number = 0;

    /// In the order in which they were written.
    const std::vector<SScenarioFlag>& GetFlags() const { return m_flags; }
    /// A flag or a separator: they share their names. Null when there is none.
    const SScenarioFlag* Find(std::u16string_view name) const;

    /// E_OBJECT_EXISTS for a name that is taken.
    HRESULT Add(std::int32_t index, std::u16string_view name);
    SScenarioFlag& GetLast() { return m_flags.back(); }

private:
    std::vector<SScenarioFlag> m_flags;
};

class CScenarioFlagInfo {
public:
    /// The keys are made of a set's name, file and number: "name" @ file[number].
    using Sets = std::map<std::u16string, CScenarioFlagInfoSet>;

    /// Adds what the definition file holds.
    HRESULT Load(const File& file, std::uint32_t size, bool isBinary);
    const Sets& GetSets() const { return m_sets; }

private:
    Sets m_sets;
};
