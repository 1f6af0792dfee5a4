// Puts decoded rows into the memory that callers describe with SImageTarget.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "user/wag/ImageCodec.h"
#include "user/wag/PngLoader.h"

/// How to place an 8-bit channel value v: ((v >> right) << left) & mask. A field of 4 bits gets the top 4 bits of v.
struct MaskShifts {
    std::uint8_t right = 0;
    std::uint8_t left = 0;
};
MaskShifts WagMaskShifts(std::uint32_t mask, std::uint32_t bytesPerPixel);

/// One channel of a pixel.
struct ChannelPlace {
    std::uint32_t mask = 0;
    MaskShifts shifts;

    ChannelPlace() = default;
    ChannelPlace(std::uint32_t channelMask, std::uint32_t bytesPerPixel)
        : mask(channelMask), shifts(WagMaskShifts(channelMask, bytesPerPixel)) {}
    std::uint32_t Place(std::uint8_t value) const {
        return (static_cast<std::uint32_t>(value >> shifts.right) << shifts.left) & mask;
    }
};

/// What the samples of a row are; the number of bytes of a pixel follows from it.
enum class RowKind { Grey, GreyAlpha, Rgb, Rgba, Palette };

struct ImageRow {
    RowKind kind = RowKind::Grey;
    const std::uint8_t* samples = nullptr;
    std::uint32_t count = 0;              ///< Pixels.
    const PngPalette* palette = nullptr;  ///< For RowKind::Palette.
};

/// Hands over the row's pixels one by one.
void ReadPixels(const ImageRow& row, std::uint32_t y, std::uint32_t height, const PixelHandler& onPixel);

/// A checked target with everything that can be worked out before the first row.
class RowWriter {
public:
    enum class Codec { Jpeg, Png };  ///< JPEG pictures have no palette to ask for.

    static ImageResult Prepare(std::span<const SImageTarget> targets, Codec codec, std::vector<RowWriter>& writers);

    /// Whether the target takes 0xAARRGGBB pixels as they are; PlainRow is where those of row `y` go.
    bool IsPlainArgb() const { return m_plainArgb; }
    std::uint8_t* PlainRow(std::uint32_t y) const { return reinterpret_cast<std::uint8_t*>(RowAt(y)); }

    /// Row `y` of the picture.
    ImageResult Write(const ImageRow& row, std::uint32_t y) const;
    /// The palette as one row of pixels, into targets that ask for it.
    void WritePalette(const PngPalette& palette, std::uint32_t count) const;

private:
    explicit RowWriter(const SImageTarget& target);

    std::byte* RowAt(std::uint32_t y) const { return m_target.base + static_cast<std::ptrdiff_t>(m_target.pitch) * y; }
    void WritePixels(const ImageRow& row, std::byte* to) const;
    template <RowKind Kind>
    void WriteKind(const ImageRow& row, std::byte* to) const;
    template <RowKind Kind, std::size_t PixelSize>
    void WriteSized(const ImageRow& row, std::byte* to) const;

    SImageTarget m_target;
    std::array<ChannelPlace, 4> m_places;
    std::uint32_t m_keep = 0;  // the bits outside all masks
    bool m_plainArgb = false;  // the usual texture format; worth a short cut
};

/// Row `y` into every target, up to the first that refuses it.
ImageResult WriteRow(std::span<const RowWriter> writers, const ImageRow& row, std::uint32_t y);
