#include "user/wag/RowWriter.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace {

constexpr std::size_t SamplesPerPixel(RowKind kind) {
    switch (kind) {
        case RowKind::GreyAlpha:
            return 2;
        case RowKind::Rgb:
            return 3;
        case RowKind::Rgba:
            return 4;
        default:
            return 1;
    }
}

template <RowKind Kind>
std::array<std::uint8_t, 4> ReadPixel(const ImageRow& row, std::uint32_t x) {
    const std::uint8_t* sample = row.samples + std::size_t{x} * SamplesPerPixel(Kind);
    if constexpr (Kind == RowKind::Grey) {
        return {sample[0], sample[0], sample[0], 255};
    } else if constexpr (Kind == RowKind::GreyAlpha) {
        return {sample[0], sample[0], sample[0], sample[1]};
    } else if constexpr (Kind == RowKind::Rgb) {
        return {sample[0], sample[1], sample[2], 255};
    } else if constexpr (Kind == RowKind::Rgba) {
        return {sample[0], sample[1], sample[2], sample[3]};
    } else {
        const PaletteColor& color = (*row.palette)[sample[0]];
        return {color.red, color.green, color.blue, 255};
    }
}

/// Component `source` of the pixel, modulo the number of its components.
template <RowKind Kind>
std::uint8_t ReadComponent(const ImageRow& row, std::uint32_t x, std::uint32_t source) {
    if constexpr (Kind == RowKind::Palette) {
        return ReadPixel<Kind>(row, x)[source % 3];
    } else {
        constexpr std::size_t Count = SamplesPerPixel(Kind);
        return row.samples[std::size_t{x} * Count + source % Count];
    }
}

std::array<std::uint8_t, 4> PixelOfRow(const ImageRow& row, std::uint32_t x) {
    switch (row.kind) {
        case RowKind::Grey:
            return ReadPixel<RowKind::Grey>(row, x);
        case RowKind::GreyAlpha:
            return ReadPixel<RowKind::GreyAlpha>(row, x);
        case RowKind::Rgb:
            return ReadPixel<RowKind::Rgb>(row, x);
        case RowKind::Rgba:
            return ReadPixel<RowKind::Rgba>(row, x);
        case RowKind::Palette:
            return ReadPixel<RowKind::Palette>(row, x);
    }
    return {};
}

template <std::size_t PixelSize>
void StorePixel(std::byte* to, std::uint32_t value, std::uint32_t keep) {
    std::uint32_t old = 0;
    std::memcpy(&old, to, PixelSize);
    value |= old & keep;
    std::memcpy(to, &value, PixelSize);
}

/// From bytes R, G, B, A to the number 0xAARRGGBB.
std::uint32_t ArgbOfRgba(std::uint32_t rgba) {
    return std::rotr(__builtin_bswap32(rgba), 8);
}

void WritePlainRgba(const ImageRow& row, std::byte* to) {
    for (std::uint32_t x = 0; x < row.count; ++x) {
        std::uint32_t pixel;
        std::memcpy(&pixel, row.samples + std::size_t{x} * 4, 4);
        pixel = ArgbOfRgba(pixel);
        std::memcpy(to + std::size_t{x} * 4, &pixel, 4);
    }
}

void WritePlainRgb(const ImageRow& row, std::byte* to) {
    constexpr std::uint32_t Opaque = 0xFF000000;
    // Four bytes are read for three, so the last pixel is put together by hand.
    for (std::uint32_t x = 0; x + 1 < row.count; ++x) {
        std::uint32_t pixel;
        std::memcpy(&pixel, row.samples + std::size_t{x} * 3, 4);
        pixel = Opaque | __builtin_bswap32(pixel) >> 8;
        std::memcpy(to + std::size_t{x} * 4, &pixel, 4);
    }
    const std::uint8_t* last = row.samples + (std::size_t{row.count} - 1) * 3;
    const std::uint32_t pixel = Opaque | std::uint32_t{last[0]} << 16 | std::uint32_t{last[1]} << 8 | last[2];
    std::memcpy(to + (std::size_t{row.count} - 1) * 4, &pixel, 4);
}

bool IsAllowed(ImageFormat format, RowWriter::Codec codec) {
    switch (format) {
        case ImageFormat::Masks:
        case ImageFormat::Nothing:
            return true;
        case ImageFormat::PaletteColors:
        case ImageFormat::PaletteIndexes:
            return codec == RowWriter::Codec::Png;
    }
    return false;
}

ImageResult Check(const SImageTarget& target, RowWriter::Codec codec) {
    if (target.size != ImageTargetSize) {
        return LogFail(ImageResult::BadRecordSize);
    }
    const bool isValid = target.base && target.pitch != 0 && target.bytesPerPixel >= 1 && target.bytesPerPixel <= 4 &&
                         IsAllowed(target.format, codec) &&
                         (target.format != ImageFormat::PaletteIndexes || target.bytesPerPixel == 1);
    return isValid ? ImageResult::Ok : LogFail(ImageResult::BadValue);
}

}  // namespace

MaskShifts WagMaskShifts(std::uint32_t mask, std::uint32_t bytesPerPixel) {
    const std::uint32_t bits = bytesPerPixel * 8;
    mask &= bits >= 32 ? ~std::uint32_t{0} : (std::uint32_t{1} << bits) - 1;
    if (mask == 0) {
        return {};
    }
    const int lowest = std::countr_zero(mask);
    const int width = std::bit_width(mask) - lowest;
    if (width > 8) {
        return {};
    }
    return {static_cast<std::uint8_t>(8 - width), static_cast<std::uint8_t>(lowest)};
}

void ReadPixels(const ImageRow& row, std::uint32_t y, std::uint32_t height, const PixelHandler& onPixel) {
    for (std::uint32_t x = 0; x < row.count; ++x) {
        const auto [red, green, blue, alpha] = PixelOfRow(row, x);
        onPixel({row.count, height, x, y, red, green, blue, alpha});
    }
}

ImageResult WriteRow(std::span<const RowWriter> writers, const ImageRow& row, std::uint32_t y) {
    for (const RowWriter& writer : writers) {
        if (const ImageResult result = writer.Write(row, y); result != ImageResult::Ok) {
            return result;
        }
    }
    return ImageResult::Ok;
}

RowWriter::RowWriter(const SImageTarget& target)
    : m_target(target),
      m_places{ChannelPlace(target.redMask, target.bytesPerPixel), ChannelPlace(target.greenMask, target.bytesPerPixel),
               ChannelPlace(target.blueMask, target.bytesPerPixel),
               ChannelPlace(target.alphaMask, target.bytesPerPixel)},
      m_keep(~(target.redMask | target.greenMask | target.blueMask | target.alphaMask)),
      m_plainArgb(target.format == ImageFormat::Masks && target.bytesPerPixel == 4 && target.channelSource < 0 &&
                  target.redMask == 0x00FF0000 && target.greenMask == 0x0000FF00 && target.blueMask == 0x000000FF &&
                  target.alphaMask == 0xFF000000) {}

ImageResult RowWriter::Prepare(std::span<const SImageTarget> targets, Codec codec, std::vector<RowWriter>& writers) {
    for (const SImageTarget& target : targets) {
        if (const ImageResult result = Check(target, codec); result != ImageResult::Ok) {
            return result;
        }
        writers.push_back(RowWriter(target));
    }
    return ImageResult::Ok;
}

ImageResult RowWriter::Write(const ImageRow& row, std::uint32_t y) const {
    std::byte* to = RowAt(y);
    switch (m_target.format) {
        case ImageFormat::Masks:
            WritePixels(row, to);
            break;
        case ImageFormat::PaletteIndexes:
            if (row.kind != RowKind::Palette) {
                return LogFail(ImageResult::NoPalette);
            }
            std::memcpy(to, row.samples, row.count);
            break;
        case ImageFormat::PaletteColors:
        case ImageFormat::Nothing:
            break;
    }
    return ImageResult::Ok;
}

void RowWriter::WritePalette(const PngPalette& palette, std::uint32_t count) const {
    static_assert(sizeof(PaletteColor) == 3);
    if (m_target.format != ImageFormat::PaletteColors) {
        return;
    }
    WritePixels({.kind = RowKind::Rgb, .samples = &palette[0].red, .count = count}, m_target.base);
}

void RowWriter::WritePixels(const ImageRow& row, std::byte* to) const {
    if (row.count == 0) {
        return;
    }
    if (m_plainArgb && row.kind == RowKind::Rgb) {
        return WritePlainRgb(row, to);
    }
    if (m_plainArgb && row.kind == RowKind::Rgba) {
        return WritePlainRgba(row, to);
    }
    switch (row.kind) {
        case RowKind::Grey:
            return WriteKind<RowKind::Grey>(row, to);
        case RowKind::GreyAlpha:
            return WriteKind<RowKind::GreyAlpha>(row, to);
        case RowKind::Rgb:
            return WriteKind<RowKind::Rgb>(row, to);
        case RowKind::Rgba:
            return WriteKind<RowKind::Rgba>(row, to);
        case RowKind::Palette:
            return WriteKind<RowKind::Palette>(row, to);
    }
}

template <RowKind Kind>
void RowWriter::WriteKind(const ImageRow& row, std::byte* to) const {
    switch (m_target.bytesPerPixel) {
        case 1:
            return WriteSized<Kind, 1>(row, to);
        case 2:
            return WriteSized<Kind, 2>(row, to);
        case 3:
            return WriteSized<Kind, 3>(row, to);
        default:
            return WriteSized<Kind, 4>(row, to);
    }
}

template <RowKind Kind, std::size_t PixelSize>
void RowWriter::WriteSized(const ImageRow& row, std::byte* to) const {
    const auto place = [this](const std::array<std::uint8_t, 4>& pixel) {
        return m_places[0].Place(pixel[0]) | m_places[1].Place(pixel[1]) | m_places[2].Place(pixel[2]) |
               m_places[3].Place(pixel[3]);
    };
    if (m_target.channelSource < 0) {
        for (std::uint32_t x = 0; x < row.count; ++x, to += PixelSize) {
            StorePixel<PixelSize>(to, place(ReadPixel<Kind>(row, x)), m_keep);
        }
        return;
    }
    const auto source = static_cast<std::uint32_t>(m_target.channelSource);
    for (std::uint32_t x = 0; x < row.count; ++x, to += PixelSize) {
        const std::uint8_t value = ReadComponent<Kind>(row, x, source);
        StorePixel<PixelSize>(to, place({value, value, value, value}), m_keep);
    }
}
