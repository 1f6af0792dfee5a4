// The pieces that the program cuts the field map's panels from, and the faces on it.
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
    canvas.Write(word, {area.right - 9 * static_cast<float>(word.size()), area.top + 9}, 17, Cream);
}

/// What stands in the sky over the sea.
void PaintHour(Canvas& canvas, const SGsImageCell& cell, Ink sky, bool isNight) {
    const CellArea area(cell);
    const Spot middle = area.Middle();
    canvas.Fill(area.Inside(2, 12), Gold);
    canvas.Fill(area.Inside(4, 10), Fade(sky, Mix(sky, Cream, isNight ? 0.15f : 0.5f), area.top, area.bottom));
    if (isNight) {
        PaintMoon(canvas, {middle.x, middle.y - 6}, 11);
        for (const Spot star : {Spot{-26, -10}, {-18, 4}, {20, -14}, {27, 2}}) {
            canvas.Fill(Oval({middle.x + star.x, middle.y + star.y}, 1.2f, 1.2f), Cream);
        }
    } else {
        canvas.Fill(Oval({middle.x, middle.y - 8}, 12, 12), Ink::Hex(0xFFF0B0));
    }
    canvas.Fill(RoundBox(area.left + 4, area.bottom - 18, area.right - 4, area.bottom - 4, 8), Ink::Hex(0x2A4A86));
    canvas.Fill(Box(area.left + 4, area.bottom - 18, area.right - 4, area.bottom - 11), Ink::Hex(0x2A4A86));
    for (const float wave : {0.0f, 5.0f}) {
        canvas.Fill(Oval({middle.x, area.bottom - 14 + wave}, 12 - wave, 0.9f), Ink::Hex(0xFFF6DC, 0.7f));
    }
}

void PaintDatePanel(Canvas& canvas) {
    const CellArea plate(Art::DatePlate);
    PaintPlate(canvas, plate, NightTop, NightBottom, 10);
    canvas.Write(u"旅途", {plate.left + 52, plate.top + 36}, 20, Gold);
    PaintDayWord(canvas, Art::DayWord, u"天");
    PaintDayWord(canvas, Art::SpaceDayWord, u"星日");
    PaintDayWord(canvas, Art::RemainingDayWord, u"日");
    const CellArea remaining(Art::RemainingWord);
    canvas.Fill(remaining.Inside(1, 8), Ink::Hex(0xB4486A));
    canvas.Write(u"剩餘", remaining.Middle(), 15, Cream);
    PaintDigits(canvas, Art::DayDigits, 32, Cream);

    constexpr Ink Noon = Ink::Hex(0x6FA8E0), Night = Ink::Hex(0x141A3C), Space = Ink::Hex(0x30386E);
    PaintHour(canvas, Art::DayAndEvening[0], Noon, false);
    PaintHour(canvas, Art::DayAndEvening[1], Night, true);
    PaintHour(canvas, Art::Halves[0], Space, false);
    PaintHour(canvas, Art::Halves[1], Night, true);
}

/// The bar shows through it; the cap on the left says what it is.
void PaintGaugeFrame(Canvas& canvas, const SGsFrameSlices& frame, std::u16string_view word, Ink ink) {
    const CellArea cap(frame.start), all(frame);
    constexpr float CapWidth = 124;
    canvas.Fill(RoundBox(cap.left + 0.5f, cap.top + 3, cap.left + CapWidth, cap.bottom - 1, 8), Gold);
    canvas.Fill(RoundBox(cap.left + 2, cap.top + 4.5f, cap.left + CapWidth - 1.5f, cap.bottom - 2.5f, 7), ink);
    canvas.Write(word, {cap.left + CapWidth / 2, cap.top + 20}, FitHeight(word, CapWidth - 8, 17), Cream);
    canvas.Fill(Box(cap.left + CapWidth, cap.top + 9, all.right, cap.top + 11), Gold);
    canvas.Fill(Box(cap.left + CapWidth, cap.top + 31, all.right, cap.top + 33), Gold);
    // A pixel behind the bar's end: it would shine into the piece before it, which is stretched.
    canvas.Fill(Box(all.right - 10, cap.top + 9, all.right - 8, cap.top + 33), Gold);
}

void PaintGauge(Canvas& canvas) {
    const CellArea empty(Art::GaugeEmpty), filled(Art::GaugeFilled);
    canvas.Fill(empty.Inside(-1), Ink::Hex(0x10142E, 0.8f));
    canvas.Fill(filled.Inside(-1), Fade(Ink::Hex(0xFFD98A), Ink::Hex(0xC8643C), filled.top, filled.bottom));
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

/// A house by the wood, in the evening.
void PaintNoFace(Canvas& canvas) {
    constexpr RECT Cell{Art::NoFace.x, Art::NoFace.y, Art::NoFace.x + Art::Face.cx, Art::NoFace.y + Art::Face.cy};
    const CellArea area(Cell);
    canvas.Fill(area.Inside(-1), Fade(Ink::Hex(0x4A5CA0), Ink::Hex(0xE8A888), area.top, area.bottom));
    canvas.Fill(Box(area.left - 1, area.bottom - 16, area.right + 1, area.bottom + 1), Ink::Hex(0x4E8660));
    canvas.Paste(PaintFirs(), {0, 0, 256, 256}, {Cell.left - 1, Cell.top + 4, Cell.left + 47, Cell.bottom - 10});
    canvas.Paste(PaintSmallHouse(), {20, 90, 236, 250},
                 {Cell.left + 12, Cell.top + 20, Cell.right + 1, Cell.bottom - 5});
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
    PaintNoFace(canvas);
    PaintList(canvas);
    PaintDatePanel(canvas);
    PaintGauge(canvas);
    return canvas.Finish();
}

Picture PaintMapFace(const Picture& figure) {
    constexpr std::int32_t Side = Art::Face.cx;
    Canvas canvas(Side, Side);
    canvas.Wash(Fade(Ink::Hex(0xA8C4E4), Ink::Hex(0x5C78B4), 0, Side));
    canvas.Paste(figure, {96, 66, 304, 274}, {0, 0, Side, Side});
    return canvas.Finish();
}
