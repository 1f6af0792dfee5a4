#include "text/Format.h"

#include <algorithm>
#include <cstdio>

namespace {

struct Conversion {
    bool zero = false;
    bool left = false;
    bool plus = false;
    bool space = false;
    bool alternate = false;
    std::size_t width = 0;
    int precision = -1;
    char16_t letter = 0;
};

constexpr std::size_t WidthLimit = 4096;

class Formatter {
public:
    Formatter(std::u16string_view format, std::span<const FormatArg> args) : m_format(format), m_args(args) {}

    std::u16string Run() {
        while (m_at < m_format.size()) {
            const char16_t c = m_format[m_at++];
            if (c != u'%') {
                m_out += c;
            } else if (m_at < m_format.size() && m_format[m_at] == u'%') {
                m_out += m_format[m_at++];
            } else {
                Convert(ReadConversion());
            }
        }
        return std::move(m_out);
    }

private:
    const FormatArg* NextArg() { return m_next < m_args.size() ? &m_args[m_next++] : nullptr; }

    std::int64_t ReadNumber() {
        if (m_at < m_format.size() && m_format[m_at] == u'*') {
            ++m_at;
            const FormatArg* arg = NextArg();
            return arg ? static_cast<std::int64_t>(arg->Bits()) : 0;
        }
        std::int64_t number = 0;
        while (m_at < m_format.size() && m_format[m_at] >= u'0' && m_format[m_at] <= u'9') {
            number = std::min<std::int64_t>(number * 10 + (m_format[m_at++] - u'0'), WidthLimit);
        }
        return number;
    }

    Conversion ReadConversion() {
        Conversion conversion;
        for (bool flag = true; flag && m_at < m_format.size();) {
            switch (m_format[m_at]) {
                case u'0':
                    conversion.zero = true;
                    break;
                case u'-':
                    conversion.left = true;
                    break;
                case u'+':
                    conversion.plus = true;
                    break;
                case u' ':
                    conversion.space = true;
                    break;
                case u'#':
                    conversion.alternate = true;
                    break;
                default:
                    flag = false;
                    continue;
            }
            ++m_at;
        }
        std::int64_t width = ReadNumber();
        if (width < 0) {
            conversion.left = true;
            width = -width;
        }
        conversion.width = static_cast<std::size_t>(std::min<std::int64_t>(width, WidthLimit));
        if (m_at < m_format.size() && m_format[m_at] == u'.') {
            ++m_at;
            conversion.precision = static_cast<int>(std::min<std::int64_t>(ReadNumber(), WidthLimit));
        }
        while (m_at < m_format.size() && (m_format[m_at] == u'l' || m_format[m_at] == u'h')) {
            ++m_at;  // the argument knows its own size
        }
        conversion.letter = m_at < m_format.size() ? m_format[m_at++] : u'\0';
        return conversion;
    }

    void Convert(const Conversion& conversion) {
        const FormatArg* arg = NextArg();
        if (!arg) {
            return;
        }
        if (arg->GetKind() == FormatArg::Kind::Text) {
            Pad(conversion, u"", arg->Text().substr(0, TextLimit(conversion)), false);
        } else if (conversion.letter == u'c') {
            const char16_t c = static_cast<char16_t>(arg->Bits());
            Pad(conversion, u"", std::u16string_view(&c, 1), false);
        } else if (arg->GetKind() == FormatArg::Kind::Real) {
            ConvertReal(conversion, arg->Real());
        } else {
            ConvertInteger(conversion, *arg);
        }
    }

    static std::size_t TextLimit(const Conversion& conversion) {
        return conversion.precision < 0 ? std::u16string_view::npos : static_cast<std::size_t>(conversion.precision);
    }

    void ConvertReal(const Conversion& conversion, double value) {
        char digits[512];
        const int precision = conversion.precision < 0 ? 6 : std::min(conversion.precision, 100);
        std::snprintf(digits, sizeof digits, "%.*f", precision, value < 0 ? -value : value);
        Pad(conversion, Sign(conversion, value < 0), Widen(digits), true);
    }

    void ConvertInteger(const Conversion& conversion, const FormatArg& arg) {
        const bool isSigned = conversion.letter == u'd' || conversion.letter == u'i';
        const std::uint64_t mask = arg.Width() >= 8 ? ~std::uint64_t{0} : (std::uint64_t{1} << (arg.Width() * 8)) - 1;
        std::uint64_t value = arg.Bits();
        std::u16string sign;
        if (isSigned) {
            // An unsigned argument of 32 bits prints as the signed number with the same bits, as everywhere.
            const std::int64_t number =
                arg.Width() == 4 ? static_cast<std::int32_t>(value) : static_cast<std::int64_t>(value);
            sign = Sign(conversion, number < 0);
            value = number < 0 ? 0 - static_cast<std::uint64_t>(number) : static_cast<std::uint64_t>(number);
        } else {
            value &= mask;
        }
        const bool hexadecimal = conversion.letter == u'x' || conversion.letter == u'X' || conversion.letter == u'p';
        char digits[32];
        std::snprintf(digits, sizeof digits,
                      !hexadecimal                ? "%llu"
                      : conversion.letter == u'X' ? "%llX"
                                                  : "%llx",
                      static_cast<unsigned long long>(value));
        std::u16string text = Widen(digits);
        if (conversion.precision > static_cast<int>(text.size())) {
            text.insert(0, static_cast<std::size_t>(conversion.precision) - text.size(), u'0');
        }
        if (conversion.alternate && hexadecimal && value != 0) {
            sign = conversion.letter == u'X' ? u"0X" : u"0x";
        }
        Pad(conversion, sign, text, conversion.precision < 0);
    }

    static std::u16string Sign(const Conversion& conversion, bool negative) {
        return negative ? u"-" : conversion.plus ? u"+" : conversion.space ? u" " : u"";
    }

    static std::u16string Widen(const char* digits) {
        return {digits, digits + std::char_traits<char>::length(digits)};
    }

    void Pad(const Conversion& conversion, std::u16string_view sign, std::u16string_view text, bool mayZero) {
        const std::size_t length = sign.size() + text.size();
        const std::size_t fill = conversion.width > length ? conversion.width - length : 0;
        const bool zero = conversion.zero && mayZero && !conversion.left;
        if (!conversion.left && !zero) {
            m_out.append(fill, u' ');
        }
        m_out += sign;
        if (zero) {
            m_out.append(fill, u'0');
        }
        m_out += text;
        if (conversion.left) {
            m_out.append(fill, u' ');
        }
    }

    std::u16string_view m_format;
    std::span<const FormatArg> m_args;
    std::size_t m_at = 0;
    std::size_t m_next = 0;
    std::u16string m_out;
};

}  // namespace

std::u16string FormatV(std::u16string_view format, std::span<const FormatArg> args) {
    return Formatter(format, args).Run();
}
