// Colours are packed in two byte orders. Each has a type of its own, so that one never passes for the other.
#pragma once

#include <cstdint>

/// 0x00BBGGRR, without alpha: what callers of the quad, fill and sprite helpers pass.
struct COLORREF {
    std::uint32_t value = 0;

    static constexpr COLORREF Rgb(std::uint8_t red, std::uint8_t green, std::uint8_t blue) {
        return {red | std::uint32_t{green} << 8 | std::uint32_t{blue} << 16};
    }
    constexpr std::uint8_t Red() const { return static_cast<std::uint8_t>(value); }
    constexpr std::uint8_t Green() const { return static_cast<std::uint8_t>(value >> 8); }
    constexpr std::uint8_t Blue() const { return static_cast<std::uint8_t>(value >> 16); }
    bool operator==(const COLORREF&) const = default;
};

/// 0xAARRGGBB: vertices, clear colours and A8R8G8B8 pixels.
struct D3DCOLOR {
    std::uint32_t value = 0;

    static constexpr D3DCOLOR Argb(std::uint8_t alpha, std::uint8_t red, std::uint8_t green, std::uint8_t blue) {
        return {std::uint32_t{alpha} << 24 | std::uint32_t{red} << 16 | std::uint32_t{green} << 8 | blue};
    }
    static constexpr D3DCOLOR From(COLORREF color, std::uint8_t alpha) {
        return Argb(alpha, color.Red(), color.Green(), color.Blue());
    }
    constexpr std::uint8_t Alpha() const { return static_cast<std::uint8_t>(value >> 24); }
    constexpr std::uint8_t Red() const { return static_cast<std::uint8_t>(value >> 16); }
    constexpr std::uint8_t Green() const { return static_cast<std::uint8_t>(value >> 8); }
    constexpr std::uint8_t Blue() const { return static_cast<std::uint8_t>(value); }
    constexpr COLORREF WithoutAlpha() const { return COLORREF::Rgb(Red(), Green(), Blue()); }
    bool operator==(const D3DCOLOR&) const = default;
};

inline constexpr COLORREF White{0xFFFFFF};
inline constexpr COLORREF Black{0x000000};
