#include "user/wag/PixelWriter.h"

#include <algorithm>
#include <cstring>

namespace {

/// 0 for formats that don't exist.
std::uint32_t PixelSizeOf(const SGaf004Target& target) {
    switch (target.format) {
        case Gaf004Format::Rgba32:
        case Gaf004Format::Rgb32:
            return 4;
        case Gaf004Format::Rgb24:
            return 3;
        case Gaf004Format::Rgba16:
        case Gaf004Format::Rgb16:
            return 2;
        case Gaf004Format::Grey8:
        case Gaf004Format::Alpha8:
            return 1;
        case Gaf004Format::Masks:
            return target.bytesPerPixel <= 4 ? target.bytesPerPixel : 0;
    }
    return 0;
}

bool HasByteOffsets(Gaf004Format format) {
    return format == Gaf004Format::Rgba32 || format == Gaf004Format::Rgb32 || format == Gaf004Format::Rgb24;
}

/// Formats 8 to 10 have numbers but were never made.
bool IsReserved(Gaf004Format format) {
    return static_cast<std::uint32_t>(format) >= 8 && static_cast<std::uint32_t>(format) <= 10;
}

ImageResult Check(const SGaf004Target& target) {
    if (IsReserved(target.format)) {
        return LogFail(ImageResult::NotImplemented);
    }
    const std::uint32_t size = PixelSizeOf(target);
    if (size == 0 || !target.base || target.pitch == 0) {
        return LogFail(ImageResult::BadValue);
    }
    if (HasByteOffsets(target.format)) {
        const std::uint32_t alpha = target.format == Gaf004Format::Rgb24 ? 0 : target.alpha;
        if (std::max({target.red, target.green, target.blue, alpha}) >= size) {
            return LogFail(ImageResult::BadValue);
        }
    }
    return ImageResult::Ok;
}

}  // namespace

PixelWriter::PixelWriter(const SGaf004Target& target) : m_target(target), m_pixelSize(PixelSizeOf(target)) {
    if (!HasByteOffsets(target.format)) {
        const std::uint32_t alphaMask = target.format == Gaf004Format::Rgb16 ? 0 : target.alpha;
        m_places = {ChannelPlace(target.red, m_pixelSize), ChannelPlace(target.green, m_pixelSize),
                    ChannelPlace(target.blue, m_pixelSize), ChannelPlace(alphaMask, m_pixelSize)};
    }
}

ImageResult PixelWriter::Prepare(std::span<const SGaf004Target> targets, std::vector<PixelWriter>& writers) {
    for (const SGaf004Target& target : targets) {
        if (const ImageResult result = Check(target); result != ImageResult::Ok) {
            return result;
        }
        writers.push_back(PixelWriter(target));
    }
    return ImageResult::Ok;
}

void PixelWriter::WriteBytes(std::byte* to, const SImagePixel& pixel) const {
    to[m_target.red] = std::byte{pixel.red};
    to[m_target.green] = std::byte{pixel.green};
    to[m_target.blue] = std::byte{pixel.blue};
    if (m_target.format == Gaf004Format::Rgba32) {
        to[m_target.alpha] = std::byte{pixel.alpha};
    }
}

void PixelWriter::Write(const SImagePixel& pixel) const {
    std::byte* to =
        m_target.base + static_cast<std::ptrdiff_t>(m_target.pitch) * pixel.y + std::size_t{pixel.x} * m_pixelSize;
    if (HasByteOffsets(m_target.format)) {
        return WriteBytes(to, pixel);
    }
    std::uint32_t value = 0;
    if (m_target.format == Gaf004Format::Grey8) {
        value = (pixel.red * 19595u + pixel.green * 38469u + pixel.blue * 7472u) >> 16;
    } else if (m_target.format == Gaf004Format::Alpha8) {
        value = pixel.alpha;
    } else {
        value = m_places[0].Place(pixel.red) | m_places[1].Place(pixel.green) | m_places[2].Place(pixel.blue) |
                m_places[3].Place(pixel.alpha);
    }
    std::memcpy(to, &value, m_pixelSize);
}
