// The nine parts of a window frame as skins describe them.
#pragma once

#include <array>
#include <cstdint>

/// How a part fills a space larger than itself: one of the modes across | one of the modes down.
namespace PolyPartMode {
inline constexpr std::int32_t Natural = 0;  ///< Once, in its own size.
inline constexpr std::int32_t StretchAcross = 1;
inline constexpr std::int32_t RepeatAcross = 2;
inline constexpr std::int32_t NoneAcross = 3;
inline constexpr std::int32_t StretchDown = 0x10;
inline constexpr std::int32_t RepeatDown = 0x20;
inline constexpr std::int32_t NoneDown = 0x30;
inline constexpr std::int32_t Stretch = StretchAcross | StretchDown;
inline constexpr std::int32_t Hidden = 0x10000000;
}  // namespace PolyPartMode

struct SPolyWindowPart {
    std::int32_t x = 0, y = 0;  ///< In the image.
    std::int32_t mode = PolyPartMode::Natural;
    bool operator==(const SPolyWindowPart&) const = default;
};

/// Top left, top right, bottom left, bottom right, top, bottom, left, right, centre.
using PolyWindowParts = std::array<SPolyWindowPart, 9>;
