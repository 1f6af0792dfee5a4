#include "Surface.h"

#include <algorithm>
#include <cmath>

namespace {

unsigned Scramble(unsigned value) {
    value ^= value >> 16;
    value *= 0x7FEB352D;
    value ^= value >> 15;
    value *= 0x846CA68B;
    return value ^ value >> 16;
}

float Smooth(float share) {
    return share * share * (3 - 2 * share);
}

}  // namespace

float Chance(unsigned number) {
    return static_cast<float>(Scramble(number) >> 8) / 0x1000000;
}

float Hills(Spot at, int count, unsigned seed) {
    const float x = at.x * static_cast<float>(count), y = at.y * static_cast<float>(count);
    const int column = static_cast<int>(std::floor(x)), row = static_cast<int>(std::floor(y));
    const auto corner = [&](int right, int down) {
        const auto wrap = [count](int value) { return static_cast<unsigned>((value % count + count) % count); };
        return Chance(Scramble(wrap(column + right) + seed * 977) + wrap(row + down));
    };
    const float right = Smooth(x - static_cast<float>(column)), down = Smooth(y - static_cast<float>(row));
    return std::lerp(std::lerp(corner(0, 0), corner(1, 0), right), std::lerp(corner(0, 1), corner(1, 1), right), down);
}

float Rough(Spot at, int count, unsigned seed) {
    float height = 0, weight = 0.5f;
    for (unsigned octave = 0; octave < 4; ++octave) {
        height += weight * Hills(at, count << octave, seed + octave);
        weight /= 2;
    }
    return height / 0.9375f;
}

Brick FindBrick(Spot at, int columns, int rows, float joint) {
    const float y = at.y * static_cast<float>(rows);
    const int row = static_cast<int>(std::floor(y));
    const float x = at.x * static_cast<float>(columns) + (row % 2 != 0 ? 0.5f : 0);
    const int column = static_cast<int>(std::floor(x)) % columns;
    const float u = x - std::floor(x), v = y - std::floor(y);
    const float toSide = std::min(u, 1 - u) / static_cast<float>(columns);
    const float toEdge = std::min(v, 1 - v) / static_cast<float>(rows);
    return {std::clamp(std::min(toSide, toEdge) / joint - 0.4f, 0.0f, 1.0f),
            static_cast<unsigned>(row * columns + column)};
}

Picture PaintSurface(int edge, const Surface& surface) {
    const auto size = static_cast<std::size_t>(edge);
    const auto spot = [edge](std::size_t x, std::size_t y) {
        return Spot{(static_cast<float>(x) + 0.5f) / static_cast<float>(edge),
                    (static_cast<float>(y) + 0.5f) / static_cast<float>(edge)};
    };
    std::vector<float> heights(size * size);
    for (std::size_t y = 0; y < size; ++y) {
        for (std::size_t x = 0; x < size; ++x) {
            heights[y * size + x] = surface.height(spot(x, y));
        }
    }
    const float steepness = surface.depth * static_cast<float>(edge) / 32;
    return {static_cast<std::uint32_t>(edge), static_cast<std::uint32_t>(edge), [&](int column, int row) {
                const auto x = static_cast<std::size_t>(column), y = static_cast<std::size_t>(row);
                const float height = heights[y * size + x];
                const float slopeX = (heights[y * size + (x + 1) % size] - height) * steepness;
                const float slopeY = (heights[(y + 1) % size * size + x] - height) * steepness;
                const float light = (0.8f + 0.45f * slopeX + 0.6f * slopeY) / std::hypot(1.0f, slopeX, slopeY);
                const Ink ink = surface.ink(spot(x, y), height);
                const auto channel = [light](float value) {
                    return static_cast<std::uint8_t>(std::clamp(value * (0.25f + light), 0.0f, 1.0f) * 255);
                };
                return D3DCOLOR::Argb(255, channel(ink.r), channel(ink.g), channel(ink.b));
            }};
}
