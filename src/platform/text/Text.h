// Code pages and comparison. Text inside the program is UTF-16; narrow text is data in one of the code pages below.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

enum class CodePage : std::uint32_t {
    Japanese = 932,  ///< Names in archives, picture containers and animations, and some texts of scripts.
    Chinese = 950,   ///< Text in the game's data, traditional Chinese.
    Utf8 = 65001,
};

/// What the code page can't say becomes a substitute character, and the rest goes on.
std::u16string MbToWide(std::string_view text, CodePage page = CodePage::Chinese);
std::string WideToMb(std::u16string_view text, CodePage page = CodePage::Chinese);

/// UTF-8, for the system around the program.
std::string ToUtf8(std::u16string_view text);
std::u16string FromUtf8(std::string_view text);

/// Whether the byte starts a character of two bytes.
bool IsLeadByte(std::uint8_t byte, CodePage page = CodePage::Chinese);

/// Ordinal comparison without case: below, equal to or above 0. Archives are sorted by it, by readers and tools alike.
int CompareNoCase(std::u16string_view a, std::u16string_view b);
/// For containers whose keys don't distinguish case.
struct LessNoCase {
    using is_transparent = void;
    bool operator()(std::u16string_view a, std::u16string_view b) const { return CompareNoCase(a, b) < 0; }
};
std::u16string ToLower(std::u16string_view text);
