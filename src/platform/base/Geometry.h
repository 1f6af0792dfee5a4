// Whole-number points, sizes and rectangles as the drawing and input code pass them around.
#pragma once

#include <algorithm>
#include <cstdint>

struct POINT {
    std::int32_t x = 0;
    std::int32_t y = 0;
    bool operator==(const POINT&) const = default;
};

struct SIZE {
    std::int32_t cx = 0;
    std::int32_t cy = 0;
    bool operator==(const SIZE&) const = default;
};

/// Right and bottom lie outside.
struct RECT {
    std::int32_t left = 0;
    std::int32_t top = 0;
    std::int32_t right = 0;
    std::int32_t bottom = 0;

    constexpr std::int32_t Width() const { return right - left; }
    constexpr std::int32_t Height() const { return bottom - top; }
    constexpr bool IsEmpty() const { return left >= right || top >= bottom; }
    constexpr RECT Moved(POINT by) const { return {left + by.x, top + by.y, right + by.x, bottom + by.y}; }
    constexpr bool Contains(POINT point) const {
        return left <= point.x && point.x < right && top <= point.y && point.y < bottom;
    }
    bool operator==(const RECT&) const = default;
};

constexpr RECT RectAt(POINT corner, SIZE size) {
    return {corner.x, corner.y, corner.x + size.cx, corner.y + size.cy};
}

/// What both cover; empty when that is nothing.
constexpr RECT RectIntersection(const RECT& a, const RECT& b) {
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
}

/// The rectangle around both; an empty one counts like any other.
constexpr RECT RectUnion(const RECT& a, const RECT& b) {
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}
