// The screen after a battle: what it has brought.
#include "battlecommon/BattleResultArt.h"

#include "BattlePieces.h"
#include "Scenery.h"

namespace {

using namespace BattleInk;
using namespace ResultArt;

void PaintGround(Canvas& canvas, std::u16string_view title, Ink top, Ink bottom) {
    canvas.Fill(CellArea(Background).Inside(0), Fade(top, bottom, 0, 600));
    canvas.Glow({540, 60}, 250, {1, 0.85f, 0.55f, 0.25f});
    Scatter scatter(7);
    for (int spark = 0; spark < 60; ++spark) {
        const Spot at{scatter.Next(10, 790), scatter.Next(10, 590)};
        canvas.Glow(at, scatter.Next(3, 9), {1, 0.9f, 0.7f, 0.5f});
    }
    canvas.WriteRimmed(title, {400, 40}, 46, Cream, Dark, 2);
    canvas.Fill(Box(60, 72, 740, 73.5f), Gold);
    canvas.Fill(RoundBox(59, 78, 751, 114, 8), Gold);
    canvas.Fill(RoundBox(61, 80, 749, 112, 7), Ink::Hex(0x0A0E28));
    for (const POINT& member : Members) {
        PaintPlate(canvas, BattleCell(member.x - 6, member.y - 3, 740, 60), NightTop, NightBottom, 8, 0.8f);
    }
    canvas.WriteRimmed(u"獲得金錢", {420, 424}, 24, Gold, Dark, 1);
    canvas.Fill(Box(360, 440, 690, 441), Gold);
    PaintPlate(canvas, BattleCell(30, 452, 740, 126), NightTop, NightBottom, 10, 0.8f);
    canvas.WriteRimmed(u"獲得物品", {85, 472}, 20, Gold, Dark, 1);
}

/// In a frame that fits into her panel.
void PaintHead(Canvas& canvas, const Picture& figure, const RECT& cell) {
    const RECT frame{cell.left + 4, cell.top + 1, cell.right - 4, cell.bottom - 8};
    PaintPlate(canvas, frame, Ink::Hex(0x8AA6D0), Ink::Hex(0x46548C), 5, 1);
    canvas.Paste(figure, {30, 36, 370, 286}, {frame.left + 2, frame.top + 2, frame.right - 2, frame.bottom - 2});
}

void PaintStamp(Canvas& canvas, const RECT& cell, std::u16string_view word, Ink ink) {
    const Spot middle = CellArea(cell).Middle();
    canvas.Fill(Oval(middle, 84, 84), ink);
    canvas.Fill(Oval(middle, 76, 76), Cream);
    canvas.Fill(Oval(middle, 71, 71), ink);
    canvas.Write(word, middle, 68, Cream);
}

void PaintPanelPieces(Canvas& canvas) {
    constexpr std::u16string_view words[] = {u"Lv", u"升級還需", u"經驗值"};
    for (std::size_t i = 0; i < std::size(words); ++i) {
        WriteRimmedIn(canvas, Panel[i].source, words[i], i == 0 ? 22 : 17, Gold);
    }
    const RECT frame = BattleCell(400, 623, 96, 20);
    canvas.Fill(CellArea(frame).Inside(0, 6), Gold);
    canvas.Fill(CellArea(frame).Inside(2, 5), Ink::Hex(0x0A0E28));
    PaintBar(canvas, ExpBar.source, Ink::Hex(0x5AB4F0), 0);
    PaintBar(canvas, GaugeParts[0], Sides[0]);
    PaintBar(canvas, GaugeParts[1], Sides[1]);
}

void PaintExtraDrops(Canvas& canvas) {
    const CellArea band(Widened(ExtraBand.source));
    canvas.Fill(band.Inside(0), Fade(Ink::Hex(0x4A3A80, 0.95f), Ink::Hex(0x1A1440, 0.95f), band.top, band.bottom));
    canvas.Fill(Box(band.left, band.top + 2, band.right, band.top + 4), Gold);
    canvas.Fill(Box(band.left, band.bottom - 4, band.right, band.bottom - 2), Gold);
    WriteRimmedIn(canvas, ExtraBanner.source, u"額外獲得！", 36, Ink::Hex(0xFFE08A), 2);
    PaintPlate(canvas, LevelUp, Ink::Hex(0x8A4E4A), Ink::Hex(0x4E2038), 8, 1);  // it lies over a name
    WriteRimmedIn(canvas, LevelUp, u"LEVEL UP!", 29, Ink::Hex(0xFFE08A), 2);
}

}  // namespace

Picture PaintBattleResult(int number, const std::vector<Picture>& heroines,
                          const std::vector<std::u16string_view>& names) {
    constexpr std::u16string_view titles[] = {u"戰鬥結果", u"戰鬥結果", u"迷宮結果"};
    constexpr unsigned grounds[][2] = {{0x5A4A8A, 0x1A2458}, {0x3A6A7A, 0x142A48}, {0x6A4A5A, 0x241838}};
    Canvas canvas(Edge, Edge);
    PaintGround(canvas, titles[number], Ink::Hex(grounds[number][0]), Ink::Hex(grounds[number][1]));
    for (std::int32_t i = 0; i < PortraitCount; ++i) {
        const auto who = static_cast<std::size_t>(i);
        PaintHead(canvas, heroines[who], Portrait(i));
        WriteRimmedIn(canvas, Name(i), names[who], 28, Cream);
    }
    PaintStamp(canvas, WonStamp, u"不敗", Ink::Hex(0xC03A3A));  // also of a draw
    PaintStamp(canvas, LostStamp, u"敗北", Ink::Hex(0x3A4A80));
    PaintPanelPieces(canvas);
    PaintExtraDrops(canvas);
    constexpr Ink white = Ink::Hex(0xFFFFFF);
    PaintShareDigits(canvas, ShareDigits, 24, white);
    PaintDigits(canvas, MoneyDigits, 27, Ink::Hex(0xFFE08A), 1);
    WriteRimmedIn(canvas, MoneyDigits[CNumberSprite::GroupSign].source, u",", 27, Ink::Hex(0xFFE08A));
    PaintDigits(canvas, GainDigits, 15, Ink::Hex(0xA0F0A8), 1);
    PaintDigits(canvas, ToNextDigits, 21, white, 1);
    PaintDigits(canvas, LevelDigits, 27, white, 1);
    return canvas.Finish();
}
