// Pictures as PNG and JPEG files.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <vector>

#include "base/Color.h"
#include "base/Geometry.h"
#include "user/wag/PngLoader.h"

struct Picture {
    std::uint32_t width = 0;
    std::uint32_t height = 0;
    std::vector<D3DCOLOR> pixels;

    Picture() = default;
    /// Asks for the colour of each pixel.
    Picture(std::uint32_t width, std::uint32_t height, const std::function<D3DCOLOR(int x, int y)>& colorAt);
    D3DCOLOR At(std::uint32_t x, std::uint32_t y) const { return pixels[std::size_t{y} * width + x]; }
};

/// Grey pictures take the red channel. Throws std::runtime_error when the picture can't be written.
std::vector<std::byte> EncodePng(const Picture& picture, PngColorType colorType = PngColorType::Rgba);
std::vector<std::byte> EncodeJpeg(const Picture& picture, bool grey = false, int quality = 92);

/// Appends the picture's origin to its file: the point of it that lies at the place where it is drawn.
void AppendOrigin(std::vector<std::byte>& file, POINT origin);
