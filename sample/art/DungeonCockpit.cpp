// The pieces of the dungeon's cockpit, each where the program's tables look for it.
#include "CockpitArt.h"

#include <algorithm>
#include <cmath>

#include "BattlePieces.h"
#include "FloorSelectArt.h"
#include "Scenery.h"

namespace {

using namespace BattleInk;

constexpr Ink Soot = Ink::Hex(0x05070F), Bright = Ink::Hex(0xFFFFFF);

struct FrameInk {
    Ink top, bottom, rim;
};
constexpr FrameInk Plain{NightTop, NightBottom, Gold};
constexpr FrameInk Ominous{Ink::Hex(0x7A2C5A), Ink::Hex(0x2C1030), Ink::Hex(0xF08CB4)};

RECT Lowered(RECT cell, std::int32_t by) {
    cell.top += by;
    cell.bottom += by;
    return cell;
}

/// An end of the window's frame, with a hollow for its lamp.
void PaintFrameEnd(Canvas& canvas, const RECT& cell, bool isOmen, bool isLeft) {
    const FrameInk& ink = isOmen ? Ominous : Plain;
    const CellArea area(cell);
    const float inner = isLeft ? area.right : area.left, step = isLeft ? -1.0f : 1.0f;
    canvas.Fill(area.Inside(0), ink.rim);
    canvas.Fill(Box(area.left, area.top, area.right, area.bottom - 2),
                Fade(ink.top, ink.bottom, area.top, area.bottom));
    canvas.Fill(Box(std::min(inner, inner + 2 * step), area.top, std::max(inner, inner + 2 * step), area.bottom),
                ink.rim);
    const float lampLeft = area.left + (isLeft ? 5 : 4);
    canvas.Fill(RoundBox(lampLeft, area.top + 15, lampLeft + 114, area.top + 37, 6), Mix(ink.top, ink.rim, 0.35f));
    canvas.Fill(RoundBox(lampLeft + 1.5f, area.top + 16.5f, lampLeft + 112.5f, area.top + 35.5f, 5),
                Mix(ink.top, ink.bottom, 0.5f));
    if (isLeft) {
        // Where warnings appear; omens put it out.
        PaintLighthouse(canvas, {area.left + 61, area.bottom - 3}, 66, isOmen ? Beam::Dark : Beam::Lit,
                        {ink.top.r, ink.top.g, ink.top.b, 0.45f});
    }
}

void PaintFrames(Canvas& canvas) {
    for (const bool isOmen : {false, true}) {
        const std::int32_t offset = isOmen ? CockpitArt::OmenFrame : 0;
        const FrameInk& ink = isOmen ? Ominous : Plain;
        PaintFrameEnd(canvas, Lowered(CockpitArt::Frame[0].source, offset), isOmen, true);
        PaintFrameEnd(canvas, Lowered(CockpitArt::Frame[1].source, offset), isOmen, false);
        for (std::size_t strip = 2; strip < CockpitArt::Frame.size(); ++strip) {
            const CellArea area(Lowered(CockpitArt::Frame[strip].source, offset));
            canvas.Fill(Box(area.left - 1, area.top, area.right + 1, area.bottom), ink.rim);
            canvas.Fill(Box(area.left - 1, area.top + (strip == 2 ? 0.0f : 2.0f), area.right + 1, area.bottom - 2),
                        Fade(ink.top, ink.bottom, area.top, area.bottom));
        }
    }
}

/// Brightest in its middle.
void PaintLine(Canvas& canvas, const RECT& cell, Ink ink) {
    const CellArea area(cell);
    const float half = (area.right - area.left) / 2;
    canvas.Fill(area.Inside(0), [&](Spot at) {
        const float share = 1 - std::abs(at.x - area.left - half) / half;
        return Ink{ink.r, ink.g, ink.b, share * share};
    });
}

void PaintLights(Canvas& canvas) {
    const CellArea lamp(CockpitArt::Lamp);
    canvas.Fill(lamp.Inside(1, 5), Fade(Bright, Ink::Hex(0xB0B0B0), lamp.top, lamp.bottom));
    PaintLine(canvas, CockpitArt::ScanLines[0], Ink::Hex(0xBFE4FF));
    PaintLine(canvas, CockpitArt::ScanLines[1], Ink::Hex(0xFFB0D0));
    PaintLine(canvas, CockpitArt::BannerLine, Gold);

    RECT sign = CockpitArt::Warning.source;
    sign.bottom -= 2;  // the next piece begins on its last line
    const CellArea area(sign);
    canvas.Fill(area.Inside(0.5f, 8), Ink::Hex(0xFFD060));
    canvas.Fill(area.Inside(2.5f, 6), Fade(Ink::Hex(0xC03038), Ink::Hex(0x701828), area.top, area.bottom));
    WriteRimmedIn(canvas, {sign.left, sign.top + 4, sign.right, sign.top + 34}, u"危險", 28, Ink::Hex(0xFFF0B0));
    WriteIn(canvas, {sign.left, sign.top + 34, sign.right, sign.bottom - 3}, u"強敵就在附近", 14, Cream);
}

/// A chest, and the key before it: what is counted here opens chests.
void PaintKeys(Canvas& canvas) {
    constexpr std::int32_t Chest = 28;
    const auto [left, top] = POINT{CockpitArt::KeyLabel.source.left, CockpitArt::KeyLabel.source.top};
    canvas.Paste(PaintChest(), {14, 8, 98, 92}, {left, top, left + Chest, top + Chest});
    const Spot ring{static_cast<float>(left) + 26, static_cast<float>(top) + 12};
    const auto paintKey = [&](float rim, Ink ink) {
        canvas.Fill(Oval(ring, 4.5f + rim, 4.5f + rim), ink);
        canvas.Fill(Box(ring.x - 1.2f - rim, ring.y + 3, ring.x + 1.2f + rim, ring.y + 15 + rim), ink);
        for (const float tooth : {8.0f, 12.0f}) {
            canvas.Fill(Box(ring.x, ring.y + tooth - rim, ring.x + 5 + rim, ring.y + tooth + 2 + rim), ink);
        }
    };
    paintKey(1.5f, Dark);
    paintKey(0, Cream);
    canvas.Fill(Oval(ring, 1.8f, 1.8f), Dark);
}

void PaintLabels(Canvas& canvas) {
    WriteRimmedIn(canvas, CockpitArt::FloorIcon.source, u"樓", 17, Gold);
    WriteRimmedIn(canvas, CockpitArt::ValueLabels[0].source, u"×", 15, Cream);
    constexpr std::u16string_view counts[] = {u"連續", u"獎勵", u"戰鬥"};
    for (std::size_t i = 0; i < std::size(counts); ++i) {
        WriteRimmedIn(canvas, CockpitArt::ValueLabels[i + 1].source, counts[i], 16, Gold);
    }
    WriteRimmedIn(canvas, CockpitArt::Status[1].source, u"HP", 15, Gold);
    WriteRimmedIn(canvas, CockpitArt::Status[2].source, u"/", 15, Cream);
    WriteRimmedIn(canvas, CockpitArt::Status[3].source, u"Lv", 14, Gold);

    PaintKeys(canvas);
}

void PaintMembers(Canvas& canvas, const std::vector<std::u16string_view>& names) {
    for (std::size_t i = 0; i < CockpitArt::Members; ++i) {
        const RECT& cell = CockpitArt::Names[i].source;
        const CellArea area(cell);
        canvas.Fill(area.Inside(0.5f, 5), Mix(People[i], Dark, 0.25f));
        canvas.Fill(Box(area.left + 4, area.bottom - 2.5f, area.right - 4, area.bottom - 1), Gold);
        WriteRimmedIn(canvas, cell, names[i], FitHeight(names[i], cell.Width() - 6, 16), Cream);
    }
    PaintPlate(canvas, CockpitArt::Status[0].source, NightTop, NightBottom, 7, 0.8f);
}

void PaintArrow(Canvas& canvas, Spot at, float dx, float dy, Ink ink) {
    canvas.Fill({{at.x + 6 * dx, at.y + 6 * dy},
                 {at.x - 4 * dx - 7 * dy, at.y - 4 * dy + 7 * dx},
                 {at.x - 4 * dx + 7 * dy, at.y - 4 * dy - 7 * dx}},
                ink);
}

void PaintButtons(Canvas& canvas) {
    using namespace CockpitArt;
    constexpr std::u16string_view words[] = {u"前進", u"右轉", u"左轉", u"後退", u"道具", u"選單"};
    constexpr Spot arrows[] = {{0, -1}, {1, 0}, {-1, 0}, {0, 1}, {0, 0}, {0, 0}};
    // Cells touch each other on the screen; the buttons in them don't.
    const auto inner = [](ButtonLook look, std::size_t button) {
        const RECT cell = Button(look, button);
        return RECT{cell.left, cell.top + 1, cell.right, cell.bottom - 1};
    };
    for (std::size_t i = 0; i < Buttons.size(); ++i) {
        const CellArea overlay(Button(FaceOverlay, i));
        PaintPlate(canvas, inner(Face, i), NightTop, NightBottom, 6, 0.72f);
        const bool hasArrow = arrows[i].x != 0 || arrows[i].y != 0;
        if (hasArrow) {
            PaintArrow(canvas, {overlay.left + 14, overlay.Middle().y}, arrows[i].x * 0.8f, arrows[i].y * 0.8f, Gold);
        }
        canvas.Write(words[i], {overlay.Middle().x + (hasArrow ? 9.0f : 0.0f), overlay.Middle().y}, 14, Cream);
        canvas.Fill(CellArea(inner(HoverGlow, i)).Inside(0.5f, 6), Ink::Hex(0x6FA8E0));
        canvas.Fill(CellArea(inner(PressedGlow, i)).Inside(0.5f, 6), Ink::Hex(0x402808));
    }
}

void PaintLuck(Canvas& canvas) {
    for (const bool isLit : {false, true}) {
        const RECT& cell = isLit ? CockpitArt::LitTruthLabel : CockpitArt::TruthLabel;
        PaintPlate(canvas, cell, isLit ? Ink::Hex(0x9A7A30) : NightTop, isLit ? Ink::Hex(0x5A4418) : NightBottom, 6, 1);
        WriteRimmedIn(canvas, cell, u"地圖顯示真面目", 16, isLit ? Ink::Hex(0xFFF0A0) : Cream);
    }
    const CellArea mark(CockpitArt::LuckMark.source);
    canvas.Fill(mark.Inside(1, 8), Ink::Hex(0xE8E8E8));
    canvas.Fill(mark.Inside(2.5f, 7), Ink::Hex(0x787878));
    WriteRimmedIn(canvas, CockpitArt::LuckMark.source, u"幸運", 19, Bright);
    WriteRimmedIn(canvas, CockpitArt::LuckIcons[0].source, u"剩", 15, Gold);
    WriteRimmedIn(canvas, CockpitArt::LuckIcons[1].source, u"步", 15, Gold);
}

void PaintMapCorner(Canvas& canvas) {
    const CellArea corner(CockpitArt::MapCorner);
    canvas.Fill(Oval(corner.Middle(), 7, 7), Dark);
    canvas.Fill(Oval(corner.Middle(), 5.5f, 5.5f), Gold);
    canvas.Fill(Oval(corner.Middle(), 2.5f, 2.5f), NightBottom);
}

void PaintBanner(Canvas& canvas) {
    const CellArea band(CockpitArt::Banner[0].source);
    canvas.Fill(band.Inside(-1), [&](Spot at) {
        const float edge = std::min(at.y - band.top, band.bottom - at.y) / 16;
        return Ink{Dark.r, Dark.g, Dark.b, 0.82f * std::clamp(edge, 0.0f, 1.0f)};
    });
    WriteRimmedIn(canvas, CockpitArt::Banner[1].source, u"樓", 27, Gold);
    WriteRimmedIn(canvas, CockpitArt::Banner[2].source, u"燈塔之下", 28, Gold);
}

struct PlaceLook {
    std::u16string_view name, stages[4];
    Ink top, bottom, stone;
};
constexpr PlaceLook Places[] = {
    {u"潮洞", {u"淺灘", u"暗流", u"深池", u"海眼"}, Ink::Hex(0x1E4A5C), Ink::Hex(0x0C1C30), Ink::Hex(0x4C8C94)},
    {u"舊地窖", {u"酒窖", u"岔道", u"墓道", u"廢井"}, Ink::Hex(0x54402C), Ink::Hex(0x1C1418), Ink::Hex(0x9C7A4C)},
    {u"無聲之塔", {u"底層", u"迴廊", u"鐘室", u"塔頂"}, Ink::Hex(0x44445C), Ink::Hex(0x181828), Ink::Hex(0x9090A8)},
    {u"夜空", {u"暮色", u"星河", u"月下", u"黎明前"}, Ink::Hex(0x34307C), Ink::Hex(0x141038), Ink::Hex(0x8C78D0)}};

}  // namespace

Picture PaintCockpit(const std::vector<std::u16string_view>& names) {
    Canvas canvas(512, 512);
    PaintFrames(canvas);
    PaintLights(canvas);
    PaintLabels(canvas);
    PaintMembers(canvas, names);
    PaintButtons(canvas);
    PaintLuck(canvas);
    PaintMapCorner(canvas);
    PaintBanner(canvas);
    PaintDigits(canvas, CockpitArt::ValueDigits, 15, Bright, 1);
    PaintDigits(canvas, CockpitArt::HpDigits, 15, Bright, 1);
    PaintDigits(canvas, CockpitArt::LuckDigits, 17, Bright, 1);
    PaintDigits(canvas, CockpitArt::BannerDigits, 27, Cream, 1);
    return canvas.Finish();
}

Picture PaintCockpitSubtitles() {
    Canvas canvas(512, 512);
    for (std::int32_t place = 1; place <= 4; ++place) {
        for (std::int32_t stage = 0; stage < 4; ++stage) {
            WriteRimmedIn(
                canvas, CockpitArt::Subtitle(place, stage),
                std::u16string(Places[place - 1].name) + u"・" + std::u16string(Places[place - 1].stages[stage]), 25,
                Cream);
        }
    }
    return canvas.Finish();
}

Picture PaintCockpitShutter(bool isOmen) {
    const FrameInk& ink = isOmen ? Ominous : Plain;
    Canvas canvas(256, 256);
    canvas.Wash(Fade(ink.top, ink.bottom, 0, 256));
    for (float y = 0; y < 256; y += 32) {
        canvas.Fill(Box(0, y, 256, y + 2), Mix(ink.top, Bright, 0.2f));
        canvas.Fill(Box(0, y + 28, 256, y + 32), Mix(ink.bottom, Soot, 0.4f));
    }
    canvas.Fill(Box(0, 249, 256, 256), ink.rim);
    canvas.Glow({128, 128}, 90, {ink.rim.r, ink.rim.g, ink.rim.b, 0.25f});
    return canvas.Finish();
}

Picture PaintCockpitHints() {
    constexpr std::u16string_view hints[] = {u"腳步聲……", u"小心，強敵來襲！", u"乘勝追擊！", u"空氣不對勁……"};
    constexpr Ink inks[] = {Cream, Ink::Hex(0xFF9C8C), Ink::Hex(0x9CF0A8), Ink::Hex(0xD0A8F0)};
    static_assert(std::size(hints) == CockpitArt::HintCount);
    Canvas canvas(512, 512);
    for (std::int32_t row = 0; row < CockpitArt::HintCount; ++row) {
        WriteRimmedIn(canvas, CockpitArt::Hint(row), hints[row], 50, inks[row], 3);
    }
    return canvas.Finish();
}

Picture PaintCockpitWall(int place, bool isExtra) {
    PlaceLook look = Places[place - 1];
    if (isExtra) {
        look.top = Mix(look.top, Gold, 0.55f);
        look.stone = Mix(look.stone, Ink::Hex(0xFFE090), 0.6f);
    }
    Canvas canvas(128, 128);
    canvas.Wash(Fade(look.top, look.bottom, 0, 128));
    Scatter scatter(static_cast<unsigned>(place));
    for (int row = 0; row < 4; ++row) {
        const float top = 24.0f * static_cast<float>(row) + 2;
        for (float left = row % 2 == 0 ? 0.0f : -16.0f; left < 128; left += 32) {
            Ink stone = Mix(look.top, look.stone, row % 2 == 0 ? 0.35f : 0.25f);
            stone.a = 0.7f;
            canvas.Fill(RoundBox(left + 1, top, left + 31, top + 22, 4), Fade(stone, look.bottom, top - 6, top + 34));
        }
    }
    canvas.Fill(Box(0, 100, 128, 128), Fade(Mix(look.stone, Soot, 0.45f), look.bottom, 100, 128));
    canvas.Fill(Box(0, 100, 128, 101.5f), Mix(look.stone, Bright, 0.1f));
    return canvas.Finish();
}

Picture PaintCockpitPasser(int place, bool isExtra) {
    const PlaceLook& look = Places[place - 1];
    Canvas canvas(128, 128);
    canvas.Fill(Stroke({{64, 122}, {64, 52}}, 9, 7), Mix(look.stone, Soot, 0.5f));
    canvas.Fill(Oval({64, 121}, 16, 4), Mix(look.stone, Soot, 0.5f));
    canvas.Glow({64, 40}, 40, isExtra ? Ink::Hex(0xFFF0A0, 0.9f) : Ink::Hex(0xFFB860, 0.7f));
    PaintLantern(canvas, {64, 40}, 14);
    return canvas.Finish();
}

Picture PaintFloorSelect() {
    using namespace FloorSelectArt;
    Canvas canvas(512, 512);
    const auto source = [](Piece piece) { return Pieces[piece].source; };
    PaintPlate(canvas, source(Back), NightTop, NightBottom, 12, 0.96f);
    const auto button = [&](Piece face, Piece hover, Piece pressed, Piece shade, std::u16string_view word) {
        canvas.Fill(CellArea(source(shade)).Inside(0, 5), Mix(NightTop, Bright, 0.15f));
        canvas.Fill(CellArea(source(hover)).Inside(0, 5), Ink::Hex(0x4E7CC0));
        WriteRimmedIn(canvas, source(face), word, 14, Cream);
        canvas.Fill(CellArea(source(pressed)).Inside(0, 5), Ink::Hex(0xC08A40));
        WriteRimmedIn(canvas, source(pressed), word, 14, Bright);
    };
    button(OkFace, OkHover, OkPressed, OkButton, u"出發");
    button(CancelFace, CancelHover, CancelPressed, CancelButton, u"返回");
    const auto arrow = [&](Piece piece, float direction, Ink ink) {
        PaintArrow(canvas, CellArea(source(piece)).Middle(), 0, direction, ink);
    };
    for (const bool isUp : {false, true}) {
        const float direction = isUp ? -1.0f : 1.0f;
        canvas.Fill(CellArea(source(isUp ? UpHover : DownHover)).Inside(0, 5), Ink::Hex(0x4E7CC0));
        arrow(isUp ? Up : Down, direction, Gold);
        arrow(isUp ? UpPressed : DownPressed, direction, Bright);
        arrow(isUp ? UpNone : DownNone, direction, Ink::Hex(0x505878));
    }
    for (std::int32_t place = 1; place <= 4; ++place) {
        WriteRimmedIn(canvas, PlaceName(place), Places[place - 1].name, 22, Gold);
        for (std::int32_t stage = 0; stage < 4; ++stage) {
            WriteRimmedIn(canvas, StageName(place, stage), Places[place - 1].stages[stage], 22, Cream);
        }
    }
    return canvas.Finish();
}

/// 256 x 256, of which the cockpit's window shows the upper half. It covers whoever walks there, and leaves room for
/// the exclamation mark at the right.
Picture PaintRarePortrait(const Picture& figure, Ink ink) {
    Canvas canvas(256, 256);
    PaintPlate(canvas, RECT{22, 0, 178, 256}, Mix(ink, NightTop, 0.5f), NightBottom, 12, 1);
    canvas.Paste(figure, {50, 30, 350, 430}, {15, 14, 153, 198});
    return canvas.Finish();
}

Picture PaintExclamation() {
    Canvas canvas(64, 64);
    canvas.WriteRimmed(u"！", {32, 32}, 60, Ink::Hex(0xFFE070), Ink::Hex(0x802018), 3);
    return canvas.Finish();
}

Picture PaintDefeat() {
    Canvas canvas(800, 600);
    canvas.Wash(Fade(Ink::Hex(0x1C1430), Soot, 0, 600));
    canvas.Glow({400, 440}, 200, Ink::Hex(0x6A3040, 0.5f));
    canvas.Fill(Oval({400, 476}, 130, 14), Ink::Hex(0x000000, 0.5f));
    canvas.Fill(RoundBox(374, 404, 426, 476, 16), Fade(Ink::Hex(0x6C5C6C), Ink::Hex(0x2C2434), 404, 476));
    canvas.Fill(Stroke({{400, 404}, {412, 384}, {392, 364}, {406, 340}}, 5, 2), Ink::Hex(0xB0A0B0, 0.5f));
    canvas.WriteRimmed(u"燈火熄滅了……", {400, 120}, 64, Cream, Soot, 3);
    canvas.Write(u"戰敗", {400, 196}, 30, Ink::Hex(0xC08890));
    return canvas.Finish();
}

Picture PaintWalker(const Picture& figure, bool turns) {
    Canvas canvas(96, 112);
    const std::int32_t narrow = turns ? 0 : 6;
    canvas.Paste(figure, {80, 300, 320, 690}, {24 + narrow, 66, 72 - narrow, 112});
    canvas.Paste(figure, {50, 34, 350, 290}, {narrow, 0, 96 - narrow, 82});
    return canvas.Finish();
}

Picture PaintRemark(const Picture& figure, std::u16string_view text) {
    Canvas canvas(400, 120);
    canvas.Fill(RoundBox(110, 22, 396, 92, 18), Gold);
    canvas.Fill(Curve({{100, 66}, {122, 50}, {122, 74}}), Gold);
    canvas.Fill(RoundBox(112, 24, 394, 90, 16), Cream);
    WriteIn(canvas, {120, 24, 386, 90}, text, 26, NightBottom);
    canvas.Paste(PaintWalker(figure, true), {0, 0, 96, 112}, {4, 4, 104, 120});
    return canvas.Finish();
}

Picture PaintCutInBand(std::u16string_view text, Ink ink) {
    Canvas canvas(512, 128);
    canvas.WriteRimmed(text, {256, 64}, 72, ink, Dark, 4);
    return canvas.Finish();
}

Picture PaintChest() {
    constexpr Ink Wood = Ink::Hex(0x9C6434), Deep = Ink::Hex(0x5A3420);
    Canvas canvas(112, 96);
    canvas.Glow({56, 40}, 52, Ink::Hex(0xFFE890, 0.7f));
    canvas.Fill(RoundBox(20, 44, 92, 88, 5), Fade(Wood, Deep, 44, 88));
    canvas.Fill(Curve({{18, 48}, {24, 22}, {56, 14}, {88, 22}, {94, 48}}), Fade(Wood, Deep, 8, 60));
    for (const float x : {28.0f, 78.0f}) {
        canvas.Fill(Box(x, 22, x + 6, 88), Gold);
    }
    canvas.Fill(Box(18, 46, 94, 50), Gold);
    canvas.Fill(RoundBox(48, 42, 64, 60, 3), Gold);
    canvas.Fill(Oval({56, 51}, 3, 4), Deep);
    return canvas.Finish();
}

Picture PaintShade(const Picture& figure) {
    Canvas shape(92, 116);
    shape.Paste(figure, {40, 80, 360, 600}, {10, 4, 82, 116});
    const Picture small = shape.Finish();
    const Picture dark(small.width, small.height, [&](int x, int y) {
        const auto alpha = small.At(static_cast<std::uint32_t>(x), static_cast<std::uint32_t>(y)).Alpha();
        return D3DCOLOR::Argb(alpha, 20, 12, 30);
    });
    Canvas canvas(92, 116);
    canvas.Glow({46, 60}, 46, Ink::Hex(0xB060D0, 0.6f));
    canvas.Paste(dark, {0, 0, 92, 116}, {0, 0, 92, 116});
    canvas.Glow({38, 46}, 7, Ink::Hex(0xFFE0A0));
    canvas.Glow({54, 46}, 7, Ink::Hex(0xFFE0A0));
    return canvas.Finish();
}
