// Glyphs as 8-bit coverage, at seven levels of quality.
#pragma once

#include <cstdint>

#include "directgraphics/AlphaSurface.h"
#include "fonts/Font.h"

struct SGlyphMetrics {
    std::uint32_t width = 0, height = 0;      ///< Of the glyph's own box; 0 for a blank.
    std::int32_t originX = 0, originY = 0;    ///< The box's top-left corner, from the pen; y counts up.
    std::int32_t advanceX = 0, advanceY = 0;  ///< To the next character, to the right or down.
};

/// The image is left empty for a blank glyph, such as a space.
bool GlyphRasterise(const Font& font, char16_t code, std::uint32_t quality, bool vertical, CAlphaSurface& image,
                    SGlyphMetrics& metrics);
