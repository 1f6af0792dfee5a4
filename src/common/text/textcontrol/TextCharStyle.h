#pragma once

#include <cstdint>

#include "base/Color.h"

/// Bits; combine them with |.
namespace TextStyleFlag {
inline constexpr std::uint32_t Vertical = 0x1;  ///< For fields with TextFieldFlag::Vertical.
inline constexpr std::uint32_t Shadow = 0x10000;
inline constexpr std::uint32_t Outline = 0x20000;
inline constexpr std::uint32_t HollowOutline = 0x40000;         ///< With Outline: only the line around the glyph.
inline constexpr std::uint32_t OutlineShadow = 0x80000;         ///< The shadow has the outline's shape.
inline constexpr std::uint32_t HollowOutlineShadow = 0x100000;  ///< The shadow has the hollow outline's shape.
inline constexpr std::uint32_t OwnLineExtent = 0x200000;        ///< The cell's height is lineExtent, not the font's.
}  // namespace TextStyleFlag

/// How a character looks, beside its font.
struct STextCharStyle {
    COLORREF color = White;
    std::uint32_t flags = TextStyleFlag::Shadow;
    std::uint8_t quality = 5;  ///< 0 to 6: black and white to the finest grey. From 4 on drawn large, then halved.
    std::int16_t shadowX = 1, shadowY = 1;
    COLORREF shadowColor = Black;
    std::uint16_t shadowAlpha = 255;
    std::int16_t outlineX = 0, outlineY = 0;  ///< How far the outline reaches.
    COLORREF outlineColor = Black;
    std::uint16_t outlineAlpha = 255;
    std::int16_t lineExtent = 0;

    bool operator==(const STextCharStyle&) const = default;
};
