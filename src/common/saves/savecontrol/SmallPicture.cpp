#include "savecontrol/SmallPicture.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "app/Log.h"
#include "directgraphics/LockedPixels.h"
#include "directgraphics/PixelFormat.h"
#include "directgraphics/Surface.h"

namespace {

constexpr std::uint32_t Opaque = 0xFF000000;
constexpr std::int64_t MaxRadius = 4096;  // of a mosaic area, which a picture file may give any size

std::int32_t PitchOf(const SmallPicture& picture) {
    return static_cast<std::int32_t>(picture.width * sizeof(std::uint32_t));
}

/// The average of the rectangle, of which at least one pixel must lie in the picture.
std::uint32_t Average(const SmallPicture& picture, std::uint32_t left, std::uint32_t top, std::uint32_t edge) {
    const std::uint32_t right = std::min(left + edge, picture.width);
    const std::uint32_t bottom = std::min(top + edge, picture.height);
    std::uint32_t red = 0, green = 0, blue = 0;
    for (std::uint32_t y = top; y < bottom; ++y) {
        const std::uint32_t* const row = &picture.pixels[std::size_t{y} * picture.width];
        for (std::uint32_t x = left; x < right; ++x) {
            red += row[x] >> 16 & 0xFF;
            green += row[x] >> 8 & 0xFF;
            blue += row[x] & 0xFF;
        }
    }
    const std::uint32_t count = (right - left) * (bottom - top);
    return Opaque | red / count << 16 | green / count << 8 | blue / count;
}

/// Half the width of each row of a circle, from its middle outwards.
std::vector<std::int64_t> HalfWidths(std::int64_t radius) {
    std::vector<std::int64_t> widths(static_cast<std::size_t>(radius) + 1);
    const auto widen = [&widths](std::int64_t row, std::int64_t width) {
        std::int64_t& old = widths[static_cast<std::size_t>(row)];
        old = std::max(old, width);
    };
    std::int64_t decision = 3 - 2 * radius;
    for (std::int64_t x = radius, y = 0; x >= y; ++y) {
        widen(y, x);
        widen(x, y);
        if (decision < 0) {
            decision += 4 * y + 6;
        } else {
            decision += 4 * (y - x) + 10;
            --x;
        }
    }
    return widths;
}

}  // namespace

HRESULT SmallPicture::Read(CSurface& surface) {
    width = surface.GetWidth();
    height = surface.GetHeight();
    pixels.resize(std::size_t{width} * height);
    const LockedPixels locked(surface, nullptr, D3DLOCK_READONLY);
    TRY(LogHr(locked.Result()));
    const bool copied = GsCopyPixelRows(reinterpret_cast<std::byte*>(pixels.data()), PitchOf(*this), D3DFMT_A8R8G8B8,
                                        locked.Bits(), locked.Pitch(), surface.GetFormat(),
                                        static_cast<std::int32_t>(width), static_cast<std::int32_t>(height));
    return copied ? S_OK : LogFail(E_FAIL);
}

HRESULT SmallPicture::WriteTo(CSurface& surface) const {
    if (surface.GetWidth() < width || surface.GetHeight() < height) {
        return LogFail(E_INVALIDARG);
    }
    const LockedPixels locked(surface);
    TRY(LogHr(locked.Result()));
    const bool copied = GsCopyPixelRows(
        locked.Bits(), locked.Pitch(), surface.GetFormat(), reinterpret_cast<const std::byte*>(pixels.data()),
        PitchOf(*this), D3DFMT_A8R8G8B8, static_cast<std::int32_t>(width), static_cast<std::int32_t>(height));
    return copied ? S_OK : LogFail(E_FAIL);
}

SmallPicture SmallPicture::ShrinkTo(std::uint32_t newWidth, std::uint32_t newHeight) const {
    SmallPicture small{newWidth, newHeight, std::vector(std::size_t{newWidth} * newHeight, Opaque)};
    const std::uint32_t factor = std::max({width / newWidth, height / newHeight, 1u});
    for (std::uint32_t y = 0; y < std::min(height / factor, newHeight); ++y) {
        for (std::uint32_t x = 0; x < std::min(width / factor, newWidth); ++x) {
            small.pixels[std::size_t{y} * newWidth + x] = Average(*this, x * factor, y * factor, factor);
        }
    }
    return small;
}

void SmallPicture::Pixelate(std::uint32_t block) {
    for (std::uint32_t top = 0; top < height; top += block) {
        for (std::uint32_t left = 0; left < width; left += block) {
            const std::uint32_t color = Average(*this, left, top, block);
            for (std::uint32_t y = top; y < std::min(top + block, height); ++y) {
                std::fill_n(&pixels[std::size_t{y} * width + left], std::min(block, width - left), color);
            }
        }
    }
}

void SmallPicture::PixelateAreas(std::span<const MosaicShape> shapes, std::uint32_t ratio, std::uint32_t block) {
    if (shapes.empty()) {
        return;
    }
    std::vector<std::uint8_t> mask(pixels.size());
    for (const MosaicShape& shape : shapes) {
        if (shape.type == MosaicShape::Type::Centred) {
            FillCircleSpans(mask, width, shape.a / std::int64_t{ratio}, shape.b / std::int64_t{ratio},
                            shape.c / std::int64_t{ratio}, 1);
        }
    }
    SmallPicture coarse = *this;
    coarse.Pixelate(block);
    for (std::size_t index = 0; index < pixels.size(); ++index) {
        if (mask[index] != 0) {
            pixels[index] = coarse.pixels[index];
        }
    }
}

void FillCircleSpans(std::span<std::uint8_t> plane, std::uint32_t width, std::int64_t centreX, std::int64_t centreY,
                     std::int64_t radius, std::uint8_t value) {
    const auto height = static_cast<std::int64_t>(width == 0 ? 0 : plane.size() / width);
    radius = std::min(std::abs(radius), MaxRadius);
    const std::vector<std::int64_t> widths = HalfWidths(radius);
    for (std::int64_t row = 1; row <= radius; ++row) {
        const std::int64_t half = widths[static_cast<std::size_t>(row)];
        const std::int64_t left = std::max<std::int64_t>(0, centreX - half);
        const std::int64_t right = std::min<std::int64_t>(std::int64_t{width} - 1, centreX + half);
        for (const std::int64_t y : {centreY + row - 1, centreY - row}) {
            if (y >= 0 && y < height && left < right) {
                std::fill_n(plane.begin() + y * width + left, right - left + 1, value);
            }
        }
    }
}
