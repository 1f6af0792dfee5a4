#include "fonts/Font.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "fonts/FontFace.h"
#include "fonts/VerticalForms.h"

#include FT_OUTLINE_H
#include FT_SYNTHESIS_H

namespace {

// Where the baseline of ideographs lies in a cell as high as the em.
constexpr double AscentOfHeight = 0.86;
constexpr std::uint32_t BoldWeight = 600;

constexpr FT_Fixed One = 0x10000;
constexpr FT_Pos Pixel = 64;
constexpr FT_Matrix QuarterTurnRight{0, One, -One, 0};

std::int32_t Ascent(std::int32_t height) {
    return static_cast<std::int32_t>(std::lround(height * AscentOfHeight));
}

/// Fonts leave some characters blank: tone marks, which tell how a word is read, numerals, and degrees of temperature.
/// These look the same, or tell the same.
char16_t FindTwin(char16_t code) {
    switch (code) {
        case u'ˊ':
            return u'´';
        case u'ˋ':
            return u'`';
        case u'Ⅴ':
            return u'V';
        case u'Ⅹ':
            return u'X';
        case u'℃':
            return u'°';
        case u'℉':
            return u'F';
        default:
            return code;
    }
}

FT_UInt FindGlyph(FT_Face face, char16_t code) {
    const FT_UInt glyph = FT_Get_Char_Index(face, code);
    const char16_t twin = FindTwin(code);
    const bool isUsable =
        twin == code || (FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE) == 0 && face->glyph->outline.n_points != 0);
    return isUsable ? glyph : FT_Get_Char_Index(face, twin);
}

/// What glyph the font has for the character in a column, and whether it stands upright there.
std::pair<FT_UInt, bool> FindColumnGlyph(FT_Face face, char16_t code) {
    const char16_t form = VerticalForm(code);
    if (form != code) {
        if (const FT_UInt glyph = FT_Get_Char_Index(face, form); glyph != 0) {
            return {glyph, true};
        }
    }
    return {FindGlyph(face, code), IsUprightInColumn(code)};
}

/// Characters that take half a cell where the pitch is fixed.
bool IsHalfWidth(char16_t code) {
    return code < 0x80 || (code >= 0xFF61 && code <= 0xFF9F);
}

bool HasFixedPitch(FT_Face face) {
    const auto width = [face](char16_t code) {
        const bool loaded = FT_Load_Char(face, code, FT_LOAD_NO_SCALE) == 0;
        return loaded ? face->glyph->metrics.horiAdvance : 0;
    };
    return width(u'i') == width(u'W');
}

/// Another width for a glyph, whose shape is squeezed or stretched and moved to its place in it.
void SetAdvance(FT_GlyphSlotRec& glyph, FT_Pos advance, FT_Pos shift, FT_Fixed narrowing) {
    const FT_Matrix matrix{narrowing, 0, 0, One};
    FT_Outline_Transform(&glyph.outline, &matrix);
    FT_Outline_Translate(&glyph.outline, shift, 0);
    FT_BBox box;
    FT_Outline_Get_CBox(&glyph.outline, &box);
    glyph.metrics.horiBearingX = box.xMin;
    glyph.metrics.width = box.xMax - box.xMin;
    glyph.linearHoriAdvance = advance * One / Pixel;
}

std::int32_t Advance(const FT_GlyphSlotRec& glyph) {
    return static_cast<std::int32_t>((glyph.linearHoriAdvance + One / 2) / One);
}

void CopyLevels(const FT_Bitmap& bitmap, std::uint32_t maxLevel, GlyphImage& image) {
    image.width = bitmap.width;
    image.height = bitmap.rows;
    image.levels.resize(std::size_t{bitmap.width} * bitmap.rows);
    auto to = image.levels.begin();
    for (std::uint32_t y = 0; y < bitmap.rows; ++y) {
        const std::uint8_t* const row = bitmap.buffer + static_cast<std::ptrdiff_t>(y) * bitmap.pitch;
        to = std::transform(row, row + bitmap.width, to, [maxLevel](std::uint8_t coverage) {
            return static_cast<std::uint8_t>((coverage * maxLevel + 127) / 255);
        });
    }
}

}  // namespace

std::unique_ptr<Font> Font::Create(const FontRequest& request) {
    if (request.height < 1) {
        return nullptr;
    }
    FoundFace found = FindFontFace(request);
    if (found.face == nullptr) {
        return nullptr;
    }
    std::unique_ptr<Font> font(new Font);
    font->m_face = std::move(found.face);
    font->m_faceName = std::move(found.name);
    font->m_height = request.height;
    font->m_embolden = request.weight >= BoldWeight && !found.isBold;
    if (found.isSubstitute && request.fixedPitch) {
        font->m_pitch = Pitch::Fixed;
    } else if (found.isSubstitute && HasFixedPitch(font->m_face->Get())) {
        font->m_pitch = Pitch::Proportional;
    }
    return font;
}

FontMetrics Font::GetMetrics() const {
    return {m_height, Ascent(m_height), 0};
}

bool Font::LoadGlyph(char16_t code, std::uint32_t glyph, std::uint32_t scale) const {
    const FT_Face face = m_face->Get();
    if (FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(m_height) * scale) != 0 ||
        FT_Load_Glyph(face, glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) {
        return false;
    }
    if (m_embolden) {
        FT_GlyphSlot_Embolden(face->glyph);
    }
    KeepToPitch(code, m_height * static_cast<std::int32_t>(scale));
    return true;
}

/// Gives the loaded glyph the width that the pitch asks for.
void Font::KeepToPitch(char16_t code, std::int32_t size) const {
    constexpr FT_Pos MarginOfSize = 16;  // a 16th of the size, on each side of a letter that becomes proportional
    FT_GlyphSlotRec& glyph = *m_face->Get()->glyph;
    const FT_Pos em = size * Pixel;
    const bool isHalf = IsHalfWidth(code);
    if (m_pitch == Pitch::Fixed) {
        const FT_Pos cell = isHalf ? em / 2 : em;
        const FT_Pos made = glyph.linearHoriAdvance * Pixel / One;
        const bool stretches = code == u'—' || code == u'…';  // they come in pairs, without a gap between them
        SetAdvance(glyph, cell, stretches ? 0 : std::max<FT_Pos>(cell - made, 0) / 2,
                   made > cell || stretches ? FT_DivFix(cell, made) : One);
    } else if (m_pitch == Pitch::Proportional && isHalf && glyph.metrics.width != 0) {
        const FT_Pos margin = em / MarginOfSize;
        SetAdvance(glyph, glyph.metrics.width + 2 * margin, margin - glyph.metrics.horiBearingX, One);
    }
}

bool Font::GetAbcWidths(char16_t code, AbcWidths& widths) const {
    const FT_Face face = m_face->Get();
    if (!LoadGlyph(code, FindGlyph(face, code), 1)) {
        return false;
    }
    const FT_Glyph_Metrics& metrics = face->glyph->metrics;
    const FT_Pos right = metrics.horiBearingX + metrics.width;
    widths.a = static_cast<std::int32_t>(metrics.horiBearingX >> 6);
    widths.b = static_cast<std::int32_t>((right + Pixel - 1) >> 6) - widths.a;
    widths.c = Advance(*face->glyph) - widths.a - widths.b;
    return true;
}

bool Font::DrawGlyph(char16_t code, const GlyphOptions& options, GlyphImage& image) const {
    image = {};
    const FT_Face face = m_face->Get();
    const auto [glyph, upright] =
        options.vertical ? FindColumnGlyph(face, code) : std::pair(FindGlyph(face, code), true);
    if (!LoadGlyph(code, glyph, options.scale)) {
        return false;
    }
    const std::int32_t advance = Advance(*face->glyph);
    const auto size = m_height * static_cast<std::int32_t>(options.scale);
    if (!upright) {
        FT_Outline_Transform(&face->glyph->outline, &QuarterTurnRight);
    }
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) {
        return false;
    }
    CopyLevels(face->glyph->bitmap, options.maxLevel, image);
    image.originX = face->glyph->bitmap_left;
    image.originY = face->glyph->bitmap_top;
    if (!options.vertical) {
        image.advanceX = advance;
        return true;
    }
    image.advanceY = upright ? size : advance;
    if (upright) {  // The pen stands at the top of the column's cell, on the baseline of a line lying on its side.
        image.originX -= size - Ascent(size);
        image.originY -= Ascent(size);
    }
    return true;
}
