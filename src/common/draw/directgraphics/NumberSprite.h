// Whole numbers out of the digits of a texture.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "base/Geometry.h"
#include "base/Result.h"

class CSpriteQuad;
class CTexture;

/// The lowest digit first, and zeros behind the highest. Those of a negative value are negative.
template <std::size_t Count = 16>
constexpr std::array<std::int8_t, Count> SplitDecimalDigits(std::int64_t value) {
    std::array<std::int8_t, Count> digits{};
    for (std::int8_t& digit : digits) {
        digit = static_cast<std::int8_t>(value % 10);
        value /= 10;
    }
    return digits;
}
/// Without leading zeros: 0 has none.
std::size_t CountDecimalDigits(std::span<const std::int8_t> digits);

/// Where a glyph lies in the texture, and how far it is to the next one.
struct SNumberGlyph {
    RECT source;
    std::int32_t advance = 0;
};

enum class NumberAlign { Left, Right, Centre };

struct SNumberPlace {
    std::int32_t x = 0;
    std::int32_t y = 0;
    std::uint8_t alpha = 255;  ///< Stays set on the quad afterwards.
    NumberAlign align = NumberAlign::Left;
};

class CNumberSprite {
public:
    enum Glyph : std::uint8_t { Zero = 0, GroupSign = 11, Suffix = 13, Plus = 14, Minus = 15, GlyphCount = 16 };
    using Glyphs = std::array<SNumberGlyph, GlyphCount>;

    void SetGlyphs(const Glyphs& glyphs) { m_glyphs = glyphs; }

    // E_FAIL without a texture.
    /// Without a sign.
    HRESULT DrawNumber(CSpriteQuad& quad, const CTexture* texture, const SNumberPlace& place, std::int64_t value) const;
    HRESULT DrawSignedNumber(CSpriteQuad& quad, const CTexture* texture, const SNumberPlace& place, std::int64_t value,
                             bool withSuffix) const;
    /// In groups of three digits.
    HRESULT DrawSignedNumberEx(CSpriteQuad& quad, const CTexture* texture, const SNumberPlace& place,
                               std::int64_t value, bool withSign) const;
    /// Without a sign and with the suffix.
    HRESULT DrawNumberScaled(CSpriteQuad& quad, const CTexture* texture, const SNumberPlace& place, std::int64_t value,
                             float scale) const;
    /// Three dashes.
    HRESULT DrawPlaceholder(CSpriteQuad& quad, const CTexture* texture, const SNumberPlace& place) const;

private:
    class Text;

    std::int32_t Advance(std::uint8_t glyph, float scale = 1) const;
    std::int32_t Width(const Text& text, float scale = 1) const;
    HRESULT Draw(CSpriteQuad& quad, const CTexture* texture, std::int32_t x, std::int32_t y, std::uint8_t alpha,
                 const Text& text, float scale = 1) const;

    Glyphs m_glyphs{};
};
