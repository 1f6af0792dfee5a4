#pragma once

#include <cstdint>

#include "direct3d/Direct3DTypes.h"

/// A colour as scene files store it.
struct SVGSColor {
    std::uint8_t r = 0, g = 0, b = 0, a = 0;
};

constexpr D3DCOLORVALUE VGSColorToColorValue(SVGSColor color) {
    return {static_cast<float>(color.r) / 255, static_cast<float>(color.g) / 255, static_cast<float>(color.b) / 255,
            static_cast<float>(color.a) / 255};
}
