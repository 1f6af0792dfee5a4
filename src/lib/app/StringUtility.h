// Texts, numbers in texts, and parts of paths.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "text/Format.h"

std::u16string FormatStringV(std::u16string_view format, std::span<const FormatArg> args);

/// For texts of at most 1,023 characters; a longer one becomes empty and is logged.
template <typename... Args>
std::u16string FormatString(std::u16string_view format, const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    return FormatStringV(format, list);
}

/// Reads exactly as many numbers as `values` holds, separated by commas. False for anything else.
bool ParseCommaList(std::u16string_view text, std::span<std::uint32_t> values);

constexpr const char16_t* YesNoText(bool flag) {
    return flag ? u"yes" : u"no";
}
constexpr const char16_t* EnableText(bool flag) {
    return flag ? u"enable" : u"disable";
}

/// 1536 as "1.50K".
std::u16string FormatByteSize(std::uint64_t bytes);

// Both '\' and '/' separate folders. Neither they nor a '.' count at the very start.

/// Behind the last separator.
std::u16string_view PathFileName(std::u16string_view path);
/// From the last '.' on. Without one in the file's name, from the last separator on; without either, empty.
std::u16string_view PathExtension(std::u16string_view path);

enum class CombineResult { Ok = 0, Malformed = 1, TooLong = 2 };

/// Joins a folder and a path relative to it and resolves "." and "..". Here only '\' separates folders. A relative path
/// with a root of its own replaces the folder.
CombineResult CombinePath(std::u16string& out, std::size_t capacity, std::u16string_view folder,
                          std::u16string_view relative);
