// How the pixels of each format are put together, and colours as pixels.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>

#include "direct3d/Direct3DTypes.h"

struct SGsPixelFormatInfo {
    std::uint32_t bytesPerPixel = 0;
    std::uint32_t redMask = 0;
    std::uint32_t greenMask = 0;
    std::uint32_t blueMask = 0;
    std::uint32_t alphaMask = 0;  ///< 0: every pixel reads as opaque.
};

/// Nothing, and a log line, for a format that the program can't touch pixel by pixel.
std::optional<SGsPixelFormatInfo> GetFormatPixelInfo(D3DFORMAT format);

/// The colour as a pixel of the format; 0, and a log line, for an unsupported format.
std::uint32_t GsConvertColorRgb(D3DFORMAT format, COLORREF color, std::uint8_t alpha);
std::uint32_t GsConvertColorFromArgb(D3DFORMAT format, D3DCOLOR color);

/// Copies a block of pixels between memory areas with pitches in bytes, converting where the formats differ. False when
/// either format is unsupported.
bool GsCopyPixelRows(std::byte* destination, std::int32_t destinationPitch, D3DFORMAT destinationFormat,
                     const std::byte* source, std::int32_t sourcePitch, D3DFORMAT sourceFormat, std::int32_t width,
                     std::int32_t height);
