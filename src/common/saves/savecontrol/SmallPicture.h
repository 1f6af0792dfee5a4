// Pictures as plain numbers, for making small ones out of the screen.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "app/MosaicArea.h"
#include "base/Result.h"

class CSurface;

struct SmallPicture {
    std::uint32_t width = 0, height = 0;
    std::vector<std::uint32_t> pixels;  ///< 0xAARRGGBB, row by row.

    HRESULT Read(CSurface& surface);
    /// Into its top left corner; it must be large enough.
    HRESULT WriteTo(CSurface& surface) const;

    /// By a whole factor, each pixel the average of a square. What remains of the size stays black.
    SmallPicture ShrinkTo(std::uint32_t newWidth, std::uint32_t newHeight) const;
    /// Every block of so many pixels in both directions gets its average.
    void Pixelate(std::uint32_t block);
    /// The same, but only in the circles of the shapes, whose places and sizes are divided by the ratio.
    void PixelateAreas(std::span<const MosaicShape> shapes, std::uint32_t ratio, std::uint32_t block);
};

/// A plane of `width` pixels a row, in which circles are filled. What lies outside is left out.
void FillCircleSpans(std::span<std::uint8_t> plane, std::uint32_t width, std::int64_t centreX, std::int64_t centreY,
                     std::int64_t radius, std::uint8_t value);
