// Fonts of the system: glyphs and their measures at a requested size. Main thread only.
//
// All text boxes were laid out for faces whose em is as high as their cell. So the em of whatever font serves fills the
// requested height, and the leading that a modern font asks for is left out.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "files/File.h"

struct FontRequest {
    std::u16string name{};  ///< Taken when it is installed; else the nearest font with Chinese and Japanese characters.
    std::int32_t height = 24;
    std::uint32_t weight = 0;  ///< 400 is regular, 700 bold, 0 whatever the font has.
    bool serif = false;
    bool fixedPitch = false;  ///< When another font stands in for a missing one, its glyphs are made to fit this.
};

struct FontMetrics {
    std::int32_t height = 0;
    std::int32_t ascent = 0;
    std::int32_t internalLeading = 0;
};

/// The space before a glyph, its own width and the space behind it; their sum leads to the next character.
struct AbcWidths {
    std::int32_t a = 0, b = 0, c = 0;
};

struct GlyphOptions {
    std::uint32_t maxLevel = 255;  ///< The coverage of a full pixel.
    std::uint32_t scale = 1;       ///< Draws the glyph so many times larger.
    bool vertical = false;         ///< For a column, in which letters lie on their side.
};

struct GlyphImage {
    std::uint32_t width = 0, height = 0;
    std::int32_t originX = 0, originY = 0;    ///< The top-left corner, from the pen; y counts up from the baseline.
    std::int32_t advanceX = 0, advanceY = 0;  ///< To the next character, to the right or down.
    std::vector<std::uint8_t> levels;         ///< width x height, the top row first. Blank glyphs have none.
};

class FontFace;

class Font {
public:
    /// Null when the system has no font at all, or for a height below 1.
    static std::unique_ptr<Font> Create(const FontRequest& request);

    const std::u16string& GetFaceName() const { return m_faceName; }  ///< Of the font that serves.
    FontMetrics GetMetrics() const;
    bool GetAbcWidths(char16_t code, AbcWidths& widths) const;
    bool DrawGlyph(char16_t code, const GlyphOptions& options, GlyphImage& image) const;

private:
    enum class Pitch { AsMade, Fixed, Proportional };

    Font() = default;
    /// `glyph` is what stands for the character: its own, that of one that looks the same, or its form in a column.
    bool LoadGlyph(char16_t code, std::uint32_t glyph, std::uint32_t scale) const;
    void KeepToPitch(char16_t code, std::int32_t size) const;

    std::shared_ptr<FontFace> m_face;
    std::u16string m_faceName;
    std::int32_t m_height = 0;
    bool m_embolden = false;
    Pitch m_pitch = Pitch::AsMade;
};

/// Makes the fonts of a file available by their names, to this program only.
HRESULT AddFontFile(const Path& path);
void RemoveFontFile(const Path& path);
