// The status menu: abilities, and what is told about skills.
#include "Abilities.h"
#include "AbilityArt.h"
#include "BattlePieces.h"

namespace {

namespace Art = StatusMenuArt::Abilities;
using namespace BattleInk;

constexpr Ink Bright = Ink::Hex(0xFFFFFF);
constexpr Ink LineInk = Ink::Hex(0xC8B070);

/// What an ability makes stronger.
struct Effect {
    std::u16string_view sign, words;
    Ink ink;
};
constexpr Effect Effects[Art::EffectCount] = {
    {u"命", u"HP", Ink::Hex(0xD8404A)},         {u"力", u"力量", Ink::Hex(0xD07A30)},
    {u"術", u"術力", Ink::Hex(0x8A5AC8)},       {u"堅", u"堅韌", Ink::Hex(0x4A7AB4)},
    {u"心", u"心防", Ink::Hex(0x30A4A8)},       {u"增", u"增幅", Ink::Hex(0xC0A030)},
    {u"攻", u"力量・術力", Ink::Hex(0xC8503A)}, {u"守", u"堅韌・心防", Ink::Hex(0x3A8A6A)},
    {u"全", u"全部能力", Ink::Hex(0xA0708A)},
};

/// From the middle to the sides that it joins, and a little beyond: pieces are stretched.
void PaintLinePiece(Canvas& canvas, std::int32_t number) {
    const std::uint8_t sides = LinePieceSides[static_cast<std::size_t>(number)];
    const StatusMenu::SAbilityLinePiece* const piece = StatusMenu::GetAbilityLinePiece(number);
    const float x = static_cast<float>(piece->x), y = static_cast<float>(piece->y);
    constexpr float Edge = 11, Near = 4, Far = 7;
    const auto fill = [&](float left, float top, float right, float bottom) {
        canvas.Fill(Box(x + left, y + top, x + right, y + bottom), LineInk);
    };
    fill(Near, Near, Far, Far);
    if ((sides & LineSide::Left) != 0) {
        fill(-1, Near, Near, Far);
    }
    if ((sides & LineSide::Right) != 0) {
        fill(Far, Near, Edge + 1, Far);
    }
    if ((sides & LineSide::Up) != 0) {
        fill(Near, -1, Far, Near);
    }
    if ((sides & LineSide::Down) != 0) {
        fill(Near, Far, Far, Edge + 1);
    }
}

void PaintNodeFrames(Canvas& canvas) {
    constexpr Ink Rims[] = {Ink::Hex(0x6A6E80), Ink::Hex(0xB0B8D8), Ink::Hex(0x7AE08A),
                            Ink::Hex(0xF0C850), Ink::Hex(0xFFFFFF), Ink::Hex(0xF060A0)};
    static_assert(std::size(Rims) == Art::FrameCount);
    for (std::int32_t frame = 0; frame < Art::FrameCount; ++frame) {
        const CellArea area(Art::NodeFrame(frame));
        // The focus lies outside of the others, and a mark in a corner.
        const float margin = frame == Art::Focused ? 0.5f : 2.5f;
        const Ink ink = Rims[frame];
        if (frame == Art::Marked) {
            canvas.Fill(Oval({area.right - 7, area.top + 7}, 6.5f, 6.5f), Dark);
            canvas.Fill(Oval({area.right - 7, area.top + 7}, 5, 5), ink);
            continue;
        }
        const float right = area.right - margin, bottom = area.bottom - margin, width = 2;
        const float left = area.left + margin, top = area.top + margin;
        canvas.Fill(Box(left, top, right, top + width), ink);
        canvas.Fill(Box(left, bottom - width, right, bottom), ink);
        canvas.Fill(Box(left, top + width, left + width, bottom - width), ink);
        canvas.Fill(Box(right - width, top + width, right, bottom - width), ink);
    }
}

void PaintArrows(Canvas& canvas) {
    constexpr Ink Looks[] = {Gold, Bright, Ink::Hex(0xFFCBB6)};
    for (std::int32_t button = 0; button < 2; ++button) {
        for (std::int32_t look = 0; look < 3; ++look) {
            const CellArea area(Art::Arrow(button, look));
            const float tip = button == 0 ? area.left + 2 : area.right - 2;
            const float foot = button == 0 ? area.right - 3 : area.left + 3;
            canvas.Fill({{tip, area.Middle().y}, {foot, area.top + 2}, {foot, area.bottom - 2}}, Looks[look]);
        }
    }
}

/// Runs out towards both ends.
void PaintSlices(Canvas& canvas, const SGsFrameSlices& slices, Ink ink) {
    const CellArea start(GsRectFromPosSize(slices.start)), end(GsRectFromPosSize(slices.end));
    canvas.Fill(Box(start.left, start.top, end.right, end.bottom), [=](Spot spot) {
        const float fromEnds = std::min(spot.x - start.left, end.right - spot.x) / (start.right - start.left);
        Ink here = ink;
        here.a *= std::clamp(fromEnds, 0.0f, 1.0f);
        return here;
    });
}

void PaintRules(Canvas& canvas) {
    PaintSlices(canvas, StatusMenuArt::Common::TitleLine, Gold);
    PaintSlices(canvas, StatusMenuArt::Common::TitleGlow, Ink::Hex(0xE8C07A, 0.6f));
    PaintSlices(canvas, Art::Rule, Gold);
    const CellArea top(GsRectFromPosSize(Art::UprightRule.start)), bottom(GsRectFromPosSize(Art::UprightRule.end));
    canvas.Fill(Box(top.left + 1, top.top, top.left + 2, bottom.bottom), Gold);
}

void PaintWords(Canvas& canvas) {
    const std::pair<RECT, std::u16string_view> words[] = {{Art::Points, u"能力點數"}, {Art::Level, u"Lv"},
                                                          {Art::Cost, u"升級需"},     {Art::CostUnit, u"能力點"},
                                                          {Art::SmallLevel, u"Lv"},   {Art::Needs, u"解放條件"}};
    for (const auto& [cell, text] : words) {
        WriteRimmedIn(canvas, cell, text, std::min(cell.Height() - 2, 18), Gold);
    }
    for (std::int32_t kind = 0; kind < Art::EffectCount; ++kind) {
        WriteRimmedIn(canvas, Art::Effect(kind), Effects[kind].words, 15, Cream);
    }
    WriteRimmedIn(canvas, GsRectFromPosSize(Art::Digits.plus), u"+", 15, Bright);
}

/// From one level to the next.
void PaintRise(Canvas& canvas) {
    const CellArea area(Art::Rise);
    const float y = area.Middle().y, neck = area.left + 22;
    canvas.Fill({{area.left + 4, y - 5},
                 {neck, y - 5},
                 {neck, y - 12},
                 {area.right - 3, y},
                 {neck, y + 12},
                 {neck, y + 5},
                 {area.left + 4, y + 5}},
                Gold);
}

void PaintSkillProperties(Canvas& canvas) {
    constexpr std::u16string_view signs[] = {u"貫", u"汲", u"守", u"反", u"吸", u"前", u"後", u"引",
                                             u"推", u"縛", u"定", u"破", u"堅", u"禁", u"永", u"全"};
    for (std::int32_t n = 0; n < static_cast<std::int32_t>(std::size(signs)); ++n) {
        const RECT cell = StatusMenuArt::Common::SkillProperty(n);
        PaintPlate(canvas, cell, NightTop, NightBottom, 3);
        WriteIn(canvas, cell, signs[n], 12, Cream);
    }
}

}  // namespace

void PaintAbilityPieces(Canvas& canvas) {
    for (std::int32_t piece = 0; piece < static_cast<std::int32_t>(LinePieceSides.size()); ++piece) {
        PaintLinePiece(canvas, piece);
    }
    PaintNodeFrames(canvas);
    PaintArrows(canvas);
    PaintRules(canvas);
    PaintWords(canvas);
    PaintRise(canvas);
    PaintSkillProperties(canvas);
}

Picture PaintAbilityIcon(std::int32_t effect) {
    constexpr RECT Whole{0, 0, Art::CellEdge + 2, Art::CellEdge + 2};
    const Effect& kind = Effects[effect];
    Canvas canvas(Whole.right, Whole.bottom);
    const CellArea area(Whole);
    canvas.Fill(area.Inside(1), Fade(kind.ink, Mix(kind.ink, Dark, 0.6f), area.top, area.bottom));
    canvas.WriteRimmed(kind.sign, area.Middle(), 22, Cream, Dark);
    return canvas.Finish();
}

Picture PaintStatusWord(std::u16string_view text, SIZE size, int height) {
    Canvas canvas(size.cx, size.cy);
    WriteRimmedIn(canvas, {0, 0, size.cx, size.cy}, text, height, Cream);
    return canvas.Finish();
}
