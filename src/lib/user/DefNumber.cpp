// The numbers of definition files.
#include "user/DefStatements.h"

namespace {

constexpr std::size_t PrefixLength = 2;

int DigitValue(char16_t c) {
    const char16_t lower = c | 0x20;
    return c >= u'0' && c <= u'9' ? c - u'0' : c < 0x80 && lower >= u'a' && lower <= u'f' ? lower - u'a' + 10 : 16;
}

/// Bits of a digit after the prefix's letter, or 0.
int BitsOfPrefix(char16_t letter) {
    switch (letter) {
        case u'b':
        case u'B':
            return 1;
        case u'o':
        case u'O':
            return 3;
        case u'x':
        case u'X':
            return 4;
        default:
            return 0;
    }
}

bool HasPrefix(std::u16string_view text) {
    return text.size() > PrefixLength && text[0] == u'0';
}

bool AllDigits(std::u16string_view digits, int limit) {
    for (const char16_t c : digits) {
        if (DigitValue(c) >= limit) {
            return false;
        }
    }
    return true;
}

std::uint32_t ParseDecimal(std::u16string_view text) {
    const bool negative = text.starts_with(u'-');
    if (negative || text.starts_with(u'+')) {
        text.remove_prefix(1);
    }
    std::uint32_t value = 0;
    for (const char16_t c : text) {
        if (DigitValue(c) > 9) {
            break;
        }
        value = value * 10 + static_cast<std::uint32_t>(DigitValue(c));
    }
    return negative ? 0 - value : value;
}

/// The written pairs of digits are the bytes from the lowest up; missing ones are 0.
std::uint32_t ParseColor(std::u16string_view digits) {
    constexpr std::size_t DigitCount = 8;
    std::uint32_t value = 0;
    for (std::size_t i = 0; i < DigitCount; ++i) {
        value = value << 4 | static_cast<std::uint32_t>(i < digits.size() ? DigitValue(digits[i]) : 0);
    }
    return value >> 24 | (value >> 8 & 0xFF00) | (value << 8 & 0xFF0000) | value << 24;
}

}  // namespace

bool DefIsNumber(std::u16string_view text) {
    if (HasPrefix(text)) {
        const int bits = BitsOfPrefix(text[1]);
        return bits != 0 && AllDigits(text.substr(PrefixLength), 1 << bits);
    }
    if (text.empty()) {
        return false;
    }
    const bool sign = text[0] == u'+' || text[0] == u'-';
    return AllDigits(text.substr(sign ? 1 : 0), 10);
}

std::uint32_t DefParseNumber(std::u16string_view text) {
    if (!HasPrefix(text)) {
        return ParseDecimal(text);
    }
    const std::u16string_view digits = text.substr(PrefixLength);
    const bool color = text[1] == u'r' || text[1] == u'R';
    const int bits = color ? 4 : BitsOfPrefix(text[1]);
    if (bits == 0 || !AllDigits(digits, 1 << bits)) {
        return 0;
    }
    if (color) {
        return ParseColor(digits);
    }
    std::uint32_t value = 0;
    for (const char16_t c : digits) {
        value = value << bits | static_cast<std::uint32_t>(DigitValue(c));
    }
    return value;
}
