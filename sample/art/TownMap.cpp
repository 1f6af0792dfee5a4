// The coast of the story from above, by day and on its foggy night, and the island of its maps in space.
#include <algorithm>
#include <cmath>

#include "Pictures.h"
#include "Scenery.h"

namespace {

const std::vector<Spot> Coast{{-60, -60}, {350, -60}, {385, 50},  {425, 112}, {505, 112}, {545, 165},
                              {505, 218}, {428, 232}, {398, 290}, {425, 350}, {452, 400}, {405, 452},
                              {385, 505}, {300, 540}, {185, 548}, {90, 660},  {-60, 660}};

/// The land lies at the left: this is its outline further out or, below 0, further in.
Outline Shore(float distance) {
    std::vector<Spot> line = Coast;
    for (Spot& at : line) {
        at = {at.x + distance, at.y + distance * 0.7f};
    }
    return Curve(line);
}

void PaintSea(Canvas& canvas) {
    canvas.Wash([](Spot at) { return Mix(Ink::Hex(0x4E9CBC), Ink::Hex(0x1E4A7C), (at.x + at.y) / 1400); });
    for (const float distance : {74.0f, 52.0f, 34.0f, 18.0f}) {
        canvas.Fill(Shore(distance), Ink::Hex(0x8FE0D8, 0.2f));
    }
    canvas.Fill(Shore(9), Ink::Hex(0xF4FFFA, 0.75f));
    Scatter scatter(31);
    for (int wave = 0; wave < 120; ++wave) {
        const Spot at{scatter.Next(440, 800), scatter.Next(0, 600)};
        const float length = scatter.Next(6, 16);
        canvas.Fill(Stroke({{at.x - length, at.y}, {at.x, at.y - 3}, {at.x + length, at.y}}, 0.6f, 1.8f),
                    Ink::Hex(0xD8F4F0, 0.4f));
    }
}

void PaintRoad(Canvas& canvas, const std::vector<Spot>& way, float width) {
    canvas.Fill(Stroke(way, width + 3, width + 2), Ink::Hex(0x7C9460, 0.7f));
    canvas.Fill(Stroke(way, width, width - 1), Ink::Hex(0xF0DCAC));
}

void PaintFields(Canvas& canvas) {
    constexpr unsigned Crops[] = {0xD8C46A, 0x9CC060, 0xC8B058, 0x84B468};
    for (int field = 0; field < 4; ++field) {
        const float left = 18 + 56 * static_cast<float>(field % 2), top = 440 + 40 * static_cast<float>(field / 2);
        canvas.Fill({{left + 8, top}, {left + 58, top - 6}, {left + 52, top + 28}, {left, top + 34}},
                    Ink::Hex(Crops[field], 0.8f));
        for (float row = 6; row < 30; row += 7) {
            canvas.Fill(Stroke({{left + 8 - row / 4, top + row}, {left + 56 - row / 4, top + row - 6}}, 1.2f, 1.2f),
                        Ink::Hex(0x5A7A3A, 0.45f));
        }
    }
}

void PaintLand(Canvas& canvas) {
    canvas.Fill(Shore(0), Ink::Hex(0xF4E2B4));
    canvas.Fill(Shore(-9), Ink::Hex(0xB08A62));  // a low cliff
    canvas.Fill(Shore(-16), Fade(Ink::Hex(0x9CCB80), Ink::Hex(0x649C68), 0, 600));
    Scatter scatter(12);
    for (int hill = 0; hill < 26; ++hill) {
        const Spot at{scatter.Next(-20, 330), scatter.Next(60, 520)};
        canvas.Glow(at, scatter.Next(40, 90), hill % 2 == 0 ? Ink::Hex(0xC4E090, 0.35f) : Ink::Hex(0x3E7A58, 0.3f));
    }
    PaintRoad(canvas, {{-10, 372}, {90, 352}, {190, 372}, {290, 390}, {420, 396}}, 10);
    PaintRoad(canvas, {{190, 372}, {220, 290}, {310, 225}, {400, 190}, {470, 178}}, 8);
    PaintRoad(canvas, {{90, 352}, {108, 330}, {112, 318}}, 6);
    PaintFields(canvas);
}

void PaintFir(Canvas& canvas, Spot foot, float size) {
    canvas.Fill(Oval({foot.x + size * 0.4f, foot.y}, size * 0.9f, size * 0.3f), Ink::Hex(0x1E4038, 0.4f));
    for (const float level : {0.0f, 0.6f, 1.2f}) {
        const float half = size * (0.8f - level * 0.3f), base = foot.y - size * level;
        canvas.Fill({{foot.x - half, base}, {foot.x, base - size * 1.1f}, {foot.x + half, base}}, [=](Spot at) {
            return Mix(Ink::Hex(0x5C9C6C), Ink::Hex(0x28584A), std::clamp((at.x - foot.x) / half + 0.5f, 0.0f, 1.0f));
        });
    }
}

void PaintBush(Canvas& canvas, Spot foot, float size) {
    canvas.Fill(Oval({foot.x + size * 0.4f, foot.y}, size, size * 0.35f), Ink::Hex(0x1E4038, 0.35f));
    canvas.Fill(Oval({foot.x, foot.y - size * 0.7f}, size * 0.85f, size * 0.8f), Ink::Hex(0x4A8A54));
    canvas.Fill(Oval({foot.x - size * 0.25f, foot.y - size * 0.95f}, size * 0.45f, size * 0.4f), Ink::Hex(0x86BC6C));
}

/// From behind to the front.
void PaintTrees(Canvas& canvas) {
    Scatter scatter(8);
    for (float y = 120; y < 312; y += 3.2f) {
        const float depth = (y - 120) / 192;
        const float size = scatter.Next(9, 14);
        PaintFir(canvas, {scatter.Next(-6, 205 - 90 * depth), y}, size);
    }
    for (const Spot at : {Spot{250, 190},
                          {268, 262},
                          {352, 176},
                          {330, 262},
                          {372, 250},
                          {150, 425},
                          {166, 516},
                          {226, 520},
                          {40, 402},
                          {300, 330},
                          {402, 130},
                          {524, 190}}) {
        PaintBush(canvas, at, 9);
    }
}

/// Its gable is at the left, its roof slopes to us.
void PaintHouse(Canvas& canvas, Spot at, float size, Ink roof) {
    constexpr Ink Wall = Ink::Hex(0xFBEBCB), Shade = Ink::Hex(0xD8BC9C), Wood = Ink::Hex(0x6A4A44);
    const float width = size, length = size * 1.5f, eaves = at.y - size * 0.8f, ridge = at.y - size * 1.55f;
    canvas.Fill(Oval({at.x + size * 0.5f, at.y}, size * 1.7f, size * 0.3f), Ink::Hex(0x1E4038, 0.35f));
    canvas.Fill({{at.x - width, at.y}, {at.x - width, eaves}, {at.x - width / 2, ridge}, {at.x, eaves}, {at.x, at.y}},
                Wall);
    canvas.Fill(Box(at.x, eaves, at.x + length, at.y), Shade);
    canvas.Fill({{at.x - width / 2 - 1, ridge - 1},
                 {at.x + length - width / 2, ridge - 1},
                 {at.x + length + 1, eaves + 2},
                 {at.x, eaves + 2}},
                Fade(Mix(roof, Ink::Hex(0xFFFFFF), 0.2f), roof, ridge, eaves));
    canvas.Fill(Stroke({{at.x - width - 1, eaves + 1}, {at.x - width / 2, ridge - 1}}, 2, 2), Mix(roof, Wood, 0.4f));
    canvas.Fill(Box(at.x - width * 0.65f, at.y - size * 0.5f, at.x - width * 0.35f, at.y), Wood);
}

Spot WindowOf(Spot house, float size) {
    return {house.x + size * 0.75f, house.y - size * 0.35f};
}

void PaintStall(Canvas& canvas, Spot at, Ink ink) {
    canvas.Fill(Box(at.x - 9, at.y - 7, at.x + 9, at.y), Ink::Hex(0x8A5A3C));
    for (int stripe = 0; stripe < 6; ++stripe) {
        const float left = at.x - 12 + 4 * static_cast<float>(stripe);
        canvas.Fill({{left + 1, at.y - 16}, {left + 4, at.y - 16}, {left + 4, at.y - 7}, {left, at.y - 7}},
                    stripe % 2 == 0 ? ink : Ink::Hex(0xFFF6E0));
    }
}

void PaintPier(Canvas& canvas) {
    constexpr Ink Wood = Ink::Hex(0x9A7450), Post = Ink::Hex(0x5A4030);
    canvas.Fill(Stroke({{428, 408}, {530, 440}}, 15, 15), Ink::Hex(0x143458, 0.4f));
    canvas.Fill(Stroke({{424, 400}, {528, 432}}, 13, 13), Wood);
    for (float share = 0; share <= 1; share += 0.125f) {
        const Spot at{430 + 96 * share, 402 + 30 * share};
        canvas.Fill(Stroke({{at.x + 2, at.y - 6}, {at.x - 2, at.y + 6}}, 1.2f, 1.2f), Post);
        canvas.Fill(Box(at.x - 4, at.y + 4, at.x - 1, at.y + 12), Post);
    }
}

void PaintBoat(Canvas& canvas, Spot at, float size) {
    canvas.Fill(Oval({at.x, at.y + size * 0.2f}, size * 1.2f, size * 0.25f), Ink::Hex(0x143458, 0.35f));
    canvas.Fill(Curve({{at.x - size, at.y - size * 0.3f},
                       {at.x, at.y - size * 0.15f},
                       {at.x + size, at.y - size * 0.35f},
                       {at.x + size * 0.5f, at.y + size * 0.2f},
                       {at.x - size * 0.6f, at.y + size * 0.2f}}),
                Ink::Hex(0xB4584A));
    canvas.Fill({{at.x, at.y - size * 1.6f}, {at.x + size * 0.8f, at.y - size * 0.35f}, {at.x, at.y - size * 0.3f}},
                Ink::Hex(0xFFF6E0));
}

struct House {
    Spot at;
    float size;
};

std::vector<House> PlaceHouses() {
    std::vector<House> houses{{{104, 322}, 15}};  // the keeper's
    Scatter scatter(5);
    for (int row = 0; row < 4; ++row) {
        const float top = (row == 0 ? 366.0f : 386.0f) + 34 * static_cast<float>(row);  // the road lies between
        for (float x = row < 2 ? 236.0f : 200.0f; x < 380; x += 44) {
            const bool isSquare = row == 2 && x > 210 && x < 310;  // the market has its place there
            if (!isSquare) {
                houses.push_back({{x + scatter.Next(-5, 5), top + scatter.Next(-5, 5)}, scatter.Next(11, 13)});
            }
        }
    }
    return houses;
}

/// Over the painted day: every second house has a light in its window, and the sea is full of fog.
void PaintFoggyNight(Canvas& canvas, const std::vector<House>& houses) {
    canvas.Fill(Box(0, 0, 800, 600), Fade(Ink::Hex(0x0E1650, 0.76f), Ink::Hex(0x1A2870, 0.64f), 0, 600));
    const auto light = [&](Spot at, float reach) {
        canvas.Glow(at, reach, Ink::Hex(0xFFB860, 0.55f));
        canvas.Fill(Box(at.x - 2.5f, at.y - 2.5f, at.x + 2.5f, at.y + 2.5f), Ink::Hex(0xFFE9A8));
    };
    for (std::size_t house = 0; house < houses.size(); house += 2) {
        light(WindowOf(houses[house].at, houses[house].size), 30);
    }
    for (const Spot lamp : {Spot{258, 436}, {292, 434}, {430, 396}, {524, 426}}) {
        light(lamp, 42);
    }
    Scatter scatter(7);
    for (int bank = 0; bank < 16; ++bank) {
        const Spot at{scatter.Next(430, 830), scatter.Next(60, 600)};
        canvas.Glow(at, scatter.Next(90, 190), Ink::Hex(0xA8B8E0, 0.24f));
    }
}

}  // namespace

Picture PaintTownMap(TownHour hour) {
    const bool isNight = hour == TownHour::FoggyNight;
    Canvas canvas(800, 600);
    PaintSea(canvas);
    PaintLand(canvas);
    PaintTrees(canvas);
    PaintPier(canvas);
    constexpr unsigned Roofs[] = {0xD0643C, 0xB4486A, 0x4A6AA8};
    const std::vector<House> houses = PlaceHouses();
    for (std::size_t house = 0; house < houses.size(); ++house) {
        PaintHouse(canvas, houses[house].at, houses[house].size, Ink::Hex(Roofs[house % std::size(Roofs)]));
    }
    PaintStall(canvas, {246, 452}, Ink::Hex(0xD8504A));
    PaintStall(canvas, {274, 460}, Ink::Hex(0x3C8CB4));
    PaintStall(canvas, {302, 450}, Ink::Hex(0xE0A030));
    PaintBoat(canvas, {484, 388}, 12);
    PaintBoat(canvas, {560, 412}, 10);
    PaintLighthouse(canvas, {478, 180}, 96, isNight ? Beam::Dark : Beam::Lit, Ink::Hex(0x1B2038, 0));
    if (isNight) {
        PaintFoggyNight(canvas, houses);
    } else {
        PaintShip(canvas, {650, 440}, 84, Ink::Hex(0x6E4A34), Ink::Hex(0xFFF6DC));
    }
    return canvas.Finish();
}

Picture PaintIsland() {
    constexpr float Middle = 512;
    const auto shore = [](float distance) {
        std::vector<Spot> line;
        for (float angle = 0; angle < 6.28f; angle += 0.2f) {
            const float radius =
                310 + distance + 34 * std::sin(2 * angle + 1) + 20 * std::sin(3 * angle) + 9 * std::sin(7 * angle + 2);
            line.push_back({Middle + 1.2f * radius * std::cos(angle), Middle + radius * std::sin(angle)});
        }
        return Curve(line);
    };
    Canvas canvas(1024, 1024);
    for (const float distance : {96.0f, 74.0f, 54.0f, 36.0f}) {
        canvas.Fill(shore(distance), Ink::Hex(0x7CD8D8, 0.2f));
    }
    canvas.Fill(shore(16), Ink::Hex(0xF4FFFA, 0.75f));
    canvas.Fill(shore(0), Ink::Hex(0xF4E2B4));
    canvas.Fill(shore(-56), Ink::Hex(0xB08A62));
    canvas.Fill(shore(-66), Fade(Ink::Hex(0x649C68), Ink::Hex(0x9CCB80), 200, 800));
    Scatter scatter(12);
    for (int hill = 0; hill < 22; ++hill) {
        const Spot at{scatter.Next(260, 760), scatter.Next(330, 690)};
        canvas.Glow(at, scatter.Next(40, 80), hill % 2 == 0 ? Ink::Hex(0xC4E090, 0.35f) : Ink::Hex(0x3E7A58, 0.3f));
    }
    PaintRoad(canvas, {{330, 800}, {350, 690}, {430, 610}, {520, 560}, {530, 470}}, 20);
    PaintRoad(canvas, {{430, 610}, {560, 650}, {680, 640}}, 15);
    return canvas.Finish();
}

Picture PaintFirs() {
    Canvas canvas(256, 256);
    PaintFir(canvas, {162, 214}, 58);
    PaintFir(canvas, {68, 224}, 64);
    PaintFir(canvas, {118, 240}, 74);
    return canvas.Finish();
}

Picture PaintSmallHouse() {
    Canvas canvas(256, 256);
    PaintHouse(canvas, {98, 230}, 68, Ink::Hex(0xD0643C));
    return canvas.Finish();
}

Picture PaintSmallShip() {
    Canvas canvas(256, 256);
    PaintShip(canvas, {124, 244}, 220, Ink::Hex(0x6E4A34), Ink::Hex(0xFFF6DC));
    return canvas.Finish();
}
