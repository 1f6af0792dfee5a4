#include "directgraphics/NumberSprite.h"

#include <algorithm>
#include <cstdlib>

#include "directgraphics/SpriteQuad.h"

namespace {

/// How far a text of that width begins left of its place.
std::int32_t AlignShift(NumberAlign align, std::int32_t width) {
    return align == NumberAlign::Left ? 0 : align == NumberAlign::Right ? width : width >> 1;
}

}  // namespace

std::size_t CountDecimalDigits(std::span<const std::int8_t> digits) {
    std::size_t count = digits.size();
    while (count > 0 && digits[count - 1] == 0) {
        --count;
    }
    return count;
}

/// The glyphs of one number, from left to right.
class CNumberSprite::Text {
public:
    std::span<const std::uint8_t> Glyphs() const { return {m_glyphs.data(), m_count}; }
    void Add(std::uint8_t glyph) { m_glyphs[m_count++] = glyph; }
    /// At least one digit.
    void AddDigits(std::int64_t value, bool inGroups = false) {
        const auto digits = SplitDecimalDigits(std::abs(value));
        for (std::size_t i = std::max<std::size_t>(CountDecimalDigits(digits), 1); i-- > 0;) {
            Add(static_cast<std::uint8_t>(digits[i]));
            if (inGroups && i > 0 && i % 3 == 0) {
                Add(GroupSign);
            }
        }
    }

private:
    std::array<std::uint8_t, 24> m_glyphs{};  // 16 digits, 5 signs between them, a sign before and a suffix behind
    std::size_t m_count = 0;
};

std::int32_t CNumberSprite::Advance(std::uint8_t glyph, float scale) const {
    return static_cast<std::int32_t>(static_cast<float>(m_glyphs[glyph].advance) * scale);
}

std::int32_t CNumberSprite::Width(const Text& text, float scale) const {
    std::int32_t width = 0;
    for (const std::uint8_t glyph : text.Glyphs()) {
        width += Advance(glyph, scale);
    }
    return width;
}

HRESULT CNumberSprite::Draw(CSpriteQuad& quad, const CTexture* texture, std::int32_t x, std::int32_t y,
                            std::uint8_t alpha, const Text& text, float scale) const {
    if (!texture) {
        return E_FAIL;
    }
    const D3DCOLOR color = quad.GetCornerColor(CSpriteQuad::TopLeft);
    quad.SetAlpha(alpha);
    HRESULT hr = S_OK;
    for (const std::uint8_t glyph : text.Glyphs()) {
        hr = quad.Draw(x, y, texture, m_glyphs[glyph].source, scale, scale);
        if (Failed(hr)) {
            break;
        }
        x += Advance(glyph, scale);
    }
    quad.SetColor(color);
    return hr;
}

HRESULT CNumberSprite::DrawNumber(CSpriteQuad& quad, const CTexture* texture, const SNumberPlace& place,
                                  std::int64_t value) const {
    Text text;
    text.AddDigits(value);
    return Draw(quad, texture, place.x - AlignShift(place.align, Width(text)), place.y, place.alpha, text);
}

HRESULT CNumberSprite::DrawSignedNumber(CSpriteQuad& quad, const CTexture* texture, const SNumberPlace& place,
                                        std::int64_t value, bool withSuffix) const {
    Text text;
    text.Add(value < 0 ? Minus : Plus);
    text.AddDigits(value);
    if (withSuffix) {
        text.Add(Suffix);
    }
    return Draw(quad, texture, place.x - AlignShift(place.align, Width(text)), place.y, place.alpha, text);
}

HRESULT CNumberSprite::DrawSignedNumberEx(CSpriteQuad& quad, const CTexture* texture, const SNumberPlace& place,
                                          std::int64_t value, bool withSign) const {
    Text text;
    if (withSign) {
        text.Add(value < 0 ? Minus : Plus);
    }
    text.AddDigits(value, true);
    return Draw(quad, texture, place.x - AlignShift(place.align, Width(text)), place.y, place.alpha, text);
}

HRESULT CNumberSprite::DrawNumberScaled(CSpriteQuad& quad, const CTexture* texture, const SNumberPlace& place,
                                        std::int64_t value, float scale) const {
    Text text;
    text.AddDigits(value);
    text.Add(Suffix);
    const std::int32_t height = m_glyphs[Zero].source.Height();
    const std::int32_t scaledHeight = static_cast<std::int32_t>(scale * static_cast<float>(height));
    const std::int32_t down = place.align == NumberAlign::Centre ? (height - scaledHeight) >> 1 : 0;
    return Draw(quad, texture, place.x - AlignShift(place.align, Width(text, scale)), place.y + down, place.alpha, text,
                scale);
}

HRESULT CNumberSprite::DrawPlaceholder(CSpriteQuad& quad, const CTexture* texture, const SNumberPlace& place) const {
    Text text;
    text.Add(Minus);
    text.Add(Minus);
    text.Add(Minus);
    return Draw(quad, texture, place.x - AlignShift(place.align, 3 * Advance(Zero)), place.y, place.alpha, text);
}
