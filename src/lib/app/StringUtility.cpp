#include "app/StringUtility.h"

#include <algorithm>
#include <array>
#include <vector>

#include "app/Log.h"

namespace {

constexpr std::size_t FormatLimit = 1023;
constexpr std::u16string_view Separators = u"\\/";
constexpr char16_t Separator = u'\\';

bool IsSpace(char16_t c) {
    return c == u' ' || (c >= u'\t' && c <= u'\r') || c == u'\u3000';
}
bool IsDigit(char16_t c) {
    return c >= u'0' && c <= u'9';
}
bool IsLetter(char16_t c) {
    return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z');
}

/// The digits of one field; blanks don't count wherever they stand. False for anything else.
bool ReadField(std::u16string_view field, std::u16string& digits) {
    constexpr std::size_t DigitLimit = 10;
    digits.clear();
    for (const char16_t c : field) {
        if (IsDigit(c)) {
            digits += c;
        } else if (!IsSpace(c)) {
            return false;
        }
    }
    return digits.size() <= DigitLimit;
}

/// The parts of a path. The root, if there is one, is its first part.
class PathParts {
public:
    bool Add(std::u16string_view path) {
        std::u16string_view rest = TakeRoot(path);
        while (!rest.empty()) {
            const std::size_t end = std::min(rest.find(Separator), rest.size());
            if (!AddPart(rest.substr(0, end))) {
                return false;
            }
            rest.remove_prefix(std::min(end + 1, rest.size()));
        }
        return true;
    }

    std::u16string Join() const {
        std::u16string path;
        for (const std::u16string_view part : m_parts) {
            path += part;
            path += Separator;
        }
        return path;
    }

private:
    std::u16string_view TakeRoot(std::u16string_view path) {
        const bool share = path.size() >= 3 && path.starts_with(u"\\\\") && path[2] != Separator;
        const bool drive = path.size() >= 3 && IsLetter(path[0]) && path[1] == u':' && path[2] == Separator;
        if (!share && !drive) {
            return path.starts_with(Separator) ? path.substr(1) : path;
        }
        const std::size_t end = std::min(path.find(Separator, 2), path.size());
        m_parts.assign(1, path.substr(0, end));
        m_hasRoot = true;
        return path.substr(std::min(end + 1, path.size()));
    }

    bool AddPart(std::u16string_view part) {
        if (part.empty()) {
            return false;
        }
        if (part.find_first_not_of(u'.') != part.npos) {
            m_parts.push_back(part);
            return true;
        }
        if (part.size() == 2 && m_parts.size() > (m_hasRoot ? 1u : 0u)) {
            m_parts.pop_back();
            return true;
        }
        return part.size() == 1;
    }

    std::vector<std::u16string_view> m_parts;
    bool m_hasRoot = false;
};

}  // namespace

std::u16string FormatStringV(std::u16string_view format, std::span<const FormatArg> args) {
    std::u16string text = FormatV(format, args);
    if (text.size() > FormatLimit) {
        LogHr(E_INSUFFICIENT_BUFFER);
        text.clear();
    }
    return text;
}

bool ParseCommaList(std::u16string_view text, std::span<std::uint32_t> values) {
    std::size_t count = 0;
    std::u16string digits;
    while (!text.empty()) {
        const std::size_t comma = text.find(u',');
        if (!ReadField(text.substr(0, comma), digits)) {
            return false;
        }
        if (digits.empty()) {
            return comma == text.npos && count == values.size() && count == 0;
        }
        std::uint64_t value = 0;
        for (const char16_t digit : digits) {
            value = value * 10 + (digit - u'0');
        }
        if (value > UINT32_MAX || count == values.size()) {
            return false;
        }
        values[count++] = static_cast<std::uint32_t>(value);
        if (comma == text.npos) {
            break;
        }
        text.remove_prefix(comma + 1);
        if (text.empty()) {
            return false;  // a comma at the end
        }
    }
    return count == values.size();
}

std::u16string FormatByteSize(std::uint64_t bytes) {
    constexpr std::array<const char16_t*, 7> Units{u"", u"K", u"M", u"G", u"T", u"P", u"E"};
    std::size_t unit = 0;
    std::uint64_t rest = 0;
    for (; bytes >= 1024 && unit + 1 < Units.size(); ++unit) {
        rest = bytes % 1024;
        bytes /= 1024;
    }
    return Format(u"%.2f%s", static_cast<double>(bytes) + static_cast<double>(rest) / 1024, Units[unit]);
}

std::u16string_view PathFileName(std::u16string_view path) {
    const std::size_t separator = path.find_last_of(Separators);
    return separator == path.npos || separator == 0 ? path : path.substr(separator + 1);
}

std::u16string_view PathExtension(std::u16string_view path) {
    const std::size_t found = path.find_last_of(u".\\/");
    return found == path.npos || found == 0 ? std::u16string_view() : path.substr(found);
}

CombineResult CombinePath(std::u16string& out, std::size_t capacity, std::u16string_view folder,
                          std::u16string_view relative) {
    out.clear();
    PathParts parts;
    if (!parts.Add(folder) || !parts.Add(relative)) {
        return CombineResult::Malformed;
    }
    std::u16string path = parts.Join();
    if (!relative.ends_with(Separator) && !path.empty()) {
        path.pop_back();
    }
    if (path.size() > capacity) {
        return CombineResult::TooLong;
    }
    out = std::move(path);
    return CombineResult::Ok;
}
