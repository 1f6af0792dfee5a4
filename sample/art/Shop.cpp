// The grocer's at the harbour: shelves up to the ceiling, and the counter before them.
#include <algorithm>

#include "Pictures.h"
#include "Scenery.h"

namespace {

constexpr Ink Deep = Ink::Hex(0x2A1A20), Plank = Ink::Hex(0x8C5E42), Edge = Ink::Hex(0xC08A5C);
constexpr Ink Shine = Ink::Hex(0xFFFFFF, 0.45f);

void PaintBottle(Canvas& canvas, Spot foot, float height, Ink ink) {
    const float half = height * 0.26f, neck = height * 0.09f, shoulder = foot.y - height * 0.62f;
    canvas.Glow({foot.x, foot.y - height * 0.35f}, height * 0.7f, {ink.r, ink.g, ink.b, 0.35f});
    canvas.Fill(RoundBox(foot.x - half, shoulder, foot.x + half, foot.y, half * 0.6f),
                Fade(Mix(ink, Ink::Hex(0xFFFFFF), 0.35f), Mix(ink, Deep, 0.35f), shoulder, foot.y));
    canvas.Fill(Box(foot.x - neck, foot.y - height * 0.9f, foot.x + neck, shoulder + 2), Mix(ink, Deep, 0.2f));
    canvas.Fill(Box(foot.x - neck - 1, foot.y - height, foot.x + neck + 1, foot.y - height * 0.88f), Edge);
    canvas.Fill(RoundBox(foot.x - half * 0.65f, shoulder + 6, foot.x - half * 0.35f, foot.y - 8, 2), Shine);
}

void PaintBox(Canvas& canvas, Spot foot, float height, Ink ink) {
    const float half = height * 0.5f, top = foot.y - height * 0.7f;
    canvas.Fill(RoundBox(foot.x - half, top, foot.x + half, foot.y, 3), Fade(ink, Mix(ink, Deep, 0.5f), top, foot.y));
    canvas.Fill(Box(foot.x - 3, top, foot.x + 3, foot.y), Edge);
    canvas.Fill(Box(foot.x - half, top + height * 0.2f, foot.x + half, top + height * 0.2f + 2), Mix(ink, Deep, 0.6f));
}

void PaintBooks(Canvas& canvas, Spot foot, float height, Ink ink) {
    for (int book = 0; book < 4; ++book) {
        const float left = foot.x - height * 0.5f + height * 0.25f * static_cast<float>(book);
        const float top = foot.y - height * (book % 2 == 0 ? 0.9f : 0.78f);
        const Ink cover = Mix(ink, Plank, static_cast<float>(book) / 5);
        canvas.Fill(Box(left, top, left + height * 0.22f, foot.y), Fade(cover, Mix(cover, Deep, 0.4f), top, foot.y));
        canvas.Fill(Box(left, top + 8, left + height * 0.22f, top + 10), Ink::Hex(0xF0D898, 0.8f));
    }
}

void PaintShelf(Canvas& canvas, float y, Scatter& scatter) {
    constexpr unsigned Inks[] = {0xD8504A, 0x3C9CB4, 0xE0A030, 0x6CB060, 0x9A62B8, 0x4A6AC8};
    constexpr void (*Goods[])(Canvas&, Spot, float, Ink) = {PaintBottle, PaintBottle, PaintBox, PaintBottle,
                                                            PaintBooks};
    canvas.Fill(Box(0, y, 800, y + 34), Fade(Ink::Hex(0x1A0E14, 0.6f), Ink::Hex(0x1A0E14, 0), y, y + 34));
    canvas.Fill(Box(0, y, 800, y + 12), Fade(Edge, Plank, y, y + 12));
    for (float x = 30; x < 800; x += scatter.Next(44, 62)) {
        const auto kind = static_cast<std::size_t>(scatter.Next(0, std::size(Goods)));
        const auto ink = static_cast<std::size_t>(scatter.Next(0, std::size(Inks)));
        Goods[kind](canvas, {x, y}, scatter.Next(46, 66), Ink::Hex(Inks[ink]));
    }
}

/// Its shine lies over all that is behind it.
void PaintHangingLamp(Canvas& canvas, Spot at) {
    canvas.Fill(Stroke({{at.x, 0}, {at.x, at.y - 24}}, 2.5f, 2.5f), Deep);
    canvas.Glow(at, 230, Ink::Hex(0xFFB050, 0.45f));
    canvas.Fill({{at.x - 24, at.y - 10}, {at.x - 8, at.y - 26}, {at.x + 8, at.y - 26}, {at.x + 24, at.y - 10}}, Deep);
    PaintLantern(canvas, {at.x, at.y + 4}, 15);
}

void PaintCounter(Canvas& canvas) {
    constexpr float Top = 492;
    canvas.Fill(Box(0, Top, 800, 600), Fade(Ink::Hex(0x7A4C36), Deep, Top, 600));
    for (float x = 40; x < 800; x += 120) {
        canvas.Fill(RoundBox(x, Top + 32, x + 100, 590, 6), Ink::Hex(0x2A1A20, 0.35f));
    }
    canvas.Fill(Box(0, Top - 6, 800, Top + 14), Fade(Ink::Hex(0xE0AC74), Plank, Top - 6, Top + 14));
    // Scales.
    constexpr Ink Brass = Ink::Hex(0xE8C060);
    canvas.Fill(Stroke({{640, Top - 6}, {640, Top - 84}}, 6, 4), Brass);
    canvas.Fill(Stroke({{590, Top - 74}, {690, Top - 84}}, 3, 3), Brass);
    for (const Spot pan : {Spot{590, Top - 36}, Spot{690, Top - 46}}) {
        canvas.Fill(Stroke({{pan.x - 20, pan.y}, {pan.x, pan.y - 38}, {pan.x + 20, pan.y}}, 1, 1), Brass);
        canvas.Fill(Curve({{pan.x - 24, pan.y}, {pan.x + 24, pan.y}, {pan.x, pan.y + 11}}), Brass);
    }
    canvas.Fill(Oval({640, Top - 5}, 26, 5), Brass);
}

}  // namespace

Picture PaintShop() {
    Canvas canvas(800, 600);
    canvas.Wash(Fade(Ink::Hex(0x5A3A38), Ink::Hex(0x3A2430), 0, 500));
    for (float board = 0; board < 800; board += 64) {
        canvas.Fill(Box(board, 0, board + 2, 500), Ink::Hex(0x1A0E14, 0.4f));
    }
    Scatter scatter(23);
    for (const float y : {132.0f, 252.0f, 372.0f}) {
        PaintShelf(canvas, y, scatter);
    }
    PaintHangingLamp(canvas, {90, 120});
    PaintHangingLamp(canvas, {420, 84});
    PaintHangingLamp(canvas, {730, 130});
    PaintCounter(canvas);
    return canvas.Finish();
}
