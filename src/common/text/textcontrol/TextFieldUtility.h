// Small helpers of those who write texts into fields.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

/// Size codes 1 to 7 stand for 25, 50, 75, 100, 150, 200 and 300 percent; others for the nearest of them.
std::int32_t TextSizeCodePercent(std::int32_t size, std::uint32_t code);

struct STextReplacement {
    std::u16string_view pattern;
    std::u16string_view replacement;
};
/// Replaces from the start on; where several patterns begin at the same place, the first of the list.
std::u16string WideStringReplaceAny(std::u16string_view source, std::span<const STextReplacement> replacements);
std::u16string WideStringReplace(std::u16string_view source, std::u16string_view pattern,
                                 std::u16string_view replacement);

/// The index counts from 1. 0 when there is no such value.
std::uint32_t GetIndexedValue(std::uint32_t index, std::span<const std::uint32_t> values);
