// What opens a battle: large signs that fly in one by one, and the panel with what a victory asks for.
#include "battlecommon/BattleStartArt.h"

#include "BattlePieces.h"

Picture PaintBattleSign(std::u16string_view sign, bool isFirstWord) {
    constexpr int Edge = 256;
    constexpr Spot middle{127, 127};
    Canvas canvas(Edge, Edge);
    const Ink light = isFirstWord ? Ink::Hex(0xFF9A50) : Ink::Hex(0x70B8FF);
    canvas.Glow(middle, 126, {light.r, light.g, light.b, 0.75f});
    canvas.WriteRimmed(sign, middle, 136, BattleInk::Cream, BattleInk::Dark, 4);
    return canvas.Finish();
}

Picture PaintVictoryCondition() {
    using namespace VictoryArt;
    using namespace BattleInk;
    Canvas canvas(512, 512);
    PaintPlate(canvas, Frame, NightTop, NightBottom, 12, 0.85f);
    WriteRimmedIn(canvas, {Frame.left, Frame.top + 12, Frame.right, Frame.top + 46}, u"勝利條件", 26, Gold);
    canvas.Fill(Box(30, 48, 334, 49), Gold);
    // All lines begin at the same place; in the last one the number stands between the words.
    const auto write = [&](RECT cell, std::u16string_view text) {
        cell.right = cell.left + 140;
        WriteRimmedIn(canvas, cell, text, 20, Cream);
    };
    write(Condition, u"擊倒所有敵人");
    write(QuestCondition, u"擊倒所有敵人");
    const RECT& label = ApprovalLabel;
    WriteRimmedIn(canvas, {label.left, label.top, label.left + 80, label.bottom}, u"支持率", 20, Cream);
    WriteRimmedIn(canvas, {label.left + 124, label.top, label.left + 200, label.bottom}, u"%以上", 20, Cream);
    PaintDigits(canvas, Digits, 21, Ink::Hex(0xFFE08A), 1);
    return canvas.Finish();
}

Picture PaintBalloon(std::u16string_view text, bool isLeft) {
    constexpr int Edge = 256;
    Canvas canvas(Edge, Edge);
    const auto fill = [&](float margin, Ink ink) {
        canvas.Fill(Oval({128, 104}, 76 - margin, 44 - margin), ink);
        canvas.Fill({{144 - margin, 134}, {180, 186 - 2 * margin}, {170 - margin, 122}}, ink);
    };
    fill(0, BattleInk::Dark);
    fill(4, BattleInk::Cream);
    if (isLeft) {
        canvas.Mirror();
    }
    WriteIn(canvas, {64, 60, 192, 148}, text, text.size() > 2 ? 31 : 56, Ink::Hex(0xB03A3A));
    return canvas.Finish();
}
