#include "directgraphics/PixelFormat.h"

#include <array>
#include <bit>
#include <cstring>

#include "app/Log.h"
#include "softcompositor/PixelMath.h"

namespace {

struct FormatRow {
    D3DFORMAT format;
    SGsPixelFormatInfo info;
};

constexpr std::array<FormatRow, 8> Formats{{
    {D3DFMT_UNKNOWN, {0, 0, 0, 0, 0}},
    {D3DFMT_A8R8G8B8, {4, 0x00FF0000, 0x0000FF00, 0x000000FF, 0xFF000000}},
    {D3DFMT_X8R8G8B8, {4, 0x00FF0000, 0x0000FF00, 0x000000FF, 0}},
    {D3DFMT_R5G6B5, {2, 0xF800, 0x07E0, 0x001F, 0}},
    {D3DFMT_X1R5G5B5, {2, 0x7C00, 0x03E0, 0x001F, 0}},
    {D3DFMT_A4R4G4B4, {2, 0x0F00, 0x00F0, 0x000F, 0xF000}},
    {D3DFMT_X4R4G4B4, {2, 0x0F00, 0x00F0, 0x000F, 0}},
    {D3DFMT_D16, {2, 0, 0, 0, 0}},
}};

std::uint32_t PlaceChannel(std::uint32_t value, std::uint32_t mask, std::uint32_t bytesPerPixel) {
    if (mask == 0) {
        return 0;
    }
    const SMaskShift shift = MaskToShift(mask, bytesPerPixel);
    return value >> shift.right << shift.left;
}

/// What each value of a source channel becomes in the destination's pixel.
class ChannelTable {
public:
    /// A channel that the source lacks reads as the missing value.
    ChannelTable(std::uint32_t sourceMask, std::uint32_t missing, std::uint32_t mask, std::uint32_t bytesPerPixel)
        : m_mask(sourceMask), m_lowest(sourceMask != 0 ? std::countr_zero(sourceMask) : 0) {
        if (sourceMask == 0) {
            m_placed[0] = PlaceChannel(missing, mask, bytesPerPixel);
            return;
        }
        const std::uint32_t max = sourceMask >> m_lowest;
        for (std::uint32_t value = 0; value <= max; ++value) {
            m_placed[value] = PlaceChannel(value * 255 / max, mask, bytesPerPixel);
        }
    }
    std::uint32_t operator()(std::uint32_t pixel) const { return m_placed[(pixel & m_mask) >> m_lowest]; }

private:
    std::uint32_t m_mask;
    int m_lowest;
    std::array<std::uint32_t, 256> m_placed{};
};

struct PixelConverter {
    ChannelTable red, green, blue, alpha;

    PixelConverter(const SGsPixelFormatInfo& to, const SGsPixelFormatInfo& from)
        : red(from.redMask, 0, to.redMask, to.bytesPerPixel),
          green(from.greenMask, 0, to.greenMask, to.bytesPerPixel),
          blue(from.blueMask, 0, to.blueMask, to.bytesPerPixel),
          alpha(from.alphaMask, 255, to.alphaMask, to.bytesPerPixel) {}
    std::uint32_t operator()(std::uint32_t pixel) const {
        return red(pixel) | green(pixel) | blue(pixel) | alpha(pixel);
    }
};

template <typename To, typename From>
void ConvertRow(std::byte* destination, const std::byte* source, std::int32_t width, const PixelConverter& convert) {
    for (std::int32_t x = 0; x < width; ++x) {
        From from;
        std::memcpy(&from, source + x * sizeof(From), sizeof from);
        const To to = static_cast<To>(convert(from));
        std::memcpy(destination + x * sizeof(To), &to, sizeof to);
    }
}

using RowConverter = void (*)(std::byte*, const std::byte*, std::int32_t, const PixelConverter&);

RowConverter FindRowConverter(std::uint32_t toBytes, std::uint32_t fromBytes) {
    if (toBytes == 0 || fromBytes == 0) {
        return nullptr;
    }
    if (toBytes == 4) {
        return fromBytes == 4 ? &ConvertRow<std::uint32_t, std::uint32_t> : &ConvertRow<std::uint32_t, std::uint16_t>;
    }
    return fromBytes == 4 ? &ConvertRow<std::uint16_t, std::uint32_t> : &ConvertRow<std::uint16_t, std::uint16_t>;
}

}  // namespace

std::optional<SGsPixelFormatInfo> GetFormatPixelInfo(D3DFORMAT format) {
    for (const FormatRow& row : Formats) {
        if (row.format == format) {
            return row.info;
        }
    }
    LogFail(E_INVALIDARG);
    return std::nullopt;
}

std::uint32_t GsConvertColorFromArgb(D3DFORMAT format, D3DCOLOR color) {
    const std::optional<SGsPixelFormatInfo> info = GetFormatPixelInfo(format);
    if (!info) {
        return 0;
    }
    return PlaceChannel(color.Red(), info->redMask, info->bytesPerPixel) |
           PlaceChannel(color.Green(), info->greenMask, info->bytesPerPixel) |
           PlaceChannel(color.Blue(), info->blueMask, info->bytesPerPixel) |
           PlaceChannel(color.Alpha(), info->alphaMask, info->bytesPerPixel);
}

std::uint32_t GsConvertColorRgb(D3DFORMAT format, COLORREF color, std::uint8_t alpha) {
    return GsConvertColorFromArgb(format, D3DCOLOR::From(color, alpha));
}

bool GsCopyPixelRows(std::byte* destination, std::int32_t destinationPitch, D3DFORMAT destinationFormat,
                     const std::byte* source, std::int32_t sourcePitch, D3DFORMAT sourceFormat, std::int32_t width,
                     std::int32_t height) {
    const std::optional<SGsPixelFormatInfo> to = GetFormatPixelInfo(destinationFormat);
    const std::optional<SGsPixelFormatInfo> from = GetFormatPixelInfo(sourceFormat);
    if (!to || !from) {
        return false;
    }
    if (width <= 0 || height <= 0) {
        return true;
    }
    if (destinationFormat == sourceFormat) {
        for (std::int32_t y = 0; y < height; ++y) {
            std::memcpy(destination + std::ptrdiff_t{y} * destinationPitch, source + std::ptrdiff_t{y} * sourcePitch,
                        std::size_t{from->bytesPerPixel} * width);
        }
        return true;
    }
    const RowConverter convertRow = FindRowConverter(to->bytesPerPixel, from->bytesPerPixel);
    if (!convertRow) {
        return true;  // D3DFMT_UNKNOWN has no pixels.
    }
    const PixelConverter converter(*to, *from);
    for (std::int32_t y = 0; y < height; ++y) {
        convertRow(destination + std::ptrdiff_t{y} * destinationPitch, source + std::ptrdiff_t{y} * sourcePitch, width,
                   converter);
    }
    return true;
}
