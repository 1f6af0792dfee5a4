// Printf-like formatting into UTF-16. Arguments carry their types, so a wrong conversion prints wrongly but reads
// nothing it should not.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

template <typename T>
concept Enumeration = std::is_enum_v<T>;

/// One argument of a format.
class FormatArg {
public:
    enum class Kind { Integer, Real, Text };

    template <std::integral T>
    FormatArg(T value)
        : m_kind(Kind::Integer),
          m_bits(static_cast<std::uint64_t>(static_cast<std::int64_t>(value))),
          m_width(sizeof(T)) {}
    template <Enumeration T>
    FormatArg(T value) : FormatArg(static_cast<std::underlying_type_t<T>>(value)) {}
    FormatArg(double value) : m_kind(Kind::Real), m_real(value) {}
    FormatArg(std::u16string_view text) : m_kind(Kind::Text), m_text(text) {}
    FormatArg(const std::u16string& text) : FormatArg(std::u16string_view(text)) {}
    /// A null pointer prints as "(null)".
    FormatArg(const char16_t* text) : FormatArg(text ? std::u16string_view(text) : std::u16string_view(u"(null)")) {}

    Kind GetKind() const { return m_kind; }
    std::uint64_t Bits() const { return m_bits; }  ///< Sign-extended if the type has a sign.
    unsigned Width() const { return m_width; }     ///< Bytes of the argument's type: 1, 2, 4 or 8.
    double Real() const { return m_real; }
    std::u16string_view Text() const { return m_text; }

private:
    Kind m_kind;
    std::uint64_t m_bits = 0;
    unsigned m_width = 0;
    double m_real = 0;
    std::u16string_view m_text;
};

/// %s (UTF-16 text) %c %d %i %u %x %X %p %f %%, with flags 0 - + # space, a width, a precision and '*' for either.
/// A missing argument prints as nothing.
std::u16string FormatV(std::u16string_view format, std::span<const FormatArg> args);

template <typename... Args>
std::u16string Format(std::u16string_view format, const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    return FormatV(format, list);
}
