// The other places of the story.
#include <algorithm>
#include <cmath>

#include "Pictures.h"
#include "Scenery.h"

namespace {

/// Boards that run away from us.
void PaintFloor(Canvas& canvas, const Shade& shade) {
    canvas.Fill(Curve({{-80, 520}, {400, 456}, {880, 520}, {880, 680}, {-80, 680}}), shade);
    for (int board = -9; board <= 9; ++board) {
        const float near = 400 + static_cast<float>(board) * 110;
        const float far = 400 + static_cast<float>(board) * 52;
        canvas.Fill({{far, 470}, {far + 1.5f, 470}, {near + 3, 600}, {near, 600}}, Ink::Hex(0x140C14, 0.6f));
    }
}

void PaintGreatLamp(Canvas& canvas, bool isLit) {
    if (isLit) {
        canvas.Glow({400, 300}, 420, Ink::Hex(0xFFD98A, 0.75f));
        canvas.Glow({400, 300}, 190, Ink::Hex(0xFFF4CF, 0.9f));
    }
    canvas.Fill(RoundBox(330, 206, 470, 396, 60), isLit ? Fade(Ink::Hex(0xFFF6D8), Ink::Hex(0xF0B860), 206, 396)
                                                        : Fade(Ink::Hex(0x5A6A9C), Ink::Hex(0x2A3260), 206, 396));
    for (float ring = 224; ring < 390; ring += 15) {
        canvas.Fill(Stroke({{334, ring + 4}, {400, ring + 12}, {466, ring + 4}}, 2.4f, 2.4f),
                    isLit ? Ink::Hex(0xB0783A, 0.55f) : Ink::Hex(0xA8B6E0, 0.35f));
    }
    if (isLit) {
        canvas.Fill(Oval({400, 300}, 22, 34), Ink::Hex(0xFFFFFF, 0.9f));
    } else {
        canvas.Fill(Stroke({{352, 232}, {346, 290}, {352, 352}}, 7, 4), Ink::Hex(0xD4DEFF, 0.35f));
        canvas.Fill(Stroke({{400, 334}, {399, 316}, {403, 304}}, 4, 2.5f), Ink::Hex(0x141830));
    }
    canvas.Fill({{318, 206}, {400, 166}, {482, 206}}, Ink::Hex(0x3B2A30));
}

/// Seen from inside, with the night around it.
Picture DrawLampRoom(bool isLit) {
    Canvas canvas(800, 600);
    canvas.Wash(Fade(Ink::Hex(0x0B1030), Ink::Hex(0x2C3C78), 0, 420));
    PaintStars(canvas, 23, isLit ? 320 : 90, 400);
    PaintMoon(canvas, {690, 118}, 38);
    canvas.Fill(Ridge(420, 46, 2.2f), Ink::Hex(0x151C42));
    canvas.Fill(Box(0, 418, 800, 600), Fade(Ink::Hex(0x24336C), Ink::Hex(0x0B1030), 418, 560));
    if (!isLit) {
        PaintFog(canvas, 3, 200, 470, Ink::Hex(0x98A6CC, 0.3f));
    }
    canvas.Fill(Box(0, 246, 800, 254), Ink::Hex(0x33242A, 0.85f));
    PaintGreatLamp(canvas, isLit);

    // Window bars, ceiling and floor of the round room.
    const Ink wood = isLit ? Ink::Hex(0x7A563F) : Ink::Hex(0x3E3546), dark = Ink::Hex(0x241A26);
    for (const float x : {26.0f, 178.0f, 622.0f, 774.0f}) {
        canvas.Fill(Box(x - 8, 0, x + 8, 500),
                    [=](Spot at) { return Mix(wood, dark, std::clamp(std::abs(at.x - x) / 8, 0.0f, 1.0f)); });
    }
    canvas.Fill(Curve({{-60, -40}, {860, -40}, {860, 70}, {400, 34}, {-60, 70}}),
                Fade(Ink::Hex(0x1A1420), isLit ? Ink::Hex(0x4A3434) : Ink::Hex(0x2A2436), 0, 70));
    PaintFloor(canvas, [isLit](Spot at) {
        const float light = std::clamp(1 - std::hypot((at.x - 400) / 420, (at.y - 470) / 150), 0.0f, 1.0f);
        return isLit ? Mix(Ink::Hex(0x22161E), Ink::Hex(0xC08848), light)
                     : Mix(Ink::Hex(0x17131F), Ink::Hex(0x3B3A58), light);
    });
    canvas.Fill({{322, 396}, {478, 396}, {500, 480}, {300, 480}},
                Fade(isLit ? Ink::Hex(0x7C5843) : Ink::Hex(0x443A4C), Ink::Hex(0x2A1D24), 396, 480));
    return canvas.Finish();
}

void PaintGrass(Canvas& canvas, Scatter& scatter, const std::function<float(float)>& groundAt, Ink ink) {
    for (float x = -10; x < 810; x += 5) {
        const float height = scatter.Next(8, 24), lean = scatter.Next(-7, 12);
        const float y = groundAt(x);
        canvas.Fill({{x, y + 4}, {x + lean, y - height}, {x + 5, y + 4}}, ink);
    }
}

/// Bricks around a fire, and what it lights.
void PaintFireplace(Canvas& canvas) {
    canvas.Fill(Box(44, 190, 262, 476), Fade(Ink::Hex(0x8A5A4A), Ink::Hex(0x4A2E30), 190, 476));
    for (float row = 196; row < 470; row += 20) {
        const float shift = static_cast<int>(row / 20) % 2 == 0 ? 0.0f : 22.0f;
        canvas.Fill(Box(44, row, 262, row + 2), Ink::Hex(0x2E1C22, 0.5f));
        for (float column = 66 + shift; column < 262; column += 44) {
            canvas.Fill(Box(column, row, column + 2, row + 20), Ink::Hex(0x2E1C22, 0.5f));
        }
    }
    canvas.Fill(Box(28, 174, 278, 194), Fade(Ink::Hex(0xA87A52), Ink::Hex(0x5E3E30), 174, 194));
    canvas.Fill(Curve({{86, 476}, {86, 320}, {152, 284}, {220, 320}, {220, 476}}), Ink::Hex(0x160C12));
    canvas.Glow({153, 430}, 330, Ink::Hex(0xFF9A48, 0.6f));
    canvas.Fill(Curve({{112, 470}, {106, 424}, {130, 392}, {140, 356}, {162, 398}, {182, 380}, {198, 430}, {190, 470}}),
                Fade(Ink::Hex(0xFF8A3C), Ink::Hex(0xFFC060), 356, 470));
    canvas.Fill(Curve({{130, 470}, {128, 436}, {150, 402}, {172, 438}, {172, 470}}), Ink::Hex(0xFFF0B0));
    canvas.Fill(Stroke({{100, 464}, {206, 468}}, 13, 11), Ink::Hex(0x4A2C24));
    canvas.Fill(Box(34, 472, 272, 494), Fade(Ink::Hex(0x9A6A58), Ink::Hex(0x5A3A38), 472, 494));
}

/// The lighthouse stands in it, dark.
void PaintWindow(Canvas& canvas) {
    canvas.Fill(Box(420, 104, 632, 300), Ink::Hex(0x6E4A38));
    canvas.Fill(Box(432, 116, 620, 288), Fade(Ink::Hex(0x141C44), Ink::Hex(0x44548A), 116, 288));
    canvas.Fill(Curve({{520, 290}, {548, 262}, {600, 252}, {640, 262}, {640, 300}}), Ink::Hex(0x1C2346));
    PaintLighthouse(canvas, {586, 258}, 74, Beam::Dark, Ink::Hex(0x1C2350, 0.6f));
    canvas.Fill(Box(620, 104, 640, 300), Ink::Hex(0x6E4A38));
    canvas.Fill(Box(432, 288, 620, 300), Ink::Hex(0x6E4A38));
    canvas.Fill(Box(523, 116, 529, 288), Ink::Hex(0x6E4A38));
    canvas.Fill(Box(432, 198, 620, 204), Ink::Hex(0x6E4A38));
    canvas.Fill(Box(412, 300, 648, 312), Ink::Hex(0x9A6E50));
    for (const float side : {0.0f, 1.0f}) {
        const float x = side == 0 ? 404.0f : 656.0f, in = side == 0 ? 52.0f : -52.0f;
        canvas.Fill(Curve({{x, 92}, {x + in, 92}, {x + in * 0.9f, 190}, {x + in * 0.3f, 296}, {x, 300}}),
                    Fade(Ink::Hex(0xB85E5A), Ink::Hex(0x7C3846), 92, 300));
    }
}

/// A year in each volume.
void PaintLogBooks(Canvas& canvas) {
    constexpr Ink Backs[] = {Ink::Hex(0x7A3B44), Ink::Hex(0x35567A), Ink::Hex(0x5C6A3E), Ink::Hex(0x8A6436)};
    Scatter scatter(9);
    for (const float shelf : {190.0f, 268.0f, 346.0f}) {
        int book = 0;
        for (float x = 690; x < 786; ++book) {
            const float width = scatter.Next(9, 15), height = scatter.Next(48, 62);
            canvas.Fill(Box(x, shelf - height, x + width - 1.5f, shelf),
                        Fade(Backs[(book + static_cast<int>(shelf)) % 4], Ink::Hex(0x2A1A22), shelf - 60, shelf + 60));
            canvas.Fill(Box(x + 2, shelf - height + 9, x + width - 3.5f, shelf - height + 12), Ink::Hex(0xE8C07A));
            x += width;
        }
        canvas.Fill(Box(676, shelf, 800, shelf + 9), Ink::Hex(0x8A5F42));
    }
}

}  // namespace

Picture PaintLampRoom() {
    return DrawLampRoom(true);
}

Picture PaintDarkLampRoom() {
    return DrawLampRoom(false);
}

Picture PaintCliffPath() {
    Canvas canvas(800, 600);
    canvas.Wash(Fade(Ink::Hex(0x0C1233), Ink::Hex(0x46568C), 0, 430));
    PaintStars(canvas, 12, 110, 260);
    PaintMoon(canvas, {210, 120}, 34);
    canvas.Fill(Ridge(404, 40, 4.1f), Ink::Hex(0x243060));
    canvas.Fill(Box(0, 402, 800, 600), Fade(Ink::Hex(0x3C4E86), Ink::Hex(0x0E1538), 402, 560));
    PaintFog(canvas, 5, 330, 470, Ink::Hex(0xA8B4D4, 0.3f));

    canvas.Fill(Curve({{330, 640}, {400, 480}, {470, 410}, {560, 330}, {660, 296}, {860, 280}, {900, 660}}),
                Fade(Ink::Hex(0x35406E), Ink::Hex(0x151A38), 290, 560));
    PaintLighthouse(canvas, {668, 304}, 214, Beam::Dark, Ink::Hex(0x18204A, 0.6f));

    // The way up, with its fence along the edge.
    canvas.Fill(Curve({{250, 640},
                       {430, 520},
                       {540, 430},
                       {618, 350},
                       {650, 304},
                       {690, 304},
                       {690, 380},
                       {690, 480},
                       {740, 640}}),
                Fade(Ink::Hex(0x7C7C9C), Ink::Hex(0x5C5470), 300, 600));
    const auto groundAt = [](float x) {
        return 560 + 26 * std::sin(x * 0.009f + 1) - (x > 520 ? (x - 520) * 0.12f : 0);
    };
    constexpr Spot Posts[] = {{236, 592}, {336, 530}, {416, 472}, {482, 420}, {536, 374}, {580, 336}};
    std::vector<Spot> rail;
    float size = 1;
    for (const Spot post : Posts) {
        canvas.Fill(Box(post.x - 5 * size, post.y - 74 * size, post.x + 5 * size, post.y), Ink::Hex(0x20223F));
        rail.push_back({post.x, post.y - 58 * size});
        size *= 0.8f;
    }
    canvas.Fill(Stroke(rail, 7, 2), Ink::Hex(0x20223F));

    std::vector<Spot> bank{{-60, 660}};
    for (float x = -40; x <= 860; x += 50) {
        bank.push_back({x, groundAt(x)});
    }
    bank.push_back({880, 660});
    Scatter scatter(4);
    PaintGrass(canvas, scatter, groundAt, Ink::Hex(0x11162F));
    canvas.Fill(bank, Ink::Hex(0x11162F));
    return canvas.Finish();
}

Picture PaintCottage() {
    Canvas canvas(800, 600);
    canvas.Wash(Fade(Ink::Hex(0x6E4C40), Ink::Hex(0x4A3034), 0, 480));
    for (float board = 0; board < 800; board += 50) {
        canvas.Fill(Box(board, 0, board + 2, 480), Ink::Hex(0x2A1A20, 0.4f));
    }
    PaintWindow(canvas);
    PaintLogBooks(canvas);
    PaintFloor(canvas, Fade(Ink::Hex(0x7A5240), Ink::Hex(0x2E1C22), 456, 600));
    PaintFireplace(canvas);
    canvas.Fill(Box(0, 0, 800, 34), Fade(Ink::Hex(0x2A1A20), Ink::Hex(0x4E3430), 0, 34));
    for (const float beam : {120.0f, 360.0f, 600.0f}) {
        canvas.Fill({{beam, 0}, {beam + 44, 0}, {beam + 38, 52}, {beam + 6, 52}}, Ink::Hex(0x3A2428));
    }

    canvas.Fill(Curve({{420, 470}, {540, 456}, {660, 470}, {640, 494}, {540, 504}, {440, 494}}),
                Fade(Ink::Hex(0xB4825A), Ink::Hex(0x6E4636), 456, 504));
    canvas.Fill(Box(528, 500, 552, 588), Fade(Ink::Hex(0x6E4636), Ink::Hex(0x2E1C22), 500, 588));
    canvas.Fill({{576, 462}, {626, 456}, {640, 470}, {590, 477}}, Ink::Hex(0xF4E4C4));
    canvas.Fill(Stroke({{606, 459}, {614, 473}}, 1.5f, 1.5f), Ink::Hex(0x8A6436));
    PaintLantern(canvas, {478, 444}, 15);
    return canvas.Finish();
}

Picture PaintVeil() {
    Canvas canvas(400, 300);
    canvas.Wash(Flat(Ink::Hex(0xFFFFFF)));
    return canvas.Finish();
}
