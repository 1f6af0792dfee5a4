// A text inside a plain record, so that copying the record copies no memory elsewhere.
#pragma once

#include <algorithm>
#include <array>
#include <concepts>
#include <cstddef>
#include <string_view>

/// At most `Size` - 1 characters; a longer text is cut.
template <std::size_t Size>
class TFixedText {
public:
    static constexpr std::size_t Capacity = Size - 1;

    constexpr TFixedText() = default;
    template <std::convertible_to<std::u16string_view> Text>
    constexpr TFixedText(const Text& source) {
        const std::u16string_view text = source;
        std::ranges::copy(text.substr(0, std::min(Capacity, text.find(u'\0'))), m_text.begin());
    }

    constexpr std::u16string_view View() const { return m_text.data(); }
    constexpr operator std::u16string_view() const { return View(); }
    constexpr const char16_t* c_str() const { return m_text.data(); }
    constexpr bool empty() const { return m_text[0] == u'\0'; }

    constexpr bool operator==(const TFixedText&) const = default;
    template <std::convertible_to<std::u16string_view> Text>
    constexpr bool operator==(const Text& text) const {
        return View() == std::u16string_view(text);
    }

private:
    std::array<char16_t, Size> m_text{};  // zero behind the text
};
