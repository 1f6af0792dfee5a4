#include "app/LogText.h"

#include <algorithm>
#include <array>

#include "text/Text.h"

namespace {

/// The code page leaves the extension's places to its users: each has a private character from `place` on.
struct KanaRange {
    char16_t first, last;  // both included
    char16_t place;
};
constexpr std::array<KanaRange, 6> KanaRanges{{
    {u'ヽ', u'ヾ', 0xF6EA},
    {u'ゝ', u'ゞ', 0xF6EC},
    {u'々', u'々', 0xF6F0},
    {u'ー', u'ー', 0xF6F3},
    {u'ぁ', u'ん', 0xF6F7},
    {u'ァ', u'ヶ', 0xF74A},
}};

char16_t ToPlace(char16_t character) {
    for (const KanaRange& range : KanaRanges) {
        if (character >= range.first && character <= range.last) {
            return static_cast<char16_t>(range.place + (character - range.first));
        }
    }
    return character;
}

char16_t FromPlace(char16_t character) {
    for (const KanaRange& range : KanaRanges) {
        if (character >= range.place && character - range.place <= range.last - range.first) {
            return static_cast<char16_t>(range.first + (character - range.place));
        }
    }
    return character;
}

}  // namespace

std::string LogTextToBytes(std::u16string_view text) {
    std::u16string placed(text);
    std::ranges::transform(placed, placed.begin(), ToPlace);
    return WideToMb(placed);
}

std::u16string LogTextFromBytes(std::string_view bytes) {
    std::u16string text = MbToWide(bytes);
    std::ranges::transform(text, text.begin(), FromPlace);
    return text;
}
