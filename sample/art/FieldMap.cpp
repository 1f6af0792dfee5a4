// The field map: the coast of the story from above, and the pieces that the program cuts its panels from.
#include "BattlePieces.h"
#include "FieldMapArt.h"
#include "Pictures.h"
#include "Scenery.h"

namespace {

namespace Art = FieldMapArt;
using namespace BattleInk;

constexpr Ink WarmTop = Ink::Hex(0xC9815A), WarmBottom = Ink::Hex(0x6E3454);

void PaintDigits(Canvas& canvas, const SGsNumberCells& cells, int height, Ink ink) {
    for (std::size_t n = 0; n < cells.digits.size(); ++n) {
        const char16_t digit = static_cast<char16_t>(u'0' + n);
        canvas.Write({&digit, 1}, CellArea(cells.digits[n]).Middle(), height, ink);
    }
}

void PaintGuideWord(Canvas& canvas, POINT at, std::u16string_view word) {
    canvas.Write(word, CellArea(Art::Piece(at.x, at.y, Art::GuideWord.cx, Art::GuideWord.cy)).Middle(), 13, Cream);
}

/// Behind the number, which leaves room for three digits.
void PaintDayWord(Canvas& canvas, const SGsImageCell& cell, std::u16string_view word) {
    const CellArea area(cell);
    canvas.Write(word, {area.right - 9 * static_cast<float>(word.size()), area.top + 12}, 17, Cream);
}

void PaintSun(Canvas& canvas, const SGsImageCell& cell, Ink sky, Ink sun, float height) {
    const CellArea area(cell);
    const Spot middle = area.Middle();
    canvas.Fill(area.Inside(2, 12), Gold);
    canvas.Fill(area.Inside(4, 10), Fade(sky, Mix(sky, Cream, 0.5f), area.top, area.bottom));
    canvas.Fill(Oval({middle.x, middle.y + height}, 12, 12), sun);
    canvas.Fill(Box(area.left + 6, area.bottom - 18, area.right - 6, area.bottom - 8), Ink::Hex(0x2A4A86));
}

void PaintDatePanel(Canvas& canvas) {
    const CellArea plate(Art::DatePlate);
    PaintPlate(canvas, plate, NightTop, NightBottom, 10);
    canvas.Write(u"旅途", {plate.left + 44, plate.top + 42}, 20, Gold);
    PaintDayWord(canvas, Art::DayWord, u"日");
    PaintDayWord(canvas, Art::SpaceDayWord, u"星日");
    PaintDayWord(canvas, Art::RemainingDayWord, u"日");
    const CellArea remaining(Art::RemainingWord);
    canvas.Fill(remaining.Inside(1, 8), Ink::Hex(0xB4486A));
    canvas.Write(u"剩餘", remaining.Middle(), 15, Cream);
    PaintDigits(canvas, Art::DayDigits, 32, Cream);

    constexpr Ink Noon = Ink::Hex(0x6FA8E0), Evening = Ink::Hex(0xB05A80);
    constexpr Ink Sun = Ink::Hex(0xFFF0B0), LowSun = Ink::Hex(0xFFB060);
    PaintSun(canvas, Art::DayAndEvening[0], Noon, Sun, -10);
    PaintSun(canvas, Art::DayAndEvening[1], Evening, LowSun, 8);
    PaintSun(canvas, Art::Halves[0], Ink::Hex(0x30386E), Sun, -10);
    PaintSun(canvas, Art::Halves[1], Ink::Hex(0x141A3C), LowSun, 8);
}

/// The bar shows through it; the cap on the left says what it is.
void PaintGaugeFrame(Canvas& canvas, const SGsFrameSlices& frame, std::u16string_view word, Ink ink) {
    const CellArea cap(frame.start), all(frame);
    constexpr float CapWidth = 124;
    canvas.Fill(RoundBox(cap.left + 0.5f, cap.top + 3, cap.left + CapWidth, cap.bottom - 1, 8), Gold);
    canvas.Fill(RoundBox(cap.left + 2, cap.top + 4.5f, cap.left + CapWidth - 1.5f, cap.bottom - 2.5f, 7), ink);
    canvas.Write(word, {cap.left + CapWidth / 2, cap.top + 20}, 17, Cream);
    canvas.Fill(Box(cap.left + CapWidth, cap.top + 9, all.right, cap.top + 11), Gold);
    canvas.Fill(Box(cap.left + CapWidth, cap.top + 31, all.right, cap.top + 33), Gold);
    canvas.Fill(Box(all.right - 11, cap.top + 9, all.right - 9, cap.top + 33), Gold);
}

void PaintGauge(Canvas& canvas) {
    const CellArea empty(Art::GaugeEmpty), filled(Art::GaugeFilled);
    canvas.Fill(Box(empty.left, empty.top, empty.right, empty.bottom), Ink::Hex(0x10142E, 0.8f));
    canvas.Fill(Box(filled.left, filled.top, filled.right, filled.bottom),
                Fade(Ink::Hex(0xFFD98A), Ink::Hex(0xC8643C), filled.top, filled.bottom));
    PaintGaugeFrame(canvas, Art::GaugeFrame, u"港口的光", Ink::Hex(0x2E3A78));
    PaintGaugeFrame(canvas, Art::SpaceGaugeFrame, u"星光", Ink::Hex(0x4A2E78));
    PaintDigits(canvas, Art::GaugeDigits, 20, Cream);

    const CellArea plate(Art::NumberPlate);
    PaintPlate(canvas, plate, NightTop, NightBottom, 6);
    canvas.Write(u"盞路燈亮著", {plate.right - 62, plate.top + 12}, 15, Cream);
    PaintDigits(canvas, Art::SmallDigits, 18, Gold);
}

void PaintMarkers(Canvas& canvas) {
    PaintPlate(canvas, Art::PlatePlain, NightTop, NightBottom, 6);
    PaintPlate(canvas, Art::PlateLit, WarmTop, WarmBottom, 6);
    PaintPlate(canvas, Art::EventTitle, NightTop, NightBottom, 6, 1);
    const RECT& frame = Art::FaceFrame;
    const auto ring = [&](float margin, float width, Ink ink) {
        const CellArea area(frame);
        const float left = area.left + margin, top = area.top + margin;
        const float right = area.right - margin, bottom = area.bottom - margin;
        canvas.Fill(Box(left, top, right, top + width), ink);
        canvas.Fill(Box(left, bottom - width, right, bottom), ink);
        canvas.Fill(Box(left, top + width, left + width, bottom - width), ink);
        canvas.Fill(Box(right - width, top + width, right, bottom - width), ink);
    };
    ring(0, 3, Gold);
    ring(3, 1, Ink::Hex(0x171E46));
}

void PaintList(Canvas& canvas) {
    const CellArea title(Art::ListTitle);
    PaintPlate(canvas, title, WarmTop, WarmBottom, 10);
    canvas.Write(u"要去哪裡？", title.Middle(), 20, Cream);
    const auto row = [&](const SGsImageCell& cell, Ink top, Ink bottom) {
        const CellArea area(cell);
        canvas.Fill(area.Inside(1, 5), Fade(top, bottom, area.top, area.bottom));
    };
    row(Art::Row, Ink::Hex(0x2E3970, 0.9f), Ink::Hex(0x1C2450, 0.9f));
    row(Art::RowLit, WarmTop, WarmBottom);
    constexpr std::int32_t Side = 2 * Art::ListBorder + Art::ListCentre;
    const auto [x, y] = Art::ListFrame;
    PaintPlate(canvas, Art::Piece(x, y, Side, Side), NightBottom, NightBottom, 5, 0.7f);
}

// The coast.

void PaintTree(Canvas& canvas, Spot foot, float size) {
    canvas.Fill(Oval({foot.x + size * 0.3f, foot.y}, size, size * 0.4f), Ink::Hex(0x1E4038, 0.5f));
    canvas.Fill({{foot.x - size * 0.7f, foot.y}, {foot.x, foot.y - size * 2.2f}, {foot.x + size * 0.7f, foot.y}},
                Ink::Hex(0x3E7A5C));
}

void PaintRoof(Canvas& canvas, Spot at, float size, Ink roof) {
    canvas.Fill(Box(at.x - size, at.y - size * 0.2f, at.x + size, at.y + size * 0.8f), Ink::Hex(0xF3E2C0));
    canvas.Fill({{at.x - size * 1.3f, at.y - size * 0.2f},
                 {at.x, at.y - size * 1.3f},
                 {at.x + size * 1.3f, at.y - size * 0.2f}},
                roof);
}

/// Over the painted day. Every second house has a light in its window.
void PaintFoggyNight(Canvas& canvas, const std::vector<Spot>& houses) {
    canvas.Fill(Box(0, 0, 800, 600), Fade(Ink::Hex(0x0A1030, 0.72f), Ink::Hex(0x141C48, 0.62f), 0, 600));
    for (std::size_t house = 0; house < houses.size(); house += 2) {
        canvas.Glow(houses[house], 26, Ink::Hex(0xFFC870, 0.5f));
        canvas.Fill(Oval({houses[house].x, houses[house].y + 4}, 3, 3), Ink::Hex(0xFFE6A0));
    }
    Scatter scatter(7);
    for (int bank = 0; bank < 14; ++bank) {
        const Spot at{scatter.Next(380, 820), scatter.Next(0, 600)};
        canvas.Glow(at, scatter.Next(90, 190), Ink::Hex(0xA8B8D8, 0.22f));
    }
}

}  // namespace

Picture PaintFieldMapPieces() {
    Canvas canvas(Art::Edge, Art::Edge);
    const CellArea bar(Art::BottomBar);
    canvas.Fill(Box(bar.left, bar.top, bar.right, bar.bottom), Ink::Hex(0x10142E, 0.85f));
    canvas.Fill(Box(bar.left, bar.top, bar.right, bar.top + 1.5f), Gold);
    PaintGuideWord(canvas, Art::GuideSave, u"存檔");
    PaintGuideWord(canvas, Art::GuideLoad, u"讀檔");
    PaintGuideWord(canvas, Art::GuideMenu, u"選單");
    PaintMarkers(canvas);
    PaintList(canvas);
    PaintDatePanel(canvas);
    PaintGauge(canvas);
    return canvas.Finish();
}

Picture PaintMapFace(const Picture& figure) {
    constexpr std::uint32_t Side = Art::Face.cx, Forehead = 124;
    const Picture face = PaintPortrait(figure, Side, Forehead);
    return Picture(Side, Side, [&face](int x, int y) {
        const D3DCOLOR color = face.At(static_cast<std::uint32_t>(x), static_cast<std::uint32_t>(y));
        const auto over = [&](int value, int ground) {
            return static_cast<std::uint8_t>((value * color.Alpha() + ground * (255 - color.Alpha())) / 255);
        };
        return D3DCOLOR::Argb(255, over(color.Red(), 0x8A), over(color.Green(), 0xA6), over(color.Blue(), 0xD0));
    });
}

Picture PaintTownMap(TownHour hour) {
    const bool isNight = hour == TownHour::FoggyNight;
    Canvas canvas(800, 600);
    canvas.Wash([](Spot at) { return Mix(Ink::Hex(0x6FB0C8), Ink::Hex(0x2C5C8C), (at.x + at.y) / 1400); });
    Scatter scatter(31);
    for (int wave = 0; wave < 160; ++wave) {
        const Spot at{scatter.Next(0, 800), scatter.Next(0, 600)};
        canvas.Fill(Oval(at, scatter.Next(6, 18), 0.9f), Ink::Hex(0xD8F0F0, 0.35f));
    }
    const std::vector<Spot> coast{{-60, -60}, {470, -60}, {520, 70},  {455, 160}, {500, 250}, {430, 330},
                                  {450, 420}, {360, 470}, {300, 560}, {180, 560}, {90, 660},  {-60, 660}};
    canvas.Fill(Curve(coast), Ink::Hex(0xF2DFB0));
    std::vector<Spot> meadow = coast;
    for (Spot& at : meadow) {
        at = {at.x - 16, at.y - 12};
    }
    canvas.Fill(Curve(meadow), Fade(Ink::Hex(0x8CBF7A), Ink::Hex(0x5E9A70), 0, 600));
    canvas.Fill(Stroke({{0, 330}, {120, 300}, {230, 340}, {330, 400}}, 12, 9), Ink::Hex(0xE8D2A0));
    canvas.Fill(Stroke({{120, 300}, {200, 200}, {330, 150}, {440, 70}}, 9, 7), Ink::Hex(0xE8D2A0));
    for (int tree = 0; tree < 46; ++tree) {
        PaintTree(canvas, {scatter.Next(0, 170), 60 + static_cast<float>(tree) * 4}, scatter.Next(6, 11));
    }
    constexpr unsigned Roofs[] = {0xC8643C, 0xB4486A, 0x4A6AA8};
    std::vector<Spot> houses;
    for (int house = 0; house < 18; ++house) {
        houses.push_back({scatter.Next(180, 360), 340 + static_cast<float>(house) * 7});
        PaintRoof(canvas, houses.back(), 11, Ink::Hex(Roofs[house % 3]));
    }
    canvas.Fill(Stroke({{370, 440}, {470, 480}}, 12, 12), Ink::Hex(0x8A6A4C));
    PaintLighthouse(canvas, {440, 110}, 80, isNight ? Beam::Dark : Beam::Lit, Ink::Hex(0x1B2038, 0));
    if (isNight) {
        PaintFoggyNight(canvas, houses);
    } else {
        PaintShip(canvas, {520, 470}, 60, Ink::Hex(0x6E4A34), Cream);
    }
    return canvas.Finish();
}
