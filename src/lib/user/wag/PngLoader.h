#pragma once

#include <array>
#include <span>

#include "user/wag/ImageCodec.h"

struct PaletteColor {
    std::uint8_t red = 0, green = 0, blue = 0;
};
using PngPalette = std::array<PaletteColor, 256>;

enum class PngColorType : std::uint32_t { Grey = 0, Rgb = 2, Palette = 3, GreyAlpha = 4, Rgba = 6 };

/// Keeps nothing but the source and the last header between calls; every call reads the stream from its start.
/// Interlaced pictures have a header but are not decoded.
class CPngLoader {
public:
    /// The source must live as long as it is used.
    ImageResult Init(IImageSource* source);
    ImageResult ReadHeader();
    ImageResult Decode(const PixelHandler& onPixel);
    /// Fills all targets in one pass. Rows written before a failure stay.
    ImageResult DecodeToSurface(std::span<const SImageTarget> targets, const CancelPoll& cancelled);

    std::uint32_t GetWidth() const { return m_header.width; }
    std::uint32_t GetHeight() const { return m_header.height; }
    std::uint32_t GetBitDepth() const { return m_header.bitDepth; }  ///< As stored; rows are decoded to 8 bits.
    PngColorType GetColorType() const { return m_header.colorType; }
    std::uint32_t GetInterlaceType() const { return m_header.interlace; }
    std::uint32_t GetCompressionType() const { return m_header.compression; }
    std::uint32_t GetFilterType() const { return m_header.filter; }
    bool HasAlpha() const { return (static_cast<std::uint32_t>(m_header.colorType) & 4) != 0; }

private:
    class Reader;
    using PaletteHandler = std::function<void(const PngPalette& palette, std::uint32_t count)>;
    struct Header {
        std::uint32_t width = 0, height = 0, bitDepth = 0;
        PngColorType colorType = PngColorType::Grey;
        std::uint32_t interlace = 0, compression = 0, filter = 0;
    };

    ImageResult DecodeRows(const CancelPoll& cancelled, const PaletteHandler& onPalette, const RowHandler& onRow);

    IImageSource* m_source = nullptr;
    Header m_header;
};
