#pragma once

#include <span>

#include "user/wag/ImageCodec.h"

class RowWriter;

/// Colour spaces as the library numbers them; others are not supported.
enum class JpegColorSpace : std::uint32_t { Unknown = 0, Grey = 1, Rgb = 2 };

/// Keeps nothing but the source and the last header between calls; every call reads the stream from its start.
class CJpegLoader {
public:
    /// The source must live as long as it is used.
    ImageResult Init(IImageSource* source);
    ImageResult ReadHeader();
    ImageResult Decode(const PixelHandler& onPixel);
    /// Fills all targets in one pass. Rows written before a failure stay.
    ImageResult DecodeToSurface(std::span<const SImageTarget> targets, const CancelPoll& cancelled);

    std::uint32_t GetWidth() const { return m_width; }
    std::uint32_t GetHeight() const { return m_height; }
    bool IsProgressive() const { return m_progressive; }
    JpegColorSpace GetColorSpace() const { return m_colorSpace; }

private:
    class Decompressor;

    ImageResult DecodeRows(const CancelPoll& cancelled, const RowWriter* direct, const RowHandler& onRow);

    IImageSource* m_source = nullptr;
    std::uint32_t m_width = 0;
    std::uint32_t m_height = 0;
    JpegColorSpace m_colorSpace = JpegColorSpace::Unknown;
    bool m_progressive = false;
};
