// The looks of the message window. Where the pieces lie is said once more in definitions/skin.dtax.
#include <cmath>
#include <numbers>

#include "Pictures.h"

namespace {

constexpr Ink Gold = Ink::Hex(0xE8C07A);
constexpr Ink PaleGold = Ink::Hex(0xFFF1C8);
constexpr float Frame = 64;  // a frame's side; its borders are 24 wide

/// Message window and face: a night-blue pane, and its rim as a layer of its own.
void PaintPane(Canvas& canvas, Spot corner, Ink top, Ink bottom) {
    canvas.Fill(RoundBox(corner.x + 1, corner.y + 1, corner.x + Frame - 1, corner.y + Frame - 1, 14),
                Fade(top, bottom, corner.y, corner.y + Frame));
}

void PaintRim(Canvas& canvas, Spot corner) {
    constexpr float Steps = 40;
    // A line along the edge: between two round boxes, drawn as one outline that goes there and back.
    Outline rim = RoundBox(corner.x + 2, corner.y + 2, corner.x + Frame - 2, corner.y + Frame - 2, 13);
    rim.push_back(rim.front());
    Outline inner = RoundBox(corner.x + 4, corner.y + 4, corner.x + Frame - 4, corner.y + Frame - 4, 11);
    inner.push_back(inner.front());
    rim.insert(rim.end(), inner.rbegin(), inner.rend());
    canvas.Fill(rim, Fade(PaleGold, Gold, corner.y, corner.y + Steps));
}

/// The speaker's name stands on a warm ribbon.
void PaintNamePlate(Canvas& canvas, Spot corner) {
    canvas.Fill(RoundBox(corner.x + 1, corner.y + 1, corner.x + Frame - 1, corner.y + 39, 18), Gold);
    canvas.Fill(RoundBox(corner.x + 3, corner.y + 3, corner.x + Frame - 3, corner.y + 37, 16),
                Fade(Ink::Hex(0x7A3357), Ink::Hex(0x4A1C3C), corner.y, corner.y + 40));
}

// The wait icons: eight cells of 32 pixels in a row for each state.

constexpr float Cell = 32;
constexpr int CellCount = 8;

/// From 0 to 1 and back within the row.
float Swing(int cell) {
    return (1 - std::cos(static_cast<float>(cell) * 2 * std::numbers::pi_v<float> / CellCount)) / 2;
}

Outline Arrow(Spot tip, float half, bool down) {
    return down ? Outline{{tip.x - half, tip.y - half}, {tip.x + half, tip.y - half}, tip}
                : Outline{{tip.x - half, tip.y - half}, tip, {tip.x - half, tip.y + half}};
}

/// Dark around the sign, so that it shows on every background.
void FillSign(Canvas& canvas, const Outline& outline) {
    for (const Spot shift : {Spot{-1, 0}, Spot{1, 0}, Spot{0, -1}, Spot{0, 1.5f}}) {
        Outline shadow = outline;
        for (Spot& spot : shadow) {
            spot = {spot.x + shift.x, spot.y + shift.y};
        }
        canvas.Fill(shadow, Ink::Hex(0x10142E, 0.7f));
    }
    canvas.Fill(outline, PaleGold);
}

void PaintClick(Canvas& canvas, Spot middle, int cell) {
    FillSign(canvas, Arrow({middle.x, middle.y + 4 + 4 * Swing(cell)}, 8, true));
}
void PaintLineBreak(Canvas& canvas, Spot middle, int cell) {
    FillSign(canvas, Arrow({middle.x + 3 + 4 * Swing(cell), middle.y}, 7, false));
}
void PaintPageEnd(Canvas& canvas, Spot middle, int cell) {
    canvas.Glow(middle, 9 + 5 * Swing(cell), Ink::Hex(0xFFD98A, 0.9f));
    const float r = 7;
    FillSign(canvas,
             {{middle.x, middle.y - r}, {middle.x + r, middle.y}, {middle.x, middle.y + r}, {middle.x - r, middle.y}});
}
void PaintAuto(Canvas& canvas, Spot middle, int cell) {
    for (int dot = 0; dot < CellCount; ++dot) {
        const float angle = static_cast<float>(dot) * 2 * std::numbers::pi_v<float> / CellCount;
        const float radius = 1.2f + 0.25f * static_cast<float>((dot - cell + 2 * CellCount - 1) % CellCount);
        FillSign(canvas, Oval({middle.x + 9 * std::cos(angle), middle.y + 9 * std::sin(angle)}, radius, radius));
    }
}
void PaintArrows(Canvas& canvas, Spot middle, int cell, int count) {
    const float shift = static_cast<float>(cell % 4) - 1.5f;
    for (int arrow = 0; arrow < count; ++arrow) {
        const float x = middle.x + 8 * (static_cast<float>(arrow) - static_cast<float>(count - 2) / 2) + shift;
        FillSign(canvas, Arrow({x, middle.y}, 7, false));
    }
}
void PaintSkip(Canvas& canvas, Spot middle, int cell) {
    PaintArrows(canvas, middle, cell, 2);
}
void PaintFast(Canvas& canvas, Spot middle, int cell) {
    PaintArrows(canvas, middle, cell, 3);
}
void PaintVoice(Canvas& canvas, Spot middle, int cell) {
    for (int bar = 0; bar < 4; ++bar) {
        const float x = middle.x - 9 + 6 * static_cast<float>(bar);
        const float half = 3 + 7 * Swing(cell + 3 * bar);
        FillSign(canvas, Box(x - 1.5f, middle.y - half, x + 1.5f, middle.y + half));
    }
}

}  // namespace

Picture PaintSkin() {
    Canvas canvas(640, 320);
    PaintPane(canvas, {0, 0}, Ink::Hex(0x2B3670), Ink::Hex(0x141A3C));
    PaintRim(canvas, {Frame, 0});
    PaintNamePlate(canvas, {2 * Frame, 0});
    PaintPane(canvas, {3 * Frame, 0}, Ink::Hex(0x5A6AB0), Ink::Hex(0x232C5C));
    PaintPane(canvas, {4 * Frame, 0}, Ink::Hex(0x5C2030), Ink::Hex(0x240C1A));  // for battles

    using IconPainter = void (*)(Canvas&, Spot, int);
    constexpr IconPainter Icons[] = {PaintClick, PaintLineBreak, PaintPageEnd, PaintAuto,
                                     PaintSkip,  PaintFast,      PaintVoice};
    float top = Frame;
    for (const IconPainter icon : Icons) {
        for (int cell = 0; cell < CellCount; ++cell) {
            icon(canvas, {(static_cast<float>(cell) + 0.5f) * Cell, top + Cell / 2}, cell);
        }
        top += Cell;
    }
    return canvas.Finish();
}

Picture PaintPortrait(const Picture& figure) {
    constexpr std::uint32_t Side = 104, Left = 200 - Side, Top = 60;
    return Picture(Side, Side, [&figure](int x, int y) {
        std::uint32_t sums[4]{};  // of four pixels, colours weighted by their alpha
        for (std::uint32_t i = 0; i < 4; ++i) {
            const D3DCOLOR from = figure.At(Left + 2 * static_cast<std::uint32_t>(x) + i % 2,
                                            Top + 2 * static_cast<std::uint32_t>(y) + i / 2);
            sums[0] += from.Alpha();
            sums[1] += from.Red() * from.Alpha();
            sums[2] += from.Green() * from.Alpha();
            sums[3] += from.Blue() * from.Alpha();
        }
        const auto mean = [&](std::uint32_t sum) { return static_cast<std::uint8_t>(sums[0] ? sum / sums[0] : 0); };
        return D3DCOLOR::Argb(static_cast<std::uint8_t>(sums[0] / 4), mean(sums[1]), mean(sums[2]), mean(sums[3]));
    });
}
