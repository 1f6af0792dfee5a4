#include "Pictures.h"

namespace {

constexpr Ink Night = Ink::Hex(0x141A3C);
constexpr Ink Gold = Ink::Hex(0xE8C88C);

struct Look {
    unsigned top, bottom, rim;
};
constexpr Look AtRest{0x3A4480, 0x1B2550, 0xC9A878};
constexpr Look Focused{0xF0A862, 0xB4586A, 0xFFF1C8};
constexpr Look Pressed{0x8A4A56, 0x5C2C48, 0xFFCBB6};

void PaintButton(Canvas& canvas, Spot corner, const Look& look) {
    constexpr float Width = 120, Height = 39;
    canvas.Fill(RoundBox(corner.x + 2, corner.y + 2, corner.x + Width - 2, corner.y + Height - 2, 16),
                Ink::Hex(look.rim));
    canvas.Fill(RoundBox(corner.x + 4, corner.y + 4, corner.x + Width - 4, corner.y + Height - 4, 14),
                Fade(Ink::Hex(look.top), Ink::Hex(look.bottom), corner.y, corner.y + Height));
}

void PaintCheckBox(Canvas& canvas, float top, bool checked, Ink ink) {
    constexpr Spot TextMiddle{124, 7.5f};
    canvas.Fill(Box(36, top + 1, 49, top + 14), ink);
    canvas.Fill(Box(37.5f, top + 2.5f, 47.5f, top + 12.5f), Night);
    if (checked) {
        canvas.Fill(Stroke({{39, top + 7}, {42, top + 11}, {47, top + 3}}, 2.4f, 1.8f), ink);
    }
    canvas.Write(u"以後不再顯示此訊息", {TextMiddle.x, top + TextMiddle.y}, 14, ink);
}

}  // namespace

Picture PaintDialogFrames() {
    Canvas canvas(64, 64);
    // Words behind a question don't run into its own, however transparent the player wants windows.
    canvas.Fill(Box(1, 1, 18, 63), Ink::Hex(0x2C2F48, 0.97f));
    for (const float top : {1.0f, 61.0f}) {
        canvas.Fill(Box(1, top, 18, top + 2), Gold);
    }
    canvas.Fill(Box(20, 1, 37, 63), Night);
    return canvas.Finish();
}

Picture PaintDialogButtons() {
    Canvas canvas(256, 256);
    PaintButton(canvas, {0, 0}, AtRest);
    PaintButton(canvas, {120, 0}, Focused);
    PaintButton(canvas, {0, 39}, Pressed);
    constexpr Ink Looks[] = {Ink::Hex(0xB9B4C8), Ink::Hex(Focused.top), Ink::Hex(0xFFCBB6), Ink::Hex(0x6C6A80)};
    float top = 80;
    for (const bool checked : {false, true}) {
        for (const Ink& ink : Looks) {
            PaintCheckBox(canvas, top, checked, ink);
            top += 17;
        }
    }
    return canvas.Finish();
}
