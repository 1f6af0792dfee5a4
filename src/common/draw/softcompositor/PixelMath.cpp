#include "softcompositor/PixelMath.h"

#include <algorithm>
#include <bit>

SMaskShift MaskToShift(std::uint32_t mask, std::uint32_t bytesPerPixel) {
    const int top = static_cast<int>(bytesPerPixel) * 8 - 1;
    const int highest = mask != 0 ? std::bit_width(mask) - 1 : 0;
    const int lowest = mask != 0 ? std::countr_zero(mask) : top;
    const int width = highest - lowest + 1;

    SMaskShift shift;
    shift.width = static_cast<std::uint8_t>(width);
    if (width > 0 && width <= 8) {
        shift.right = static_cast<std::uint8_t>(8 - width);
        shift.left = static_cast<std::uint8_t>(lowest);
    }
    return shift;
}

bool RectClipOffsets(RECT* offsets, const RECT& bounds, RECT& rect) {
    const RECT moved{std::max(bounds.left - rect.left, 0), std::max(bounds.top - rect.top, 0),
                     std::min(bounds.right - rect.right, 0), std::min(bounds.bottom - rect.bottom, 0)};
    if (offsets) {
        *offsets = moved;
    }
    rect.left += moved.left;
    rect.top += moved.top;
    rect.right += moved.right;
    rect.bottom += moved.bottom;
    return !rect.IsEmpty();
}
