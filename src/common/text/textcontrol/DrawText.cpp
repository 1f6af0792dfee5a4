#include "textcontrol/DrawText.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "app/Log.h"

namespace {

struct SQuality {
    std::uint32_t scale;
    std::uint32_t shift;  ///< A full pixel has the level 1 << shift.
};
constexpr SQuality Qualities[] = {{1, 0}, {1, 2}, {1, 4}, {1, 6}, {2, 2}, {2, 4}, {2, 6}};

/// Makes thin strokes stronger than their coverage.
std::array<std::uint8_t, 256> GlyphBuildGammaTable() {
    std::array<std::uint8_t, 256> table{};
    for (std::size_t i = 1; i < table.size(); ++i) {
        const float value = std::sqrt(static_cast<float>(i) / 255.0f) * 255.0f * 1.1f;
        table[i] = static_cast<std::uint8_t>(std::min(value, 255.0f));
    }
    return table;
}
const std::array<std::uint8_t, 256> GlyphCoverageTable = GlyphBuildGammaTable();

/// Halves a glyph that was drawn twice as large. The odd column or row at the end keeps half of one sample.
void GlyphHalveBox(GlyphImage& glyph) {
    const std::uint32_t width = (glyph.width + 1) / 2;
    const std::uint32_t height = (glyph.height + 1) / 2;
    std::vector<std::uint8_t> halved(std::size_t{width} * height);
    const auto level = [&](std::uint32_t x, std::uint32_t y) -> std::uint32_t {
        return glyph.levels[std::size_t{y} * glyph.width + x];
    };
    for (std::uint32_t y = 0; y < height; ++y) {
        for (std::uint32_t x = 0; x < width; ++x) {
            const std::uint32_t left = x * 2;
            const std::uint32_t top = y * 2;
            const bool hasRight = left + 1 < glyph.width;
            const bool hasBottom = top + 1 < glyph.height;
            std::uint32_t sum = level(left, top);
            if (hasRight && hasBottom) {
                sum += level(left + 1, top) + level(left, top + 1) + level(left + 1, top + 1);
            } else if (hasRight != hasBottom) {
                sum *= 2;
            }
            halved[std::size_t{y} * width + x] = static_cast<std::uint8_t>(sum / 4);
        }
    }
    glyph.levels = std::move(halved);
    glyph.width = width;
    glyph.height = height;
    for (std::int32_t* measure : {&glyph.originX, &glyph.originY, &glyph.advanceX, &glyph.advanceY}) {
        *measure >>= 1;
    }
}

bool CopyCoverage(const GlyphImage& glyph, std::uint32_t shift, CAlphaSurface& image) {
    if (!image.Create(glyph.width, glyph.height, 4)) {
        return false;
    }
    auto from = glyph.levels.begin();
    for (std::uint32_t y = 0; y < glyph.height; ++y) {
        std::uint8_t* const row = image.GetRow0() + static_cast<std::ptrdiff_t>(y) * image.GetPitch();
        std::transform(from, from + glyph.width, row,
                       [shift](std::uint8_t level) { return GlyphCoverageTable[(level * 255u) >> shift]; });
        from += glyph.width;
    }
    return true;
}

}  // namespace

bool GlyphRasterise(const Font& font, char16_t code, std::uint32_t quality, bool vertical, CAlphaSurface& image,
                    SGlyphMetrics& metrics) {
    const SQuality& how = Qualities[std::min<std::size_t>(quality, std::size(Qualities) - 1)];
    image.Free();
    GlyphImage glyph;
    if (!font.DrawGlyph(code, {.maxLevel = 1u << how.shift, .scale = how.scale, .vertical = vertical}, glyph)) {
        LogFail(E_FAIL);
        return false;
    }
    if (how.scale == 2) {
        GlyphHalveBox(glyph);
    }
    metrics = {glyph.width, glyph.height, glyph.originX, glyph.originY, glyph.advanceX, glyph.advanceY};
    return glyph.levels.empty() || CopyCoverage(glyph, how.shift, image);
}
