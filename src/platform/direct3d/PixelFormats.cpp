#include "direct3d/PixelFormats.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace direct3d {

namespace {

constexpr FormatInfo Formats[] = {
    {D3DFMT_A8R8G8B8, 4, 0xFF0000, 0xFF00, 0xFF, 0xFF000000, GL_RGBA8, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV},
    {D3DFMT_X8R8G8B8, 4, 0xFF0000, 0xFF00, 0xFF, 0, GL_RGB8, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV},
    {D3DFMT_R5G6B5, 2, 0xF800, 0x07E0, 0x001F, 0, GL_RGB8, GL_RGB, GL_UNSIGNED_SHORT_5_6_5},
    {D3DFMT_X1R5G5B5, 2, 0x7C00, 0x03E0, 0x001F, 0, GL_RGB8, GL_BGRA, GL_UNSIGNED_SHORT_1_5_5_5_REV},
    {D3DFMT_A1R5G5B5, 2, 0x7C00, 0x03E0, 0x001F, 0x8000, GL_RGBA8, GL_BGRA, GL_UNSIGNED_SHORT_1_5_5_5_REV},
    {D3DFMT_A4R4G4B4, 2, 0x0F00, 0x00F0, 0x000F, 0xF000, GL_RGBA8, GL_BGRA, GL_UNSIGNED_SHORT_4_4_4_4_REV},
    {D3DFMT_X4R4G4B4, 2, 0x0F00, 0x00F0, 0x000F, 0, GL_RGB8, GL_BGRA, GL_UNSIGNED_SHORT_4_4_4_4_REV},
    {D3DFMT_D16, 2, 0, 0, 0, 0, GL_DEPTH_COMPONENT24, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT},
};

std::uint32_t PackChannel(std::uint32_t mask, std::uint32_t value) {
    return mask == 0 ? 0 : value >> (8 - std::popcount(mask)) << std::countr_zero(mask);
}

std::uint32_t UnpackChannel(std::uint32_t mask, std::uint32_t pixel) {
    return ((pixel & mask) >> std::countr_zero(mask)) * 255 / (mask >> std::countr_zero(mask));
}

template <typename Pixel>
Pixel Load(const std::byte* bits) {
    Pixel pixel;
    std::memcpy(&pixel, bits, sizeof pixel);
    return pixel;
}

template <typename From, typename To>
void ConvertRow(const PixelRows& destination, const PixelRows& source, std::size_t row, std::uint32_t width) {
    const std::byte* from = source.bits + static_cast<std::ptrdiff_t>(row) * source.pitch;
    std::byte* to = destination.bits + static_cast<std::ptrdiff_t>(row) * destination.pitch;
    for (std::uint32_t x = 0; x < width; ++x, from += sizeof(From), to += sizeof(To)) {
        const D3DCOLOR color = UnpackPixel(source.format, Load<From>(from));
        const To pixel = static_cast<To>(PackPixel(destination.format, color));
        std::memcpy(to, &pixel, sizeof pixel);
    }
}

}  // namespace

const FormatInfo* FindFormat(D3DFORMAT format) {
    const auto* found = std::ranges::find(Formats, format, &FormatInfo::format);
    return found == std::end(Formats) ? nullptr : found;
}

bool IsDepthFormat(D3DFORMAT format) {
    return format == D3DFMT_D16;
}

std::array<float, 4> ToFloats(D3DCOLOR color) {
    return {static_cast<float>(color.Red()) / 255, static_cast<float>(color.Green()) / 255,
            static_cast<float>(color.Blue()) / 255, static_cast<float>(color.Alpha()) / 255};
}

std::uint32_t PackPixel(const FormatInfo& format, D3DCOLOR color) {
    return PackChannel(format.redMask, color.Red()) | PackChannel(format.greenMask, color.Green()) |
           PackChannel(format.blueMask, color.Blue()) | PackChannel(format.alphaMask, color.Alpha());
}

D3DCOLOR UnpackPixel(const FormatInfo& format, std::uint32_t pixel) {
    const std::uint32_t alpha = format.alphaMask == 0 ? 255 : UnpackChannel(format.alphaMask, pixel);
    return {alpha << 24 | UnpackChannel(format.redMask, pixel) << 16 | UnpackChannel(format.greenMask, pixel) << 8 |
            UnpackChannel(format.blueMask, pixel)};
}

void ConvertRows(const PixelRows& destination, const PixelRows& source, std::uint32_t width, std::uint32_t height) {
    const bool fromWide = source.format.bytesPerPixel == 4;
    const bool toWide = destination.format.bytesPerPixel == 4;
    for (std::size_t row = 0; row < height; ++row) {
        if (source.format.format == destination.format.format) {
            std::memcpy(destination.bits + static_cast<std::ptrdiff_t>(row) * destination.pitch,
                        source.bits + static_cast<std::ptrdiff_t>(row) * source.pitch,
                        std::size_t{width} * source.format.bytesPerPixel);
        } else if (fromWide) {
            toWide ? ConvertRow<std::uint32_t, std::uint32_t>(destination, source, row, width)
                   : ConvertRow<std::uint32_t, std::uint16_t>(destination, source, row, width);
        } else {
            toWide ? ConvertRow<std::uint16_t, std::uint32_t>(destination, source, row, width)
                   : ConvertRow<std::uint16_t, std::uint16_t>(destination, source, row, width);
        }
    }
}

void FillRows(const PixelRows& destination, std::uint32_t width, std::uint32_t height, D3DCOLOR color) {
    const std::uint32_t pixel = PackPixel(destination.format, color);
    const std::uint32_t size = destination.format.bytesPerPixel;
    for (std::uint32_t row = 0; row < height; ++row) {
        std::byte* to = destination.bits + static_cast<std::ptrdiff_t>(row) * destination.pitch;
        for (std::uint32_t x = 0; x < width; ++x, to += size) {
            std::memcpy(to, &pixel, size);
        }
    }
}

}  // namespace direct3d
