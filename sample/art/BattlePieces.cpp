#include "BattlePieces.h"

namespace {

/// What lies between two outlines, as one line that goes around both.
Outline Between(Outline outer, const Outline& inner) {
    outer.push_back(outer.front());
    outer.insert(outer.end(), inner.begin(), inner.end());
    outer.push_back(inner.front());
    return outer;
}

}  // namespace

RECT Widened(RECT cell) {
    ++cell.right;
    ++cell.bottom;
    return cell;
}

void PaintPlate(Canvas& canvas, const CellArea& area, Ink top, Ink bottom, float radius, float opacity) {
    top.a = bottom.a = opacity;
    const Outline ground = area.Inside(1.8f, radius - 1);
    canvas.Fill(Between(area.Inside(0.5f, radius), ground), BattleInk::Gold);
    canvas.Fill(ground, Fade(top, bottom, area.top, area.bottom));
}

void PaintBar(Canvas& canvas, const RECT& cell, Ink ink, float radius) {
    const CellArea area(Widened(cell));
    canvas.Fill(area.Inside(0, radius),
                Fade(Mix(ink, Ink::Hex(0xFFFFFF), 0.45f), Mix(ink, BattleInk::Dark, 0.25f), area.top, area.bottom));
}

void WriteIn(Canvas& canvas, const RECT& cell, std::u16string_view text, int height, Ink ink) {
    canvas.Write(text, CellArea(cell).Middle(), FitHeight(text, cell.Width(), height), ink);
}

void WriteRimmedIn(Canvas& canvas, const RECT& cell, std::u16string_view text, int height, Ink ink, int rim) {
    canvas.WriteRimmed(text, CellArea(cell).Middle(), FitHeight(text, cell.Width(), height), ink, BattleInk::Dark, rim);
}

void PaintDigits(Canvas& canvas, const CNumberSprite::Glyphs& glyphs, int height, Ink ink, int rim) {
    for (std::size_t n = 0; n < 10; ++n) {
        const char16_t digit = static_cast<char16_t>(u'0' + n);
        WriteRimmedIn(canvas, glyphs[n].source, {&digit, 1}, height, ink, rim);
    }
}

void PaintShareDigits(Canvas& canvas, const CNumberSprite::Glyphs& glyphs, int height, Ink ink) {
    constexpr int finer = 2;  // so that they stay sharp
    const auto write = [&](const RECT& cell, char16_t sign) {
        const RECT narrow{0, 0, cell.Width() * finer * 5 / 8, cell.Height() * finer};
        Canvas one(narrow.Width(), narrow.Height());
        WriteRimmedIn(one, narrow, {&sign, 1}, height * finer, ink, finer);
        canvas.Paste(one.Finish(), narrow, cell);
    };
    for (std::size_t n = 0; n < 10; ++n) {
        write(glyphs[n].source, static_cast<char16_t>(u'0' + n));
    }
    write(glyphs[CNumberSprite::Suffix].source, u'%');
}

void PaintIcon(Canvas& canvas, const RECT& cell, std::u16string_view sign, Ink ink) {
    const CellArea area(cell);
    canvas.Fill(area.Inside(1, 4), Mix(ink, Ink::Hex(0xFFFFFF), 0.5f));
    canvas.Fill(area.Inside(2, 3), Fade(ink, Mix(ink, BattleInk::Dark, 0.55f), area.top, area.bottom));
    canvas.Write(sign, area.Middle(), 15, BattleInk::Cream);
}
