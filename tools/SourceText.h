// The readable sources that the game's data is made of. A mistake in one begins with file and line, as editors jump to:
// "story/garden.txt:11: there is no command fly".
#pragma once

#include <algorithm>
#include <cstddef>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// "11: there is no command fly". Whoever knows the file puts its name in front.
struct SourceMistake : std::runtime_error {
    SourceMistake(std::size_t line, const std::string& what) : std::runtime_error(std::to_string(line) + ": " + what) {}
};

/// The folder's *.txt files, or others, in the order of their names, without hidden ones. None when it isn't there.
std::vector<std::filesystem::path> ListSources(const std::filesystem::path& folder,
                                               std::string_view extension = ".txt");

/// Leaves out a byte-order mark. Throws std::runtime_error for a file that can't be read or isn't UTF-8.
std::string ReadSource(const std::filesystem::path& file);

/// As wide as a Chinese character. Whoever writes Chinese types it without seeing the difference.
inline constexpr std::string_view WideBlank = "\u3000";
/// Without the blanks around it.
std::string_view Trim(std::string_view text);

/// What `read` throws gets the number of the line, unless it names one.
template <typename Read>
void AtSourceLine(std::size_t number, Read&& read) {
    try {
        read();
    } catch (const SourceMistake&) {
        throw;
    } catch (const std::exception& mistake) {
        throw SourceMistake(number, mistake.what());
    }
}

/// Calls read(line, number) for all lines, from 1, and returns how many there are.
template <typename Read>
std::size_t ReadSourceLines(std::string_view source, Read&& read) {
    std::size_t number = 0;
    while (!source.empty()) {
        ++number;
        std::string_view line = source.substr(0, source.find('\n'));
        source.remove_prefix(std::min(line.size() + 1, source.size()));
        line.remove_suffix(line.ends_with('\r') ? 1 : 0);
        AtSourceLine(number, [&] { read(line, number); });
    }
    return number;
}

/// What `make` throws gets the name of the file.
template <typename Make>
auto InSource(const std::filesystem::path& file, Make&& make) {
    try {
        return make();
    } catch (const SourceMistake& mistake) {
        throw std::runtime_error(file.string() + ":" + mistake.what());
    } catch (const std::exception& mistake) {
        throw std::runtime_error(file.string() + ": " + mistake.what());
    }
}

/// Calls make(text) with what stands in the file.
template <typename Make>
auto MakeFromSource(const std::filesystem::path& file, Make&& make) {
    const std::string text = ReadSource(file);
    return InSource(file, [&] { return make(std::string_view(text)); });
}
