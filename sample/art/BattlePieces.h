// What the panels of battles are painted with: plates, bars and digits, in the colours that all of them share.
#pragma once

#include "Pictures.h"
#include "battlecommon/BattleArt.h"
#include "directgraphics/DrawCells.h"

namespace BattleInk {
inline constexpr Ink Cream = Ink::Hex(0xFFF6DC), Gold = Ink::Hex(0xE8C07A), Dark = Ink::Hex(0x0C1030);
inline constexpr Ink NightTop = Ink::Hex(0x3A4788), NightBottom = Ink::Hex(0x171E46);
/// Of side 0, which is the player's, and of side 1.
inline constexpr Ink Sides[] = {Ink::Hex(0x4E9BE0), Ink::Hex(0xE0705C)};
/// Of the heroines and of all others; of Active Points and of styles.
inline constexpr Ink People[] = {Ink::Hex(0xD8404A), Ink::Hex(0x3CB45A), Ink::Hex(0x30B4C0), Ink::Hex(0x9A62A8),
                                 Ink::Hex(0xD0AC40)};
}  // namespace BattleInk

struct CellArea {
    float left, top, right, bottom;

    CellArea(const RECT& cell)
        : left(static_cast<float>(cell.left)),
          top(static_cast<float>(cell.top)),
          right(static_cast<float>(cell.right)),
          bottom(static_cast<float>(cell.bottom)) {}
    CellArea(const SGsImageCell& cell) : CellArea(GsRectFromPosSize(cell)) {}
    /// All three pieces.
    CellArea(const SGsFrameSlices& bar) : CellArea(bar.start) { right = CellArea(bar.end).right; }

    Spot Middle() const { return {(left + right) / 2, (top + bottom) / 2}; }
    Outline Inside(float margin, float radius = 0) const {
        return radius > 0 ? RoundBox(left + margin, top + margin, right - margin, bottom - margin, radius)
                          : Box(left + margin, top + margin, right - margin, bottom - margin);
    }
};

/// One pixel wider and higher: where a piece is stretched, a little of the pixels beyond its edges shows, too.
RECT Widened(RECT cell);
/// With a golden rim.
void PaintPlate(Canvas& canvas, const CellArea& area, Ink top, Ink bottom, float radius, float opacity = 0.92f);
/// Lit from above; without a rim.
void PaintBar(Canvas& canvas, const RECT& cell, Ink ink, float radius = 0);
/// In its middle, and not wider.
void WriteIn(Canvas& canvas, const RECT& cell, std::u16string_view text, int height, Ink ink);
/// With a dark rim.
void WriteRimmedIn(Canvas& canvas, const RECT& cell, std::u16string_view text, int height, Ink ink, int rim = 1);
void PaintDigits(Canvas& canvas, const CNumberSprite::Glyphs& glyphs, int height, Ink ink, int rim = 0);
/// With the sign for percent. Their cells are far apart, so they are wider than others.
void PaintShareDigits(Canvas& canvas, const CNumberSprite::Glyphs& glyphs, int height, Ink ink);
/// A rounded square with one character.
void PaintIcon(Canvas& canvas, const RECT& cell, std::u16string_view sign, Ink ink);
/// What the menus add to the sheet of digits.
void PaintMenuDigits(Canvas& canvas);
