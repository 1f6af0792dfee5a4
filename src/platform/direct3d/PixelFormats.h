// What the device knows about each pixel format, and the conversion of rows between them.
#pragma once

#include <epoxy/gl.h>

#include <array>
#include <cstddef>

#include "direct3d/Direct3DTypes.h"

namespace direct3d {

struct FormatInfo {
    D3DFORMAT format;
    std::uint32_t bytesPerPixel;
    std::uint32_t redMask, greenMask, blueMask, alphaMask;
    GLint storage;  ///< What OpenGL keeps; without alpha where the format has none, so that it reads as opaque.
    GLenum transferFormat, transferType;
};

/// Null for a format that the device doesn't have. Depth formats have no masks.
const FormatInfo* FindFormat(D3DFORMAT format);

bool IsDepthFormat(D3DFORMAT format);

/// Red, green, blue and alpha from 0 to 1.
std::array<float, 4> ToFloats(D3DCOLOR color);

/// One pixel of the format.
std::uint32_t PackPixel(const FormatInfo& format, D3DCOLOR color);
D3DCOLOR UnpackPixel(const FormatInfo& format, std::uint32_t pixel);

struct PixelRows {
    const FormatInfo& format;
    std::byte* bits;
    std::int32_t pitch;
};

/// Copies a block of pixels, converting where the formats differ.
void ConvertRows(const PixelRows& destination, const PixelRows& source, std::uint32_t width, std::uint32_t height);
void FillRows(const PixelRows& destination, std::uint32_t width, std::uint32_t height, D3DCOLOR color);

}  // namespace direct3d
