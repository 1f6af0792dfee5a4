#include "fonts/TextPlane.h"

#include <algorithm>

namespace {

struct PlacedGlyph {
    std::int32_t x, y;
    GlyphImage image;
};

void Paint(const PlacedGlyph& glyph, TextPlane& plane) {
    const auto width = static_cast<std::int32_t>(plane.width);
    const auto height = static_cast<std::int32_t>(plane.height);
    auto level = glyph.image.levels.begin();
    for (std::int32_t row = 0; row < static_cast<std::int32_t>(glyph.image.height); ++row) {
        for (std::int32_t column = 0; column < static_cast<std::int32_t>(glyph.image.width); ++column, ++level) {
            const std::int32_t x = glyph.x + column;
            const std::int32_t y = glyph.y + row;
            if (x >= 0 && x < width && y >= 0 && y < height) {
                std::uint8_t& pixel = plane.coverage[static_cast<std::size_t>(y * width + x)];
                pixel = std::max(pixel, *level);
            }
        }
    }
}

}  // namespace

TextPlane DrawTextPlane(std::u16string_view text, const Font& font) {
    const FontMetrics metrics = font.GetMetrics();
    std::vector<PlacedGlyph> glyphs;
    std::int32_t x = 0, y = 0, right = 0;
    for (const char16_t code : text) {
        PlacedGlyph glyph{};
        if (code == u'\n') {
            x = 0;
            y += metrics.height;
        } else if (font.DrawGlyph(code, {}, glyph.image)) {
            glyph.x = x + glyph.image.originX;
            glyph.y = y + metrics.ascent - glyph.image.originY;
            x += glyph.image.advanceX;
            right = std::max(right, x);
            glyphs.push_back(std::move(glyph));
        }
    }
    if (right == 0) {
        return {};
    }
    TextPlane plane{static_cast<std::uint32_t>(right), static_cast<std::uint32_t>(y + metrics.height), {}};
    plane.coverage.resize(std::size_t{plane.width} * plane.height);
    for (const PlacedGlyph& glyph : glyphs) {
        Paint(glyph, plane);
    }
    return plane;
}
