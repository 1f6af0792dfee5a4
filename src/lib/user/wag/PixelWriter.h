// Puts single pixels into the memory that callers describe with SGaf004Target.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "user/wag/Gaf004Loader.h"
#include "user/wag/RowWriter.h"

/// A checked target with everything that can be worked out before the first pixel.
class PixelWriter {
public:
    static ImageResult Prepare(std::span<const SGaf004Target> targets, std::vector<PixelWriter>& writers);

    void Write(const SImagePixel& pixel) const;

private:
    explicit PixelWriter(const SGaf004Target& target);

    void WriteBytes(std::byte* to, const SImagePixel& pixel) const;

    SGaf004Target m_target;
    std::uint32_t m_pixelSize = 0;
    std::array<ChannelPlace, 4> m_places;
};
