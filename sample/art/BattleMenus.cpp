// The pieces of the battle menus, each where the program's tables look for it.
#include "battlecommon/BattleMenuArt.h"

#include <cmath>

#include "BattlePieces.h"

namespace {

using namespace BattleInk;

// The program colours a character's plates by its side.
constexpr Ink PlateTop = Ink::Hex(0x70789A), PlateBottom = Ink::Hex(0x343A5C), PlateLine = Ink::Hex(0xE8ECFF);
constexpr Ink More = Ink::Hex(0x50D878), Less = Ink::Hex(0xF06450);

void PaintCharPlates(Canvas& canvas) {
    const CellArea top(CharPanelArt::Top);
    canvas.Fill(top.Inside(0), Fade(PlateTop, PlateBottom, top.top, top.bottom));
    for (const float line : {0.0f, 24.0f}) {
        canvas.Fill(Box(top.left, line, top.right, line + 1.2f), PlateLine);
    }
    for (const RECT& cell : CharPanelArt::Bands) {
        const CellArea band(cell);
        const float bottom = band.top + CharPanelArt::SeenHeight - CharPanelArt::BandTop;
        canvas.Fill(Box(band.left, band.top, band.right, bottom),
                    Fade(PlateBottom, Mix(PlateBottom, Dark, 0.6f), band.top, bottom));
        canvas.Fill(Box(band.left, bottom - 1, band.right, bottom), PlateLine);
    }
}

/// A word that stands before a value.
void WriteLabel(Canvas& canvas, const RECT& cell, std::u16string_view text, int height = 15) {
    WriteRimmedIn(canvas, cell, text, height, Gold);
}

/// With its middle where the names of characters and skills have theirs.
RECT Raised(RECT cell) {
    cell.bottom -= 4;
    return cell;
}

void PaintCharLabels(Canvas& canvas) {
    using namespace CharPanelArt;
    constexpr std::pair<Label, std::u16string_view> words[] = {
        {Strength, u"Lv"},       {Power1, u"力量"},         {Power2, u"術力"}, {Heal, u"回復"},
        {Charges, u"次"},        {ChargesSlash, u"/"},      {Target, u"對象"}, {Preview1, u"預測力量"},
        {Preview2, u"預測術力"}, {PreviewHeal, u"預測回復"}};
    for (const Label behind : {Power1Behind, Power2Behind, HealBehind}) {
        const Ink ink = behind == HealBehind ? More : People[behind == Power1Behind ? 0 : 2];
        const CellArea area(Labels[behind].source);  // the word lies a little lower and to the right
        canvas.Fill(RoundBox(area.left + 7, area.top + 3, area.right, area.bottom - 3, 5), Mix(ink, Dark, 0.6f));
    }
    for (const auto& [label, word] : words) {
        // Short ones have their number close behind them.
        const RECT& cell = Labels[label].source;
        WriteLabel(canvas,
                   label == Target                         ? cell
                   : label == Strength || label == Charges ? BattleCell(cell.left, cell.top, 18, 16)
                                                           : Raised(cell),
                   word);
    }
    WriteLabel(canvas, Raised(Hp), u"HP");
    constexpr std::u16string_view targets[TargetWordCount] = {u"自身", u"前排", u"後排", u"敵一", u"敵全",
                                                              u"我前", u"我後", u"我一", u"我全", u"全體",
                                                              u"選擇", u"無",   u"反應"};
    for (std::int32_t type = 0; type < TargetWordCount; ++type) {
        WriteRimmedIn(canvas, Raised(TargetWord(type)), targets[type], 15, Cream);
    }
}

/// The sign for a skill's style is the first character of that heroine's name.
void PaintSkillSigns(Canvas& canvas, const std::vector<std::u16string_view>& names) {
    using namespace CharPanelArt;
    constexpr std::u16string_view kinds[] = {u"攻", u"術", u"護"};
    for (std::int32_t style = 0; style < StyleCount; ++style) {
        const bool isHeroine = style + 1 < StyleCount;
        PaintIcon(canvas, Style(style), isHeroine ? names[static_cast<std::size_t>(style)].substr(0, 1) : u"無",
                  People[style]);
    }
    for (std::int32_t group = 0; group < 3; ++group) {
        const RECT cell = Kind(group);  // the skill's name covers the right edge
        PaintIcon(canvas, BattleCell(cell.left, cell.top + 1, 20, 20), kinds[group],
                  People[group == 2 ? 1 : group * 2]);
    }
    const auto point = [&](const RECT& cell, Ink ink, Ink heart) {
        const Spot middle = CellArea(cell).Middle();
        canvas.Fill(Oval(middle, 8.5f, 8.5f), Cream);
        canvas.Fill(Oval(middle, 7, 7), ink);
        canvas.Glow({middle.x - 2, middle.y - 2}, 7, heart);
    };
    for (std::size_t i = 0; i < Points.size(); ++i) {
        point(Points[i], Mix(People[i], Dark, 0.25f), Mix(People[i], Cream, 0.7f));
    }
    point(EmptyPoint, Ink::Hex(0x20264A), Ink::Hex(0x3A4270));
    const Spot marker = CellArea(Marker).Middle();
    canvas.Fill(
        {{marker.x, marker.y - 10}, {marker.x + 10, marker.y}, {marker.x, marker.y + 10}, {marker.x - 10, marker.y}},
        Gold);
    canvas.Fill(
        {{marker.x, marker.y - 6}, {marker.x + 6, marker.y}, {marker.x, marker.y + 6}, {marker.x - 6, marker.y}}, Less);
}

void PaintEffectBox(Canvas& canvas) {
    using namespace EffectBoxArt;
    const auto arrow = [&](const RECT& cell, float direction, Ink ink) {
        const Spot at = CellArea(cell).Middle();
        canvas.Fill({{at.x - 6, at.y + 4 * direction}, {at.x, at.y - 6 * direction}, {at.x + 6, at.y + 4 * direction}},
                    ink);
    };
    arrow(EffectBoxArt::More, 1, ::More);
    arrow(EffectBoxArt::Less, -1, ::Less);
    const Spot same = CellArea(Same).Middle();
    canvas.Fill(Box(same.x - 5, same.y - 1.2f, same.x + 5, same.y + 1.2f), Ink::Hex(0x9098B8));
    PaintPlate(canvas, Frame, NightTop, NightBottom, 6);
    for (const float line : {462.0f, 481.0f}) {
        canvas.Fill(Box(3, line, 225, line + 1), Ink::Hex(0x6A74A8));
    }
    WriteLabel(canvas, OpponentRow, u"對手", 14);
    WriteLabel(canvas, OwnRow, u"自身", 14);
    constexpr std::u16string_view columns[] = {u"力量", u"術力", u"堅韌", u"心防", u"增幅"};
    for (std::int32_t i = 0; i < 5; ++i) {
        WriteRimmedIn(canvas, Column(i), columns[i], 14, Cream);
    }
    PaintPlate(canvas, TabFrame, NightTop, NightBottom, 6);
    PaintPlate(canvas, NameFrame, NightTop, NightBottom, 6);
}

void PaintSkillData(Canvas& canvas) {
    using namespace SkillDataArt;
    constexpr std::u16string_view targets[] = {u"自身",     u"敵方前排", u"敵方後排", u"敵方單體", u"敵方全體",
                                               u"我方前排", u"我方後排", u"我方單體", u"我方全體", u"全體",
                                               u"任選一人", u"無對象",   u"反應對象"};
    for (std::size_t i = 0; i < Targets.size(); ++i) {
        WriteRimmedIn(canvas, Targets[i], targets[i], 16, Cream);
    }
    constexpr std::u16string_view categories[] = {u"", u"近戰", u"遠程", u"法術", u"歌唱", u"守護", u"治療", u"特殊"};
    for (std::size_t i = 1; i < Categories.size(); ++i) {
        WriteRimmedIn(canvas, Categories[i], categories[i], 16, Cream);
    }
    constexpr std::u16string_view costs[] = {u"使用時", u"命中時", u"每回合", u"每階段", u"反應時", u"歌唱中", u"免費"};
    for (std::size_t i = 0; i < CostKinds.size(); ++i) {
        WriteRimmedIn(canvas, CostKinds[i], costs[i], 16, Cream);
    }
    constexpr std::u16string_view durations[] = {u"回合", u"持續", u"一次", u"無限"};
    for (std::int32_t i = 0; i < DurationCount; ++i) {
        WriteRimmedIn(canvas, DurationWord(static_cast<Duration>(i)), durations[i], 16, Cream);
    }
    constexpr std::u16string_view captions[] = {u"種類",   u"對象",         u"聽眾變化", u"所需支持率",
                                                u"支持率", u"Active Point", u"支付時機", u"效果時間"};
    for (std::int32_t i = 0; i < CaptionCount; ++i) {
        const RECT cell = Caption(i + 1);
        canvas.Fill(CellArea(cell).Inside(1, 5),
                    Fade(NightTop, NightBottom, CellArea(cell).top, CellArea(cell).bottom));
        // The list of targets covers all but the right end of the last three.
        WriteLabel(canvas, i < 5 ? cell : BattleCell(cell.left, cell.top, 74, 20), captions[i], i == 5 ? 12 : 15);
    }
    canvas.Fill(Box(0, 509, 248, 510), Ink::Hex(0x6A74A8));
    canvas.Fill(Box(386, 2, 388, 150), Gold);
}

void PaintTextButton(Canvas& canvas, const RECT& cell, std::u16string_view text, int height, int look) {
    constexpr std::pair<Ink, Ink> looks[] = {{NightTop, NightBottom},
                                             {Ink::Hex(0xE09A5C), Ink::Hex(0x9A4658)},
                                             {Ink::Hex(0x8A4E4A), Ink::Hex(0x4E2038)},
                                             {Ink::Hex(0x3A3F58), Ink::Hex(0x20243A)}};
    PaintPlate(canvas, cell, looks[look].first, looks[look].second, 7, 1);
    WriteRimmedIn(canvas, cell, text, height, look == 3 ? Ink::Hex(0x8A8EA8) : Cream);
}

void PaintCommands(Canvas& canvas) {
    using namespace MenuButtonArt;
    constexpr std::u16string_view commands[] = {u"開始戰鬥", u"防禦", u"攻擊", u"放棄戰鬥", u"還原隊列"};
    for (std::size_t i = 0; i < Commands.size(); ++i) {
        PaintTextButton(canvas, Commands[i].normal, commands[i], 18, 0);
        PaintTextButton(canvas, Commands[i].hover, commands[i], 18, 1);
        PaintTextButton(canvas, Commands[i].pressed, commands[i], 18, 2);
    }
    PaintTextButton(canvas, Commands[3].disabled, commands[3], 18, 3);
    constexpr std::u16string_view orders[OrderCount] = {u"攻擊技能", u"後排技能", u"防禦技能", u"道具",
                                                        u"待機",     u"實行",     u"繼續"};
    for (std::int32_t i = 0; i < OrderCount; ++i) {
        WriteRimmedIn(canvas, Order(i, false), orders[i], 19, Cream);
        WriteRimmedIn(canvas, Order(i, true), orders[i], 19, Ink::Hex(0xFFE08A));
    }
}

void PaintGrounds(Canvas& canvas) {
    using namespace MenuButtonArt;
    const CellArea ground(Ground);
    canvas.Fill(ground.Inside(0), Fade(Ink::Hex(0x2A3568), Ink::Hex(0x10163A), ground.top, ground.bottom));
    canvas.Fill(Box(ground.left, ground.top + 1, ground.right, ground.top + 3), Gold);
    const CellArea bar(BattleCell(104, 252, 96, 49));
    canvas.Fill(bar.Inside(0), Fade(Ink::Hex(0x2A3568, 0.9f), Ink::Hex(0x10163A, 0.97f), bar.top, bar.bottom));
    canvas.Fill(Box(bar.left, bar.top + 1, bar.right, bar.top + 2.5f), Gold);
    canvas.Fill(Box(99, 230, 100.5f, 372), Gold);
    const CellArea light(Highlight);
    canvas.Fill(light.Inside(0), [&](Spot at) {
        return Ink{0.9f, 0.65f, 0.3f, 0.7f * std::sin((at.x + 0.5f - light.left) / 192 * 3.14159f)};
    });
    for (std::int32_t i = 0; i < 2; ++i) {
        for (const bool isLit : {false, true}) {
            const Spot at = CellArea(Arrow(i, isLit)).Middle();
            const float up = i == 0 ? 1.0f : -1.0f;
            canvas.Fill({{at.x - 8, at.y + 5 * up}, {at.x, at.y - 7 * up}, {at.x + 8, at.y + 5 * up}},
                        isLit ? Ink::Hex(0xFFE08A) : Cream);
        }
    }
}

void PaintReactions(Canvas& canvas) {
    using namespace MenuButtonArt;
    PaintPlate(canvas, DecisionPanel, NightTop, NightBottom, 8);
    for (std::size_t i = 0; i < Accept.size(); ++i) {
        PaintTextButton(canvas, Accept[i], u"反應", 15, static_cast<int>(i));
        PaintTextButton(canvas, Decline[i], u"不反應", 15, static_cast<int>(i));
    }
    const CellArea band(GuideBand);
    canvas.Fill(band.Inside(0), Ink::Hex(0x080C24));
    canvas.Fill(Box(band.left, band.top + 1, band.right, band.top + 2), Gold);
    constexpr std::u16string_view words[] = {u"對行動的反應", u"決定", u"取消"};
    for (std::size_t i = 0; i < GuideWords.size(); ++i) {
        RECT cell = GuideWords[i];
        cell.left += i == 0 ? 0 : 124;  // behind the picture of a key
        WriteIn(canvas, cell, words[i], 14, Cream);
    }
}

}  // namespace

Picture PaintBattlePanel(const std::vector<std::u16string_view>& names) {
    Canvas canvas(512, 512);
    PaintCharPlates(canvas);
    PaintCharLabels(canvas);
    PaintSkillSigns(canvas, names);
    PaintEffectBox(canvas);
    PaintSkillData(canvas);
    return canvas.Finish();
}

Picture PaintBattleButtons() {
    Canvas canvas(512, 512);
    PaintGrounds(canvas);
    PaintCommands(canvas);
    PaintReactions(canvas);
    return canvas.Finish();
}

void PaintMenuDigits(Canvas& canvas) {
    using namespace MenuDigitArt;
    constexpr Ink white = Ink::Hex(0xFFFFFF);
    constexpr std::int32_t seenOfPreviews =
        CharPanelArt::SeenHeight - CharPanelArt::Labels[CharPanelArt::Preview1].place.y;
    constexpr std::pair<Set, int> sets[] = {{HpNow, 18},    {HpMost, 15},   {Plain, 18},
                                            {Preview1, 22}, {Preview2, 22}, {PreviewHeal, 22}};
    for (const auto& [set, height] : sets) {
        const Ink ink = set == Preview1      ? Ink::Hex(0xFFB090)
                        : set == Preview2    ? Ink::Hex(0x90E0FF)
                        : set == PreviewHeal ? Ink::Hex(0xA0F0A8)
                                             : white;
        CNumberSprite::Glyphs glyphs = Sets[set];
        for (SNumberGlyph& glyph : glyphs) {
            glyph.source.bottom -= set >= Preview1 ? glyph.source.Height() - seenOfPreviews : set == HpMost ? 2 : 4;
        }
        if (set >= Preview1) {
            WriteRimmedIn(canvas, glyphs[CNumberSprite::Minus].source, u"-", height, ink);
        }
        PaintDigits(canvas, glyphs, height, ink, 1);
    }
    WriteRimmedIn(canvas, SkillDataArt::Digits[CNumberSprite::Plus].source, u"+", 17, white);
    WriteRimmedIn(canvas, SkillDataArt::Digits[CNumberSprite::Minus].source, u"-", 17, white);
    WriteRimmedIn(canvas, SkillDataArt::Digits[CNumberSprite::Suffix].source, u"%", 15, white);
}
