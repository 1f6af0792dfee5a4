// One character as pictures: its glyph, what decorates it, and the room it takes.
#pragma once

#include <array>
#include <cstdint>

#include "base/Geometry.h"
#include "directgraphics/AlphaSurface.h"
#include "fonts/Font.h"
#include "textcontrol/TextCharStyle.h"

/// A part of the character's pictures, and where it is drawn, from the character's position.
struct STextCharaLayer {
    std::int32_t x = 0, y = 0;
    std::int32_t sourceX = 0, sourceY = 0;
    std::int32_t width = 0, height = 0;  ///< 0: nothing to draw.
};

/// The pictures lie side by side, in their order.
struct STextCharaDrawInfo {
    std::uint32_t width = 0, height = 0;  ///< Of all pictures together.
    std::array<const CAlphaSurface*, 3> images{};
    std::uint32_t imageCount = 0;
    STextCharaLayer shadow, outline, glyph;  ///< In the order of drawing.
};

class CTextCharaImage {
public:
    CTextCharaImage() = default;
    virtual ~CTextCharaImage() = default;
    CTextCharaImage(const CTextCharaImage&) = delete;
    CTextCharaImage& operator=(const CTextCharaImage&) = delete;

    /// SetCode, then Build. Code 0 has nothing to draw.
    bool Create(char16_t code, const Font& font, const STextCharStyle& style);
    void SetCode(char16_t code) { m_code = code; }
    bool Build(const Font& font, const STextCharStyle& style);
    /// Another look from the same glyph: quality, writing direction and line extent stay. True when the pictures
    /// changed, not only their colours.
    bool Restyle(const STextCharStyle& style);

    char16_t GetCode() const { return m_code; }
    const STextCharStyle& GetStyle() const { return m_style; }
    SIZE GetCellSize() const { return m_cell; }
    POINT GetCellOffset() const { return m_cellOffset; }
    SIZE GetAdvance() const { return m_glyphAdvance; }  ///< Of the glyph, to the right or down.

    // From the character's position.
    RECT GetCellRect() const;
    RECT GetImageRect() const;  ///< What is painted, decorations included.
    STextCharaDrawInfo GetDrawInfo() const;

protected:
    /// An empty cell, for newlines.
    void SetCell(std::int32_t width, std::int32_t height) { m_cell = {width, height}; }

private:
    struct SFrame {
        std::int32_t left = 0, top = 0;  ///< How far the decorations reach beyond the glyph.
        std::int32_t width = 0, height = 0;
    };
    SFrame MeasureDecorations(const STextCharStyle& style) const;
    SFrame BuildDecorations(const STextCharStyle& style);
    void BuildOutline(const STextCharStyle& style);
    void SetLayout(const SFrame& frame, const STextCharStyle& style);

    char16_t m_code = 0;
    CAlphaSurface m_glyph, m_outline, m_hollow;
    STextCharStyle m_style;
    SFrame m_frame;
    POINT m_drawOrigin;
    POINT m_glyphOrigin;
    SIZE m_glyphAdvance;
    std::int32_t m_advance = 0;
    std::int32_t m_lineExtent = 0;
    std::int32_t m_ascent = 0;  ///< With the font's internal leading.
    SIZE m_cell;
    POINT m_cellOffset;
};
