// What the corridors of the dungeon's four places look like. Each picture covers one wall, floor or ceiling of a cell.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "Pictures.h"
#include "Scenery.h"
#include "Surface.h"

namespace {

constexpr int Edge = 512;
constexpr float Size = Edge;

/// Walls lie in the shade near the floor and the ceiling.
void ShadeWall(Canvas& canvas) {
    canvas.Fill(Box(0, 0, Size, Size), [](Spot spot) {
        const float toEdge = std::min(spot.y, Size - spot.y) / Size;
        return Ink::Hex(0x060814, 0.55f * std::exp(-toEdge * 14));
    });
}

/// Round, in the strip that the corners of cells are covered with.
void PaintPillar(Canvas& canvas, Ink dark, Ink light) {
    constexpr float Width = 0.07f * Size;
    canvas.Fill(Box(0, 0, Width, Size),
                [=](Spot spot) { return Mix(dark, light, std::sin(spot.x / Width * std::numbers::pi_v<float>)); });
    for (const float y : {0.0f, Size - 34}) {
        canvas.Fill(Box(0, y, Width, y + 34), Ink{light.r, light.g, light.b, 0.35f});
        canvas.Fill(Box(0, y == 0 ? 32 : y, Width, y == 0 ? 36 : y + 4), dark);
    }
}

Canvas Start(const Surface& surface) {
    Canvas canvas(Edge, Edge);
    const RECT whole{0, 0, Edge, Edge};
    canvas.Paste(PaintSurface(Edge, surface), whole, whole);
    return canvas;
}

// The sea cave: layers of wet rock.

/// Floors are worn smooth.
Surface Rock(Ink low, Ink high, unsigned seed, bool isWorn) {
    const auto height = [=](Spot at) {
        const float rough = Rough(at, isWorn ? 16 : 9, seed);
        if (isWorn) {
            return rough;
        }
        const float bend = 0.2f * Rough(at, 3, seed + 9);
        const float layer = (at.y + bend) * 7;
        const float ledge = layer - std::floor(layer);
        const float crack = std::min(1.0f, std::abs(Rough({at.x + bend, at.y}, 3, seed + 20) - 0.5f) * 14);
        return 0.55f * rough + 0.3f * (ledge * ledge * Hills(at, 6, seed + 3) + crack);
    };
    return {height,
            [=](Spot at, float rise) { return Mix(low, high, rise * 0.75f + 0.35f * Hills(at, 7, seed + 5) - 0.1f); },
            isWorn ? 0.9f : 1.5f};
}

/// Small lights that grow in the rock.
void PaintGlowCaps(Canvas& canvas) {
    Scatter scatter(7);
    for (int i = 0; i < 9; ++i) {
        const Spot at{256 + scatter.Next(-74, 74), 250 + scatter.Next(-46, 60)};
        const float size = scatter.Next(9, 24);
        canvas.Glow(at, size * 3.4f, Ink::Hex(0x5CF0E0, 0.35f));
        canvas.Fill(Stroke({{at.x, at.y + size * 1.3f}, {at.x + 2, at.y}}, size * 0.3f, size * 0.22f),
                    Ink::Hex(0xB8E8E0));
        canvas.Fill(Oval(at, size, size * 0.55f),
                    Fade(Ink::Hex(0xE8FFFA), Ink::Hex(0x3CC8C4), at.y - size, at.y + size));
    }
}

void PaintShells(Canvas& canvas) {
    Scatter scatter(21);
    for (int i = 0; i < 26; ++i) {
        const Spot at{scatter.Next(70, 440), 480 - scatter.Next(0, 190)};
        const float size = scatter.Next(7, 17);
        canvas.Fill(Oval({at.x + 2, at.y + 3}, size, size * 0.8f), Ink::Hex(0x101820, 0.5f));
        canvas.Fill(Oval(at, size, size * 0.8f),
                    Fade(Ink::Hex(0xE8DCC8), Ink::Hex(0x8C7C78), at.y - size, at.y + size));
        canvas.Fill(Oval(at, size * 0.35f, size * 0.3f), Ink::Hex(0x2A2A34));
    }
    for (int i = 0; i < 7; ++i) {
        const float x = 90 + 54 * static_cast<float>(i) + scatter.Next(-14, 14);
        canvas.Fill(Stroke({{x, 512}, {x + scatter.Next(-14, 14), 440}, {x + scatter.Next(-24, 24), 360}}, 15, 3),
                    Fade(Ink::Hex(0x4E9C70), Ink::Hex(0x143C38), 360, 512));
    }
}

// The old cellars under the harbour: bricks and iron lamps.

Surface Bricks(Ink low, Ink high, int columns, int rows, unsigned seed) {
    const auto height = [=](Spot at) {
        const Brick brick = FindBrick(at, columns, rows, 0.012f);
        return brick.inside * (0.6f + 0.25f * Chance(brick.number + seed)) + 0.3f * Rough(at, 12, seed);
    };
    const auto ink = [=](Spot at, float) {
        const Brick brick = FindBrick(at, columns, rows, 0.012f);
        const Ink stone = Mix(low, high, 0.7f * Chance(brick.number * 3 + seed) + 0.4f * Rough(at, 8, seed + 2));
        return Mix(Mix(low, Ink::Hex(0x14121A), 0.6f), stone, brick.inside);
    };
    return {height, ink, 1.3f};
}

void PaintWallLamp(Canvas& canvas, Ink metal, Ink light) {
    canvas.Glow({256, 236}, 230, Ink{light.r, light.g, light.b, 0.55f});
    canvas.Fill(Stroke({{256, 168}, {256, 140}, {256, 128}}, 7, 12), metal);
    canvas.Fill(Curve({{222, 186}, {256, 162}, {290, 186}}), metal);
    canvas.Fill(RoundBox(228, 184, 284, 278, 8), Fade(Ink::Hex(0xFFF8DC), light, 190, 290));
    canvas.Glow({256, 236}, 40, Ink::Hex(0xFFFFF0, 0.9f));
    for (const float x : {228.0f, 253.0f, 279.0f}) {
        canvas.Fill(Box(x, 182, x + 5, 282), metal);
    }
    canvas.Fill(RoundBox(220, 276, 292, 290, 4), metal);
}

void PaintIvy(Canvas& canvas) {
    Scatter scatter(5);
    for (int vine = 0; vine < 6; ++vine) {
        Spot at{70 + 75 * static_cast<float>(vine), 0};
        for (int i = 0; i < 15 + vine * 5 % 9; ++i) {
            const Spot next{at.x + scatter.Next(-16, 16), at.y + scatter.Next(12, 22)};
            canvas.Fill(Stroke({at, next}, 3, 3), Ink::Hex(0x2C3A24));
            at = next;
            const Spot leaf{at.x + scatter.Next(-14, 14), at.y};
            const float size = scatter.Next(7, 14);
            canvas.Fill(Oval({leaf.x + 2, leaf.y + 4}, size, size * 0.7f, scatter.Next(-50, 50)),
                        Ink::Hex(0x0A0E0A, 0.4f));
            const Ink green = Mix(Ink::Hex(0x3E6A3A), Ink::Hex(0x86A858), scatter.Next(0, 1));
            canvas.Fill(Oval(leaf, size, size * 0.7f, scatter.Next(-50, 50)), green);
        }
    }
}

void PaintGrate(Canvas& canvas) {
    canvas.Fill(RoundBox(160, 160, 352, 352, 10), Ink::Hex(0x6C6870));
    canvas.Fill(RoundBox(172, 172, 340, 340, 6), Ink::Hex(0x08080C));
    for (int bar = 0; bar < 6; ++bar) {
        const float x = 188 + 26 * static_cast<float>(bar);
        canvas.Fill(Box(x, 172, x + 9, 340), Fade(Ink::Hex(0x8C8890), Ink::Hex(0x4C4A54), 172, 340));
    }
}

// The tower: plaster over a panel of wood, like the lighthouse inside.

void PaintPanel(Canvas& canvas) {
    constexpr float Top = 330;
    canvas.Fill(Box(0, Top, Size, Size), Fade(Ink::Hex(0x8E5A38), Ink::Hex(0x5A3424), Top, Size));
    for (int i = 0; i < 4; ++i) {
        const float left = 128 * static_cast<float>(i);
        canvas.Fill(RoundBox(left + 14, Top + 34, left + 114, Size - 34, 5), Ink::Hex(0x3E2418, 0.75f));
        canvas.Fill(RoundBox(left + 18, Top + 39, left + 114, Size - 34, 5),
                    Fade(Ink::Hex(0x9C6840), Ink::Hex(0x6C422A), Top, Size));
    }
    canvas.Fill(Box(0, Top - 6, Size, Top + 14), Fade(Ink::Hex(0xC89060), Ink::Hex(0x6C422A), Top - 6, Top + 14));
    canvas.Fill(Box(0, Size - 20, Size, Size), Ink::Hex(0x3C2418));
}

void PaintCarpet(Canvas& canvas) {
    const Spot middle{256, 256};
    const Ink rings[] = {Ink::Hex(0x6A2430), Ink::Hex(0xE8C88C), Ink::Hex(0xA83C44), Ink::Hex(0xE8C88C),
                         Ink::Hex(0x2C3E6C)};
    constexpr float Radii[] = {190, 172, 164, 92, 84};
    for (std::size_t ring = 0; ring < std::size(rings); ++ring) {
        canvas.Fill(Oval(middle, Radii[ring], Radii[ring]), rings[ring]);
    }
}

void PaintPorthole(Canvas& canvas) {
    const Spot middle{256, 186};
    canvas.Fill(Oval({middle.x + 4, middle.y + 7}, 104, 104), Ink::Hex(0x100C14, 0.4f));
    canvas.Fill(Oval(middle, 100, 100), Fade(Ink::Hex(0xF0CC84), Ink::Hex(0x8A6030), 86, 286));
    canvas.Fill(Oval(middle, 82, 82), Fade(Ink::Hex(0x141C4C), Ink::Hex(0x3C5C98), 104, 268));
    canvas.Glow({292, 152}, 44, Ink::Hex(0xF4F0D0, 0.6f));
    canvas.Fill(Oval({292, 152}, 12, 12), Ink::Hex(0xFFFCE8));
    Scatter scatter(3);
    for (int i = 0; i < 16; ++i) {
        canvas.Fill(Oval({256 + scatter.Next(-58, 58), 160 + scatter.Next(-44, 34)}, 1.4f, 1.4f),
                    Ink::Hex(0xFFFFFF, 0.8f));
    }
    canvas.Fill(Curve({{178, 212}, {256, 206}, {334, 212}, {310, 250}, {256, 267}, {202, 250}}),
                Ink::Hex(0x0E1A40, 0.85f));
    for (int i = 0; i < 4; ++i) {
        const float y = 216 + 11 * static_cast<float>(i);
        canvas.Fill(Stroke({{276 + 3 * static_cast<float>(i), y}, {306, y}}, 2.5f, 1), Ink::Hex(0xE8E4C0, 0.6f));
    }
    for (int bolt = 0; bolt < 8; ++bolt) {
        const float angle = static_cast<float>(bolt) * std::numbers::pi_v<float> / 4;
        canvas.Fill(Oval({middle.x + 91 * std::cos(angle), middle.y + 91 * std::sin(angle)}, 5, 5), Ink::Hex(0x6C4824));
    }
}

// The place that nobody can explain: the night sky, cut into tiles.

Surface Night(int tiles, unsigned seed) {
    const auto height = [=](Spot at) { return FindBrick({at.x, at.y}, tiles, tiles, 0.008f).inside; };
    const auto ink = [=](Spot at, float inside) {
        const Ink sky = Mix(Ink::Hex(0x1C2058), Ink::Hex(0x6A4C9C), Rough(at, 3, seed));
        return Mix(Ink::Hex(0xC8A050), sky, inside);
    };
    return {height, ink, 0.5f};
}

void PaintConstellation(Canvas& canvas, unsigned seed, float top, float bottom) {
    PaintStars(canvas, seed, 60, bottom);
    Scatter scatter(seed);
    std::vector<Spot> stars;
    for (int i = 0; i < 6; ++i) {
        stars.push_back({60 + 78 * static_cast<float>(i), scatter.Next(top, bottom)});
    }
    for (std::size_t i = 0; i + 1 < stars.size(); ++i) {
        canvas.Fill(Stroke({stars[i], stars[i + 1]}, 1.6f, 1.6f), Ink::Hex(0xF0DCA0, 0.6f));
    }
    for (const Spot star : stars) {
        canvas.Glow(star, 26, Ink::Hex(0xFFF0C0, 0.7f));
        canvas.Fill(Oval(star, 4, 4), Ink::Hex(0xFFFFFF));
    }
}

struct Pillar {
    Ink dark, light;
};

Picture FinishWall(Canvas canvas, const Pillar& pillar) {
    PaintPillar(canvas, pillar.dark, pillar.light);
    ShadeWall(canvas);
    return canvas.Finish();
}

DungeonWalls PaintCave() {
    const Pillar pillar{Ink::Hex(0x18222E, 0.9f), Ink::Hex(0x7C98A4, 0.3f)};
    const Canvas wall = Start(Rock(Ink::Hex(0x1E2C3C), Ink::Hex(0x7C98A4), 1, false));
    const Canvas floor = Start(Rock(Ink::Hex(0x3A3C44), Ink::Hex(0xA89C84), 5, true));
    Canvas lamp = wall, shells = wall, puddle = floor;
    PaintGlowCaps(lamp);
    PaintShells(shells);
    puddle.Fill(Curve({{150, 230}, {260, 180}, {372, 236}, {340, 322}, {230, 344}, {140, 300}}),
                Fade(Ink::Hex(0x2C4C64, 0.8f), Ink::Hex(0x6C9CB0, 0.8f), 180, 344));
    return {FinishWall(wall, pillar),
            FinishWall(lamp, pillar),
            FinishWall(shells, pillar),
            floor.Finish(),
            puddle.Finish(),
            Start(Rock(Ink::Hex(0x141C2A), Ink::Hex(0x50646E), 8, true)).Finish()};
}

DungeonWalls PaintCellar() {
    const Pillar pillar{Ink::Hex(0x2A1C18), Ink::Hex(0x8C6A50)};
    const Canvas wall = Start(Bricks(Ink::Hex(0x4C3230), Ink::Hex(0xB4806C), 5, 10, 2));
    Canvas lamp = wall, ivy = wall;
    PaintWallLamp(lamp, Ink::Hex(0x241C20), Ink::Hex(0xFFB050));
    PaintIvy(ivy);
    const Canvas floor = Start(Bricks(Ink::Hex(0x4A4A50), Ink::Hex(0x9C988C), 3, 4, 6));
    Canvas grate = floor;
    PaintGrate(grate);
    return {FinishWall(wall, pillar), FinishWall(lamp, pillar),
            FinishWall(ivy, pillar),  floor.Finish(),
            grate.Finish(),           Start(Bricks(Ink::Hex(0x2C2022), Ink::Hex(0x745248), 4, 8, 4)).Finish()};
}

DungeonWalls PaintTowerRooms() {
    const Pillar pillar{Ink::Hex(0x4A2A1C), Ink::Hex(0xBC8454)};
    const Surface plaster{[](Spot at) { return Rough(at, 10, 3); },
                          [](Spot at, float) { return Mix(Ink::Hex(0xB8A890), Ink::Hex(0xE4D8C0), Rough(at, 4, 6)); },
                          0.5f};
    const auto planks = [](Ink low, Ink high) {
        return Surface{[](Spot at) {
                           return FindBrick(at, 2, 6, 0.006f).inside + 0.35f * Rough({at.x, at.y * 6}, 4, 2);
                       },
                       [=](Spot at, float) {
                           const Brick plank = FindBrick(at, 2, 6, 0.006f);
                           const float grain = Rough({at.x, at.y * 6}, 4, 2);
                           return Mix(low, high, plank.inside * (0.35f + 0.3f * Chance(plank.number) + 0.4f * grain));
                       },
                       0.6f};
    };
    Canvas wall = Start(plaster);
    PaintPanel(wall);
    Canvas lamp = wall, window = wall;
    const Canvas floor = Start(planks(Ink::Hex(0x4A2C1C), Ink::Hex(0xB87C4C)));
    Canvas carpet = floor;
    PaintCarpet(carpet);
    PaintWallLamp(lamp, Ink::Hex(0x7A5424), Ink::Hex(0xFFC468));
    PaintPorthole(window);
    return {FinishWall(wall, pillar),
            FinishWall(lamp, pillar),
            FinishWall(window, pillar),
            floor.Finish(),
            carpet.Finish(),
            Start(planks(Ink::Hex(0x3C2A20), Ink::Hex(0x8C6848))).Finish()};
}

DungeonWalls PaintSkyRooms() {
    const Pillar pillar{Ink::Hex(0x6C4A28), Ink::Hex(0xF4D890)};
    Canvas wall = Start(Night(2, 4)), lamp = wall, moon = wall;
    PaintConstellation(wall, 11, 120, 400);
    PaintConstellation(lamp, 17, 60, 140);
    for (const Spot at : {Spot{150, 290}, Spot{262, 220}, Spot{372, 310}}) {
        PaintLantern(lamp, at, 34);
    }
    PaintConstellation(moon, 23, 380, 460);
    PaintMoon(moon, {256, 210}, 62);
    const Canvas floor = Start(Night(4, 9));
    Canvas star = floor;
    star.Glow({256, 256}, 200, Ink::Hex(0xFFE8A0, 0.5f));
    star.Fill({{256, 90}, {290, 222}, {422, 256}, {290, 290}, {256, 422}, {222, 290}, {90, 256}, {222, 222}},
              Ink::Hex(0xF8E4A8));
    return {
        FinishWall(wall, pillar),    FinishWall(lamp, pillar), FinishWall(moon, pillar), floor.Finish(), star.Finish(),
        Start(Night(1, 12)).Finish()};
}

}  // namespace

DungeonWalls PaintDungeonWalls(int place) {
    constexpr DungeonWalls (*Places[])() = {PaintCave, PaintCellar, PaintTowerRooms, PaintSkyRooms};
    return Places[place - 1]();
}

Picture PaintGilded(const Picture& picture) {
    return {picture.width, picture.height, [&picture](int x, int y) {
                const D3DCOLOR color = picture.At(static_cast<std::uint32_t>(x), static_cast<std::uint32_t>(y));
                const int light = (color.Red() * 3 + color.Green() * 5 + color.Blue() * 2) / 10;
                const auto channel = [light](int low, int high) {
                    return static_cast<std::uint8_t>(low + (high - low) * light / 255);
                };
                return D3DCOLOR::Argb(color.Alpha(), channel(40, 255), channel(22, 232), channel(24, 150));
            }};
}
