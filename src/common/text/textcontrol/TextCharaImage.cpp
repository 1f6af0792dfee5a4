#include "textcontrol/TextCharaImage.h"

#include <algorithm>
#include <cstdlib>

#include "app/Log.h"
#include "base/Geometry.h"
#include "textcontrol/DrawText.h"

namespace {

constexpr std::uint32_t GlyphFlags = 0xFFFF;  ///< Those that the glyph itself depends on.
constexpr std::uint32_t AnyHollow = TextStyleFlag::HollowOutline | TextStyleFlag::HollowOutlineShadow;

bool Has(const STextCharStyle& style, std::uint32_t flags) {
    return (style.flags & flags) == flags;
}

std::uint8_t* Row(CAlphaSurface& image, std::int32_t y) {
    return image.GetRow0() + std::ptrdiff_t{y} * image.GetPitch();
}

SIZE SizeOf(const CAlphaSurface& image) {
    return {static_cast<std::int32_t>(image.GetWidth()), static_cast<std::int32_t>(image.GetHeight())};
}

/// Each pixel of the glyph adds a third of itself to every place that the radius reaches.
void Grow(CAlphaSurface& glyph, std::int32_t radiusX, std::int32_t radiusY, CAlphaSurface& outline) {
    const SIZE size = SizeOf(glyph);
    for (std::int32_t shiftY = 0; shiftY <= 2 * radiusY; ++shiftY) {
        for (std::int32_t y = 0; y < size.cy; ++y) {
            const std::uint8_t* const from = Row(glyph, y);
            std::uint8_t* const to = Row(outline, y + shiftY);
            for (std::int32_t shiftX = 0; shiftX <= 2 * radiusX; ++shiftX) {
                std::transform(from, from + size.cx, to + shiftX, to + shiftX, [](std::uint8_t add, std::uint8_t sum) {
                    return static_cast<std::uint8_t>(std::min(255, sum + add / 3));
                });
            }
        }
    }
}

/// Takes the glyph out of its outline.
void Hollow(CAlphaSurface& glyph, std::int32_t radiusX, std::int32_t radiusY, CAlphaSurface& hollow) {
    const SIZE size = SizeOf(glyph);
    for (std::int32_t y = 0; y < size.cy; ++y) {
        const std::uint8_t* const from = Row(glyph, y);
        std::uint8_t* const to = Row(hollow, y + radiusY) + radiusX;
        std::transform(from, from + size.cx, to, to, [](std::uint8_t take, std::uint8_t value) {
            return static_cast<std::uint8_t>(std::max(0, value - take));
        });
    }
}

}  // namespace

bool CTextCharaImage::Create(char16_t code, const Font& font, const STextCharStyle& style) {
    SetCode(code);
    return Build(font, style);
}

bool CTextCharaImage::Build(const Font& font, const STextCharStyle& style) {
    m_glyph.Free();
    m_outline.Free();
    m_hollow.Free();
    if (m_code == 0) {
        m_frame = {};
        m_drawOrigin = {};
        m_advance = 0;
        return true;
    }
    SGlyphMetrics glyph;
    AbcWidths widths;
    if (!GlyphRasterise(font, m_code, style.quality, Has(style, TextStyleFlag::Vertical), m_glyph, glyph) ||
        !font.GetAbcWidths(m_code, widths)) {
        LogFail(E_FAIL);
        return false;
    }
    const FontMetrics metrics = font.GetMetrics();
    m_lineExtent = Has(style, TextStyleFlag::OwnLineExtent) ? style.lineExtent : metrics.height;
    m_advance = widths.a + widths.b + widths.c;
    m_ascent = metrics.ascent + metrics.internalLeading;
    m_glyphAdvance = {glyph.advanceX, glyph.advanceY};
    m_glyphOrigin = {glyph.originX, glyph.originY};
    SetLayout(BuildDecorations(style), style);
    return true;
}

bool CTextCharaImage::Restyle(const STextCharStyle& style) {
    STextCharStyle merged = style;
    merged.quality = m_style.quality;
    merged.lineExtent = m_style.lineExtent;
    merged.flags = (style.flags & ~GlyphFlags) | (m_style.flags & GlyphFlags);
    const bool sameRadius = merged.outlineX == m_style.outlineX && merged.outlineY == m_style.outlineY;
    const bool sameShadow = merged.shadowX == m_style.shadowX && merged.shadowY == m_style.shadowY;
    const bool rebuild = merged.flags != m_style.flags || (Has(merged, TextStyleFlag::Outline) && !sameRadius) ||
                         (Has(merged, TextStyleFlag::Shadow) && !sameShadow);
    SetLayout(rebuild ? BuildDecorations(merged) : m_frame, merged);
    return rebuild;
}

CTextCharaImage::SFrame CTextCharaImage::MeasureDecorations(const STextCharStyle& style) const {
    const SIZE size = SizeOf(m_glyph);
    const RECT glyph{0, 0, size.cx, size.cy};
    const bool hasOutline = Has(style, TextStyleFlag::Outline);
    const std::int32_t radiusX = std::abs(style.outlineX);
    const std::int32_t radiusY = std::abs(style.outlineY);
    const RECT outline = hasOutline ? RECT{-radiusX, -radiusY, size.cx + radiusX, size.cy + radiusY} : glyph;
    RECT shadow = glyph;
    if (Has(style, TextStyleFlag::Shadow)) {
        const bool likeOutline =
            (style.flags & (TextStyleFlag::OutlineShadow | TextStyleFlag::HollowOutlineShadow)) != 0;
        const RECT& shape = likeOutline ? outline : glyph;
        shadow = shape.Moved({style.shadowX, style.shadowY});
    }
    const RECT all = RectUnion(outline, shadow);
    return {-all.left, -all.top, all.Width(), all.Height()};
}

CTextCharaImage::SFrame CTextCharaImage::BuildDecorations(const STextCharStyle& style) {
    m_outline.Free();
    m_hollow.Free();
    if (m_glyph.GetRow0() == nullptr) {
        return {};
    }
    if (Has(style, TextStyleFlag::Outline)) {
        BuildOutline(style);
    }
    return MeasureDecorations(style);
}

void CTextCharaImage::BuildOutline(const STextCharStyle& style) {
    const std::int32_t radiusX = std::abs(style.outlineX);
    const std::int32_t radiusY = std::abs(style.outlineY);
    const SIZE size = SizeOf(m_glyph);
    if (!m_outline.Create(static_cast<std::uint32_t>(size.cx + 2 * radiusX),
                          static_cast<std::uint32_t>(size.cy + 2 * radiusY), 4)) {
        return;
    }
    Grow(m_glyph, radiusX, radiusY, m_outline);
    if ((style.flags & AnyHollow) != 0) {
        m_hollow = m_outline;
        Hollow(m_glyph, radiusX, radiusY, m_hollow);
    }
}

void CTextCharaImage::SetLayout(const SFrame& frame, const STextCharStyle& style) {
    m_frame = frame;
    m_style = style;
    if (Has(style, TextStyleFlag::Vertical)) {
        // In columns, a character lies to the left of its position.
        m_cellOffset = {-1 - m_lineExtent, 0};
        m_drawOrigin = {m_glyphOrigin.x - m_ascent - frame.left - 1, -(m_glyphOrigin.y + frame.top)};
        m_cell = {m_lineExtent, m_advance};
    } else {
        m_cellOffset = {0, 0};
        m_drawOrigin = {m_glyphOrigin.x - frame.left, m_ascent - m_glyphOrigin.y - frame.top};
        m_cell = {m_advance, m_lineExtent};
    }
}

RECT CTextCharaImage::GetCellRect() const {
    return RectAt({m_cellOffset.x + m_frame.left, m_cellOffset.y + m_frame.top}, m_cell);
}

RECT CTextCharaImage::GetImageRect() const {
    return {m_drawOrigin.x, m_drawOrigin.y, m_drawOrigin.x + m_frame.width, m_drawOrigin.y + m_frame.height};
}

STextCharaDrawInfo CTextCharaImage::GetDrawInfo() const {
    STextCharaDrawInfo info;
    for (const CAlphaSurface* image : {&m_glyph, &m_outline, &m_hollow}) {
        if (image->GetRow0() != nullptr) {
            info.images[info.imageCount++] = image;
            info.width += image->GetWidth();
            info.height = std::max(info.height, image->GetHeight());
        }
    }
    const std::int32_t x = m_drawOrigin.x + m_frame.left;
    const std::int32_t y = m_drawOrigin.y + m_frame.top;
    const std::int32_t outlineX = x - std::abs(m_style.outlineX);
    const std::int32_t outlineY = y - std::abs(m_style.outlineY);
    const SIZE glyph = SizeOf(m_glyph);
    const SIZE outline = SizeOf(m_outline);
    const SIZE hollow = SizeOf(m_hollow);
    const STextCharaLayer outlineLayer{outlineX, outlineY, glyph.cx, 0, outline.cx, outline.cy};
    const STextCharaLayer hollowLayer{outlineX, outlineY, glyph.cx + outline.cx, 0, hollow.cx, hollow.cy};
    const STextCharaLayer glyphLayer{x, y, 0, 0, glyph.cx, glyph.cy};

    const bool hasOutline = Has(m_style, TextStyleFlag::Outline);
    const bool isHollow = hasOutline && Has(m_style, TextStyleFlag::HollowOutline);
    if (!isHollow) {
        info.glyph = glyphLayer;
    }
    if (hasOutline) {
        info.outline = isHollow ? hollowLayer : outlineLayer;
    }
    if (Has(m_style, TextStyleFlag::Shadow)) {
        info.shadow = hasOutline && Has(m_style, TextStyleFlag::OutlineShadow)         ? outlineLayer
                      : hasOutline && Has(m_style, TextStyleFlag::HollowOutlineShadow) ? hollowLayer
                                                                                       : glyphLayer;
        info.shadow.x += m_style.shadowX;
        info.shadow.y += m_style.shadowY;
    }
    return info;
}
