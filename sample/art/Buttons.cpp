#include "Pictures.h"

namespace {

constexpr float Width = 240;
constexpr float Height = 56;

void PaintButton(Canvas& canvas, Spot corner, bool focused) {
    const Outline rim = RoundBox(corner.x + 3, corner.y + 3, corner.x + Width - 3, corner.y + Height - 3, 24);
    const Outline inside = RoundBox(corner.x + 6, corner.y + 6, corner.x + Width - 6, corner.y + Height - 6, 21);
    canvas.Fill(rim, Ink::Hex(focused ? 0xFFF1C8 : 0xC9A878));
    canvas.Fill(inside, focused ? Fade(Ink::Hex(0xF0A862), Ink::Hex(0xB4586A), corner.y, corner.y + Height)
                                : Fade(Ink::Hex(0x3A4480), Ink::Hex(0x1B2550), corner.y, corner.y + Height));
}

/// A lighthouse that sends out its light.
void PaintStartSign(Canvas& canvas, Spot centre) {
    const Ink ink = Ink::Hex(0xFFF6DC);
    canvas.Fill({{centre.x - 8, centre.y + 15},
                 {centre.x - 4, centre.y - 6},
                 {centre.x + 4, centre.y - 6},
                 {centre.x + 8, centre.y + 15}},
                ink);
    canvas.Fill(Oval({centre.x, centre.y - 11}, 5, 5), ink);
    for (const float side : {-1.0f, 1.0f}) {
        canvas.Fill({{centre.x + side * 9, centre.y - 11},
                     {centre.x + side * 34, centre.y - 19},
                     {centre.x + side * 34, centre.y - 3}},
                    Ink::Hex(0xFFF6DC, 0.75f));
    }
}

/// An open door.
void PaintQuitSign(Canvas& canvas, Spot centre) {
    const Ink ink = Ink::Hex(0xFFF6DC);
    canvas.Fill(Box(centre.x - 11, centre.y - 16, centre.x + 11, centre.y + 16), ink);
    canvas.Fill(Box(centre.x - 8, centre.y - 13, centre.x + 8, centre.y + 16), Ink::Hex(0x17204A));
    canvas.Fill({{centre.x - 8, centre.y - 13},
                 {centre.x + 2, centre.y - 8},
                 {centre.x + 2, centre.y + 20},
                 {centre.x - 8, centre.y + 16}},
                ink);
}

}  // namespace

Picture PaintTitleMenu() {
    using PaintSign = void (*)(Canvas&, Spot);
    constexpr PaintSign Signs[] = {PaintStartSign, PaintQuitSign};
    Canvas canvas(static_cast<int>(2 * Width), static_cast<int>(Height) * static_cast<int>(std::size(Signs)));
    float top = 0;
    for (const PaintSign paintSign : Signs) {
        for (const bool focused : {false, true}) {
            const float left = focused ? Width : 0;
            PaintButton(canvas, {left, top}, focused);
            paintSign(canvas, {left + Width / 2, top + Height / 2});
        }
        top += Height;
    }
    return canvas.Finish();
}
