// Channel masks and rectangles, as the code that works on pixels needs them.
#pragma once

#include <cstdint>

#include "base/Geometry.h"

/// An 8-bit value v enters a pixel as (v >> right) << left. Channels wider than 8 bits have no shifts.
struct SMaskShift {
    std::uint8_t right = 0;
    std::uint8_t left = 0;
    std::uint8_t width = 0;  ///< Bits of the channel; meaningless for an empty mask.
    bool operator==(const SMaskShift&) const = default;
};
SMaskShift MaskToShift(std::uint32_t mask, std::uint32_t bytesPerPixel);

/// Clips the rectangle to the bounds and tells how far each side moved: left and top by 0 or more, right and bottom by
/// 0 or less. False when nothing is left.
bool RectClipOffsets(RECT* offsets, const RECT& bounds, RECT& rect);
