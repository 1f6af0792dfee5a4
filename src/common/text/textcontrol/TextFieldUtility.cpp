#include "textcontrol/TextFieldUtility.h"

#include <algorithm>

#include "textcontrol/TextFont.h"

std::int32_t TextSizeCodePercent(std::int32_t size, std::uint32_t code) {
    std::optional<std::int32_t> scaled;
    TextFontResolveSize(scaled, size, size, static_cast<std::uint16_t>(std::clamp(code, 1u, LastTextSizePercentCode)));
    return scaled.value_or(size);
}

std::u16string WideStringReplaceAny(std::u16string_view source, std::span<const STextReplacement> replacements) {
    std::u16string result;
    while (!source.empty()) {
        const auto found = std::ranges::find_if(replacements, [source](const STextReplacement& pair) {
            return !pair.pattern.empty() && source.starts_with(pair.pattern);
        });
        if (found != replacements.end()) {
            result += found->replacement;
            source.remove_prefix(found->pattern.size());
        } else {
            result += source.front();
            source.remove_prefix(1);
        }
    }
    return result;
}

std::u16string WideStringReplace(std::u16string_view source, std::u16string_view pattern,
                                 std::u16string_view replacement) {
    return WideStringReplaceAny(source, {{{pattern, replacement}}});
}

std::uint32_t GetIndexedValue(std::uint32_t index, std::span<const std::uint32_t> values) {
    return index != 0 && index <= values.size() ? values[index - 1] : 0;
}
