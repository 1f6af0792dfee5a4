// Battles: those whom the heroines fight, and the light of a blow. Enemies are as large as figures and look to the
// left.
#include "Pictures.h"
#include "Scenery.h"

namespace {

constexpr Ink Eye = Ink::Hex(0xFFF2C0), Pupil = Ink::Hex(0x2A1420);

void PaintEye(Canvas& canvas, Spot middle, float radius) {
    canvas.Fill(Oval(middle, radius, radius), Eye);
    canvas.Fill(Oval({middle.x - radius * 0.3f, middle.y}, radius * 0.5f, radius * 0.6f), Pupil);
}

}  // namespace

Picture PaintMarshRat() {
    constexpr Ink fur = Ink::Hex(0x8A7A62), dark = Ink::Hex(0x54473A), pink = Ink::Hex(0xE0A39A);
    Canvas canvas(400, 600);
    canvas.Fill(Stroke({{300, 560}, {370, 540}, {380, 470}, {340, 440}}, 14, 4), pink);
    canvas.Fill(Curve({{130, 420}, {220, 360}, {320, 410}, {340, 520}, {300, 590}, {140, 590}, {110, 510}}),
                Fade(fur, dark, 380, 600));
    canvas.Fill(Oval({186, 330}, 30, 34), dark);
    canvas.Fill(Oval({186, 332}, 18, 22), pink);
    canvas.Fill(Curve({{50, 430}, {120, 350}, {200, 350}, {220, 420}, {170, 470}, {80, 460}}),
                Fade(fur, dark, 340, 490));
    canvas.Fill(Oval({52, 432}, 11, 9), pink);
    PaintEye(canvas, {128, 398}, 12);
    for (const float x : {130.0f, 200.0f, 280.0f}) {
        canvas.Fill(Oval({x, 588}, 26, 10), pink);
    }
    return canvas.Finish();
}

Picture PaintTideCrab() {
    constexpr Ink shell = Ink::Hex(0xD0563C), dark = Ink::Hex(0x7E2A2A);
    Canvas canvas(400, 600);
    for (const float x : {90.0f, 130.0f, 270.0f, 310.0f}) {
        canvas.Fill(Stroke({{200, 500}, {x, 520}, {x + (x < 200 ? -34.0f : 34.0f), 594}}, 18, 7), dark);
    }
    for (const float x : {74.0f, 326.0f}) {
        canvas.Fill(Stroke({{200, 480}, {x, 430}, {x, 380}}, 20, 26), shell);
        canvas.Fill(Oval({x, 362}, 40, 32), Fade(shell, dark, 330, 400));
        canvas.Fill(Curve({{x - 4, 320}, {x + 6, 320}, {x, 366}}), Ink::Hex(0x2A1420));
    }
    canvas.Fill(Oval({200, 490}, 124, 76), Fade(shell, dark, 420, 570));
    PaintEye(canvas, {166, 424}, 15);
    PaintEye(canvas, {226, 424}, 15);
    return canvas.Finish();
}

Picture PaintWisp() {
    Canvas canvas(400, 600);
    canvas.Glow({200, 400}, 180, Ink::Hex(0x66C8FF, 0.6f));
    canvas.Fill(Curve({{200, 250}, {262, 370}, {258, 450}, {200, 490}, {142, 450}, {138, 370}}),
                Fade(Ink::Hex(0xE8FBFF), Ink::Hex(0x5AA0F0), 250, 490));
    PaintEye(canvas, {176, 410}, 13);
    PaintEye(canvas, {220, 410}, 13);
    return canvas.Finish();
}

Picture PaintDrownedGuard() {
    constexpr Ink steel = Ink::Hex(0x9FB0B8), rust = Ink::Hex(0x5C5A58), weed = Ink::Hex(0x3E7A5A);
    Canvas canvas(400, 600);
    canvas.Fill(Stroke({{86, 590}, {86, 150}}, 12, 10), rust);
    canvas.Fill(Curve({{86, 90}, {108, 160}, {86, 176}, {64, 160}}), steel);
    canvas.Fill(Curve({{130, 310}, {270, 310}, {300, 440}, {290, 598}, {110, 598}, {100, 440}}),
                Fade(steel, rust, 300, 600));
    canvas.Fill(Stroke({{140, 340}, {96, 400}, {92, 440}}, 44, 26), Fade(steel, rust, 330, 450));
    canvas.Fill(Curve({{140, 200}, {200, 160}, {260, 200}, {262, 290}, {200, 322}, {138, 290}}),
                Fade(steel, rust, 170, 320));
    canvas.Fill(RoundBox(146, 236, 240, 256, 8), Ink::Hex(0x141A22));
    canvas.Glow({172, 246}, 14, Ink::Hex(0x9CFFD0, 0.9f));
    canvas.Glow({212, 246}, 14, Ink::Hex(0x9CFFD0, 0.9f));
    canvas.Fill(Stroke({{240, 180}, {268, 300}, {250, 420}}, 14, 5), weed);
    canvas.Fill(Stroke({{150, 320}, {170, 420}, {150, 520}}, 12, 4), weed);
    return canvas.Finish();
}

Picture PaintBlow() {
    Canvas canvas(256, 256);
    canvas.Glow({128, 128}, 120, Ink::Hex(0xFFD890, 0.9f));
    for (const Spot end : {Spot{20, 60}, Spot{236, 84}, Spot{70, 236}, Spot{200, 226}, Spot{120, 10}}) {
        canvas.Fill(Stroke({{128, 128}, end}, 26, 2), Ink::Hex(0xFFFBE8, 0.9f));
    }
    return canvas.Finish();
}

Picture PaintCutInBand() {
    Canvas canvas(512, 256);
    canvas.Fill(Box(0, 4, 512, 252), Fade(Ink::Hex(0x28306A, 0.95f), Ink::Hex(0x0C1030, 0.95f), 0, 256));
    Scatter scatter(11);
    for (int streak = 0; streak < 40; ++streak) {
        const float y = scatter.Next(16, 240), left = scatter.Next(-60, 420), length = scatter.Next(60, 240);
        canvas.Fill(Stroke({{left, y}, {left + length, y}}, 1, scatter.Next(2, 6)), Ink::Hex(0xFFE0A0, 0.35f));
    }
    for (const float y : {4.0f, 244.0f}) {
        canvas.Fill(Box(0, y, 512, y + 8), Ink::Hex(0xE8C07A));
    }
    return canvas.Finish();
}

Picture PaintTargetMarker(bool isRight) {
    Canvas canvas(256, 256);
    canvas.Fill(Curve({{40, 128}, {120, 60}, {120, 100}, {216, 100}, {216, 156}, {120, 156}, {120, 196}}),
                Fade(Ink::Hex(0xFFE08A), Ink::Hex(0xC05030), 60, 196));
    if (isRight) {
        canvas.Mirror();
    }
    return canvas.Finish();
}
