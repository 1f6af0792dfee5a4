// The pieces of a running battle's displays, each where the program's tables look for it.
#include "battlecommon/BattleHudArt.h"

#include <algorithm>
#include <cmath>

#include "BattlePieces.h"

namespace {

using namespace BattleInk;

/// Where a bar will lie, with a golden line around it.
void PaintSlot(Canvas& canvas, const Outline& outer, const Outline& inner) {
    canvas.Fill(outer, Gold);
    canvas.Fill(inner, Ink::Hex(0x0A0E28));
}

void PaintActPoints(Canvas& canvas) {
    for (std::size_t side = 0; side < 2; ++side) {
        PaintPlate(canvas, ActPointArt::Frames[side], NightTop, NightBottom, 6);
        RECT beforePoints = ActPointArt::Labels[side];  // which cover its right end
        beforePoints.right -= 18;
        WriteIn(canvas, beforePoints, u"Active Point", 12, Mix(Sides[side], Cream, 0.6f));
    }
    const auto marker = [&](const RECT& cell, Ink ink, Ink heart) {
        const Spot middle = CellArea(cell).Middle();
        canvas.Fill(Oval(middle, 7.8f, 7.8f), Cream);
        canvas.Fill(Oval(middle, 6.6f, 6.6f), Mix(ink, Dark, 0.35f));
        canvas.Glow({middle.x - 1.5f, middle.y - 2}, 7, heart);
    };
    for (std::size_t id = 0; id < std::size(People); ++id) {
        marker(ActPointArt::Markers[id], People[id], Mix(People[id], Ink::Hex(0xFFFFFF), 0.6f));
    }
    marker(ActPointArt::FreeMarker, Ink::Hex(0xFFE9A0), Ink::Hex(0xFFFFFF));
    marker(ActPointArt::LineUpMarker, Ink::Hex(0x707890), Ink::Hex(0xA0A8C0));
}

/// Two ends and a middle, which the program stretches, all of one width. `barTop` is how far the bar lies below the
/// top.
void PaintAudienceFrame(Canvas& canvas, const RECT& cell, float barTop) {
    const CellArea area(cell);
    PaintPlate(canvas, RECT{cell.left, cell.top, cell.right, cell.top + static_cast<std::int32_t>(barTop) + 26},
               NightTop, NightBottom, 9);
    canvas.Fill(RoundBox(area.left + 9, area.top + barTop - 2, area.right - 9, area.top + barTop + 22, 3),
                Ink::Hex(0x0A0E28));
}

void PaintCockpitFrame(Canvas& canvas, std::size_t side) {
    // Side 0 stands on the right: its frame is open there and closed on the left. Side 1 has it mirrored.
    const RECT& cell = CockpitArt::FrameCells[side];
    const auto left = static_cast<float>(cell.left);
    const auto x = [&](float fromOpenEnd) { return side == 0 ? left + 96 - fromOpenEnd : left + fromOpenEnd; };
    const auto box = [&](float from, float to, float top, float bottom, float radius) {
        return RoundBox(std::min(x(from), x(to)), top, std::max(x(from), x(to)), bottom, radius);
    };
    PaintSlot(canvas, box(-20, 81, 28, 48, 4), box(-20, 79, 30, 46, 3));
    const Ink ground = side == 0 ? Ink::Hex(0x220B53) : Ink::Hex(0x55A3DD);
    canvas.Fill(box(63, 80, 5, 27, 0.1f), ground);
    canvas.Fill(box(-1, 80, 4, 5.5f, 0.1f), Gold);
    canvas.Fill(box(-1, 80, 26, 27.5f, 0.1f), Gold);
    canvas.Fill(box(79, 81, 4, 27.5f, 0.1f), Gold);
}

void PaintCockpits(Canvas& canvas) {
    for (std::size_t side = 0; side < 2; ++side) {
        PaintCockpitFrame(canvas, side);
        PaintBar(canvas, CockpitArt::BarCells[side], Ink::Hex(0x46C878), 2);
        const CellArea back(BackyardArt::FrameCells[side]);
        canvas.Fill(back.Inside(0), Fade(Mix(Sides[side], Dark, 0.7f), Dark, back.top, back.bottom));
        canvas.Fill(Box(back.left, back.bottom - 1, back.right, back.bottom), Mix(Sides[side], Dark, 0.2f));
    }
    canvas.Fill(CellArea(BackyardArt::GaugeCell).Inside(0, 2), Ink::Hex(0x050818, 0.9f));
    PaintBar(canvas, BackyardArt::BarCell, Ink::Hex(0x46C878), 2);
}

void PaintFacePlate(Canvas& canvas, const RECT& cell) {
    canvas.Fill(CellArea(cell).Inside(0), Gold);
    canvas.Fill(CellArea(cell).Inside(1), Fade(Ink::Hex(0x8AA6D0), Ink::Hex(0x46548C), 116, 156));
}

struct SignedIcon {
    RECT cell;
    std::u16string_view sign;
    Ink ink;
};

}  // namespace

Picture PaintBattleState() {
    Canvas canvas(256, 256);
    PaintCockpits(canvas);
    PaintAudienceFrame(canvas, BattleCell(0, 52, 96, 40), 7);
    PaintAudienceFrame(canvas, BattleCell(0, 100, 96, 40), 11);
    for (std::size_t i = 0; i < AudienceArt::Parts.size(); ++i) {
        PaintBar(canvas, AudienceArt::Parts[i], People[i]);
    }
    PaintBar(canvas, ApprovalArt::Parts[0], Sides[0]);
    PaintBar(canvas, ApprovalArt::Parts[1], Sides[1]);
    PaintActPoints(canvas);
    WriteRimmedIn(canvas, PosChangeArt::Labels[0], u"前排", 17, Cream);
    WriteRimmedIn(canvas, PosChangeArt::Labels[1], u"後排", 17, Cream);
    WriteRimmedIn(canvas, PosChangeArt::Labels[2], u"交換", 19, Gold);
    PaintFacePlate(canvas, BattleFacePlate);
    PaintPlate(canvas, BattleCell(160, 156, 96, 24), NightTop, NightBottom, 5, 0.3f);  // over the skill's colour
    return canvas.Finish();
}

Picture PaintBattleDigits() {
    constexpr Ink white = Ink::Hex(0xFFFFFF), hurt = Ink::Hex(0xFFE070), healed = Ink::Hex(0x8CF0A0);
    Canvas canvas(512, 512);
    PaintDigits(canvas, CockpitArt::Digits, 20, white, 1);
    PaintDigits(canvas, BackyardArt::Digits, 15, white, 1);
    PaintDigits(canvas, AudienceArt::Digits, 18, white, 1);
    CNumberSprite::Glyphs shares = ApprovalArt::Digits;
    for (SNumberGlyph& glyph : shares) {
        glyph.source.bottom -= 4;  // their bar is less high than they
    }
    PaintShareDigits(canvas, shares, 22, white);
    WriteRimmedIn(canvas, CockpitArt::HpLabel, u"HP", 17, Gold);
    WriteRimmedIn(canvas, CockpitArt::Slash, u"/", 15, Gold);
    WriteRimmedIn(canvas, BackyardArt::Slash, u"/", 14, Gold);
    WriteIn(canvas, BackyardArt::Overflow, u"?", 14, white);
    constexpr int heights[] = {74, 31, 19};
    for (std::size_t i = 0; i < DamageArt::Digits.size(); ++i) {
        for (std::int32_t n = 0; n < 10; ++n) {
            const char16_t digit = static_cast<char16_t>(u'0' + n);
            WriteRimmedIn(canvas, DamageArt::Digits[i].Find(n), {&digit, 1}, heights[i == 0 || i == 3 ? 0 : i % 3],
                          i < 3 ? hurt : healed, i % 3 == 0 ? 3 : 1);
        }
    }
    WriteRimmedIn(canvas, FumbleCell, u"聽眾不足！", 44, Ink::Hex(0xFF9C8C), 3);
    PaintPlate(canvas, PhaseStateArt::Plate, NightTop, NightBottom, 10);
    constexpr std::u16string_view states[] = {u"回合開始", u"階段開始", u"行動",  u"階段結束",
                                              u"回合結束", u"命中",     u"反應！"};
    for (std::size_t i = 0; i < std::size(states); ++i) {
        WriteRimmedIn(canvas, PhaseStateArt::Labels[i], states[i], 19, Cream);
    }
    PaintMenuDigits(canvas);
    return canvas.Finish();
}

Picture PaintBattleWords() {
    constexpr std::u16string_view words[EffectWordArt::Count] = {
        u"穿透防禦", u"吸收生命", u"防禦",  u"反射",  u"吸收",  u"上前",     u"退後",
        u"拉到前排", u"推到後排", u"",      u"",      u"破壞",  u"無法破壞", u"無法反應",
        u"",         u"",         u"回應",  u"",      u"力量↑", u"力量↓",    u"術力↑",
        u"術力↓",    u"堅韌↑",    u"堅韌↓", u"心防↑", u"心防↓", u"增幅↑",    u"增幅↓"};
    Canvas canvas(512, 512);
    for (std::int32_t word = 0; word < EffectWordArt::Count; ++word) {
        const bool isChange = word >= 18 && word <= 27;
        const Ink ink = !isChange ? Cream : word % 2 == 0 ? Ink::Hex(0x9CF0A8) : Ink::Hex(0xFFA090);
        WriteRimmedIn(canvas, EffectWordArt::Find(word), words[word], 25, ink, 2);
    }
    constexpr std::u16string_view phases[][2] = {{u"我方", u"行動開始"}, {u"敵方", u"行動開始"}};
    for (std::size_t side = 0; side < 2; ++side) {
        const RECT& cell = ChangePhaseArt::Words[side];
        for (std::int32_t i = 0; i < 2; ++i) {
            WriteRimmedIn(canvas, {cell.left, cell.top + 80 * i, cell.right, cell.top + 80 * i + 80}, phases[side][i],
                          i == 0 ? 62 : 50, Cream, 3);
        }
        const CellArea band(Widened(ChangePhaseArt::Bands[side]));
        const Ink edge = {Sides[side].r, Sides[side].g, Sides[side].b, 0};
        canvas.Fill(band.Inside(0), [&](Spot at) {
            const float share = std::abs((at.y + 0.5f - band.top) / 32 - 1);
            return Mix(Ink{Sides[side].r * 0.6f, Sides[side].g * 0.6f, Sides[side].b * 0.6f, 0.9f}, edge,
                       share * share);
        });
    }
    return canvas.Finish();
}

Picture PaintBattleIcons() {
    constexpr Ink attack = Ink::Hex(0xC84A40), guard = Ink::Hex(0x3C78C0), place = Ink::Hex(0x3C9A6A);
    constexpr Ink rule = Ink::Hex(0x8A5CB0), state = Ink::Hex(0x6A6A88);
    Canvas canvas(512, 512);
    const SignedIcon icons[] = {
        {BattleIcon(40, 0), u"貫", attack},    {BattleIcon(40, 20), u"吸", attack},  {BattleIcon(40, 40), u"盾", guard},
        {BattleIcon(40, 60), u"反", guard},    {BattleIcon(40, 80), u"收", guard},   {BattleIcon(80, 0), u"前", place},
        {BattleIcon(80, 20), u"後", place},    {BattleIcon(80, 40), u"推", place},   {BattleIcon(80, 60), u"拉", place},
        {BattleIcon(80, 80), u"定", state},    {BattleIcon(80, 100), u"縛", state},  {BattleIcon(40, 100), u"破", rule},
        {BattleSteadfastIcon, u"剛", rule},    {BattleIcon(40, 140), u"默", rule},   {BattleIcon(60, 80), u"特", rule},
        {BattleIcon(60, 100), u"全", rule},    {BattleIcon(0, 20), u"力", attack},   {BattleIcon(0, 40), u"術", attack},
        {BattleIcon(0, 60), u"堅", guard},     {BattleIcon(0, 80), u"心", guard},    {BattleIcon(0, 100), u"幅", place},
        {BattleSideIcons[0], u"我", Sides[0]}, {BattleSideIcons[1], u"敵", Sides[1]}};
    for (const SignedIcon& icon : icons) {
        PaintIcon(canvas, icon.cell, icon.sign, icon.ink);
    }
    PaintPlate(canvas, BattleCell(140, 0, 52, 24), state, Mix(state, Dark, 0.6f), 6);
    WriteIn(canvas, BattleCell(140, 0, 52, 24), u"束縛", 16, Cream);
    PaintPlate(canvas, BattleCell(438, 204, 48, 28), NightTop, NightBottom, 6);
    return canvas.Finish();
}

Picture PaintBattleSongs(bool isTitle) {
    constexpr std::u16string_view titles[] = {u"燈塔之歌", u"燈塔之歌", u"潮汐", u"夜航",
                                              u"歸港",     u"霧笛",     u"星火", u"黎明"};
    Canvas canvas(256, 256);
    for (std::size_t i = 0; i < SongArt::Songs.size(); ++i) {
        const RECT strip = BattleCell(0, SongArt::Songs[i].stripTop, 256, 32);
        const RECT title = BattleCell(0, SongArt::Songs[i].titleTop, 256, 32);
        if (i == 1) {
            continue;  // it looks like the first one
        }
        if (isTitle) {
            WriteRimmedIn(canvas, title, std::u16string(u"♪ ") + std::u16string(titles[i]), 22, Cream);
        } else {
            const Ink ink = People[i % std::size(People)];
            canvas.Fill(CellArea(strip).Inside(0), [&](Spot at) {
                return Ink{ink.r * 0.7f, ink.g * 0.7f, ink.b * 0.7f, 0.9f * std::sin(at.x / 256 * 3.14159f)};
            });
        }
    }
    return canvas.Finish();
}

Picture PaintSoftEdge(bool isRight) {
    Canvas canvas(256, 256);
    canvas.Wash([isRight](Spot spot) {
        const float share = spot.x / 255;
        return Ink{1, 1, 1, isRight ? share : 1 - share};
    });
    return canvas.Finish();
}
