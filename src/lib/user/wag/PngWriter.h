// Writes PNG pictures with 8 bits a channel.
#pragma once

#include <functional>
#include <span>

#include "base/Geometry.h"
#include "user/wag/PngLoader.h"

/// Asks for the colour of one pixel of the area.
struct SImageWritePixel {
    std::uint32_t width = 0, height = 0;                   ///< Of the area.
    std::uint32_t x = 0, y = 0;                            ///< Within the area.
    std::int32_t left = 0, top = 0;                        ///< Of the area.
    std::uint8_t red = 0, green = 0, blue = 0, alpha = 0;  ///< Filled by the caller; grey and alpha in red and green.
};

class CPngWriter {
public:
    /// Anything but Ok ends the writing. Must not throw.
    using Output = std::function<ImageResult(std::span<const std::byte> bytes)>;
    using PixelSource = std::function<void(SImageWritePixel& pixel)>;

    ImageResult Init(Output output);
    /// Pixels are asked for row by row.
    ImageResult Write(const RECT& area, const PixelSource& pixelAt, PngColorType colorType);

private:
    class Encoder;

    Output m_output;
};
