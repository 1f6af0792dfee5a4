#include "text/Text.h"

#include <glib.h>
#include <iconv.h>

#include <algorithm>
#include <span>
#include <vector>

namespace {

constexpr char16_t SubstituteWide = u'?';
constexpr char SubstituteNarrow = '?';

/// A block of double-byte codes for user-defined characters: in Unicode, these follow each other from `first` on.
struct UserRange {
    std::uint16_t begin, end;  // both included
    char16_t first;
};
constexpr UserRange ChineseUserRanges[] = {
    {0xFA40, 0xFEFE, 0xE000},
    {0x8E40, 0xA0FE, 0xE311},
    {0x8140, 0x8DFE, 0xEEB8},
    {0xC6A1, 0xC8FE, 0xF6B1},
};
constexpr UserRange JapaneseUserRanges[] = {{0xF040, 0xF9FC, 0xE000}};

/// Some characters, like 十, ═ and 髙, have two codes. Whether this is the one that is understood, but never written.
bool IsOnlyRead(unsigned code, CodePage page) {
    if (page == CodePage::Japanese) {
        return code >= 0xED40 && code <= 0xEEFC;
    }
    return (code >= 0xA2A4 && code <= 0xA2A7) || code == 0xA2CC || code == 0xA2CE;
}

bool IsTrailByte(std::uint8_t byte, CodePage page) {
    if (page == CodePage::Japanese) {
        return byte >= 0x40 && byte <= 0xFC && byte != 0x7F;
    }
    return (byte >= 0x40 && byte <= 0x7E) || (byte >= 0xA1 && byte <= 0xFE);
}

/// Both directions of one double-byte code page, filled once.
class PageTable {
public:
    explicit PageTable(CodePage page) : m_page(page), m_toWide(0x10000), m_toCode(0x10000) {
        AddFromSystem();
        if (page == CodePage::Chinese) {
            AddUserRanges(ChineseUserRanges);
        } else {
            AddUserRanges(JapaneseUserRanges);
        }
    }

    static const PageTable& Of(CodePage page) {
        static const PageTable chinese(CodePage::Chinese);
        static const PageTable japanese(CodePage::Japanese);
        return page == CodePage::Japanese ? japanese : chinese;
    }

    char16_t ToWide(std::uint16_t code) const { return m_toWide[code]; }            ///< 0: no such character.
    std::uint16_t ToCode(char16_t character) const { return m_toCode[character]; }  ///< 0: no such character.

private:
    void Add(unsigned code, char16_t character) {
        m_toWide[code] = character;
        if (m_toCode[character] == 0 && !IsOnlyRead(code, m_page)) {
            m_toCode[character] = static_cast<std::uint16_t>(code);
        }
    }

    void AddFromSystem() {
        const iconv_t converter = iconv_open("UTF-16LE", m_page == CodePage::Japanese ? "CP932" : "CP950");
        for (unsigned lead = 0; lead < 0x100; ++lead) {
            if (!IsLeadByte(static_cast<std::uint8_t>(lead), m_page)) {
                // What the page leaves open below 0x100 stands for itself.
                const char16_t character = Convert(converter, {static_cast<char>(lead)});
                Add(lead, character != 0 ? character : static_cast<char16_t>(lead));
                continue;
            }
            for (unsigned trail = 0x40; trail < 0xFF; ++trail) {
                const char16_t character = Convert(converter, {static_cast<char>(lead), static_cast<char>(trail)});
                if (character != 0) {
                    Add(lead << 8 | trail, character);
                }
            }
        }
        iconv_close(converter);
    }

    static char16_t Convert(iconv_t converter, std::string code) {
        char16_t character[2] = {};
        char* from = code.data();
        char* to = reinterpret_cast<char*>(character);
        std::size_t fromLeft = code.size();
        std::size_t toLeft = sizeof character;
        iconv(converter, nullptr, nullptr, nullptr, nullptr);
        const bool converted = iconv(converter, &from, &fromLeft, &to, &toLeft) == 0;
        return converted && toLeft == sizeof(char16_t) ? character[0] : u'\0';
    }

    void AddUserRanges(std::span<const UserRange> ranges) {
        for (const UserRange& range : ranges) {
            char16_t character = range.first;
            for (unsigned code = range.begin; code <= range.end; ++code) {
                if (!IsTrailByte(static_cast<std::uint8_t>(code), m_page)) {
                    continue;
                }
                if (m_toWide[code] == 0) {
                    Add(code, character);
                }
                ++character;
            }
        }
    }

    CodePage m_page;
    std::vector<char16_t> m_toWide;
    std::vector<std::uint16_t> m_toCode;
};

void AppendCodePoint(std::u16string& text, char32_t c) {
    if (c < 0x10000) {
        text += static_cast<char16_t>(c);
    } else {
        text += static_cast<char16_t>(0xD7C0 + (c >> 10));
        text += static_cast<char16_t>(0xDC00 + (c & 0x3FF));
    }
}

constexpr char16_t Replacement = 0xFFFD;

/// How many bytes follow a first byte of UTF-8, or -1.
int FollowingBytes(std::uint8_t byte) {
    return byte < 0x80                   ? 0
           : byte >= 0xC2 && byte < 0xE0 ? 1
           : (byte & 0xF0) == 0xE0       ? 2
           : byte >= 0xF0 && byte < 0xF5 ? 3
                                         : -1;
}

char16_t FoldCase(char16_t c) {
    const gunichar lower = g_unichar_tolower(c);
    return lower < 0x10000 ? static_cast<char16_t>(lower) : c;
}

}  // namespace

std::u16string MbToWide(std::string_view text, CodePage page) {
    if (page == CodePage::Utf8) {
        return FromUtf8(text);
    }
    const PageTable& table = PageTable::Of(page);
    std::u16string wide;
    wide.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        std::uint16_t code = static_cast<std::uint8_t>(text[i]);
        if (IsLeadByte(static_cast<std::uint8_t>(code), page)) {
            if (i + 1 == text.size()) {
                wide += SubstituteWide;
                break;
            }
            code = static_cast<std::uint16_t>(code << 8 | static_cast<std::uint8_t>(text[++i]));
        }
        const char16_t character = table.ToWide(code);
        wide += character != 0 || code == 0 ? character : SubstituteWide;
    }
    return wide;
}

std::string WideToMb(std::u16string_view text, CodePage page) {
    if (page == CodePage::Utf8) {
        return ToUtf8(text);
    }
    const PageTable& table = PageTable::Of(page);
    std::string narrow;
    narrow.reserve(text.size() * 2);
    for (const char16_t character : text) {
        const std::uint16_t code = table.ToCode(character);
        if (code >= 0x100) {
            narrow += static_cast<char>(code >> 8);
        }
        narrow += code != 0 || character == 0 ? static_cast<char>(code) : SubstituteNarrow;
    }
    return narrow;
}

std::string ToUtf8(std::u16string_view text) {
    std::string narrow;
    narrow.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        char32_t c = text[i];
        const bool pair = c >= 0xD800 && c < 0xDC00 && i + 1 < text.size() && (text[i + 1] & 0xFC00) == 0xDC00;
        if (pair) {
            c = 0x10000 + ((c & 0x3FF) << 10) + (text[++i] & 0x3FF);
        } else if (c >= 0xD800 && c < 0xE000) {
            c = Replacement;
        }
        if (c < 0x80) {
            narrow += static_cast<char>(c);
            continue;
        }
        const int following = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        narrow += static_cast<char>((0xFF00 >> (following + 1) & 0xFF) | (c >> (6 * following)));
        for (int shift = 6 * (following - 1); shift >= 0; shift -= 6) {
            narrow += static_cast<char>(0x80 | ((c >> shift) & 0x3F));
        }
    }
    return narrow;
}

std::u16string FromUtf8(std::string_view text) {
    constexpr char32_t Smallest[] = {0, 0x80, 0x800, 0x10000};
    std::u16string wide;
    wide.reserve(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        const std::uint8_t first = static_cast<std::uint8_t>(text[i]);
        const int following = FollowingBytes(first);
        char32_t c = following <= 0 ? first : first & (0x3F >> following);
        int read = 0;
        while (read < following && i + 1 < text.size() && (text[i + 1] & 0xC0) == 0x80) {
            c = c << 6 | (text[++i] & 0x3F);
            ++read;
        }
        const bool good = following >= 0 && read == following && c >= Smallest[following] && c < 0x110000 &&
                          (c < 0xD800 || c >= 0xE000);
        AppendCodePoint(wide, good ? c : Replacement);
    }
    return wide;
}

bool IsLeadByte(std::uint8_t byte, CodePage page) {
    switch (page) {
        case CodePage::Japanese:
            return (byte >= 0x81 && byte <= 0x9F) || (byte >= 0xE0 && byte <= 0xFC);
        case CodePage::Chinese:
            return byte >= 0x81 && byte <= 0xFE;
        case CodePage::Utf8:
            break;
    }
    return false;
}

int CompareNoCase(std::u16string_view a, std::u16string_view b) {
    const std::size_t common = std::min(a.size(), b.size());
    for (std::size_t i = 0; i < common; ++i) {
        const int difference = FoldCase(a[i]) - FoldCase(b[i]);
        if (difference != 0) {
            return difference;
        }
    }
    return a.size() < b.size() ? -1 : a.size() > b.size() ? 1 : 0;
}

std::u16string ToLower(std::u16string_view text) {
    std::u16string lower(text);
    std::transform(lower.begin(), lower.end(), lower.begin(), FoldCase);
    return lower;
}
