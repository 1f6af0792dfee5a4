// The harbour at the hours of the story, and the title, which shows it too.
#include <algorithm>
#include <cmath>

#include "Pictures.h"
#include "Scenery.h"

namespace {

constexpr float Horizon = 352;
constexpr float SunX = 300;

/// How a time of day colours the harbour.
struct Hour {
    Ink skyHigh, skyMiddle, skyLow;
    Ink ridge, seaFar, seaNear, glitter;
    Ink night;  ///< Lies over all that has a colour of its own; its alpha is how much.
    int stars;
    bool hasClouds;
    bool hasSun;
    float litWindows;  ///< Share of the windows.
    bool areLampsLit;  ///< Along the quay.
    Beam beam;
};

constexpr Hour Dusk{.skyHigh = Ink::Hex(0x27306B),
                    .skyMiddle = Ink::Hex(0x9A5C94),
                    .skyLow = Ink::Hex(0xFFB778),
                    .ridge = Ink::Hex(0x8C6490),
                    .seaFar = Ink::Hex(0xE79A7A),
                    .seaNear = Ink::Hex(0x1E2C55),
                    .glitter = Ink::Hex(0xFFE0A8),
                    .night = Ink::Hex(0x1B2038, 0),
                    .stars = 130,
                    .hasClouds = true,
                    .hasSun = true,
                    .litWindows = 0.62f,
                    .areLampsLit = true,
                    .beam = Beam::Dark};

constexpr Hour Night{.skyHigh = Ink::Hex(0x0B1030),
                     .skyMiddle = Ink::Hex(0x1A2350),
                     .skyLow = Ink::Hex(0x3A4878),
                     .ridge = Ink::Hex(0x1C2550),
                     .seaFar = Ink::Hex(0x31406F),
                     .seaNear = Ink::Hex(0x0B1230),
                     .glitter = Ink::Hex(0x8FA2D8),
                     .night = Ink::Hex(0x141A3C, 0.55f),
                     .stars = 60,
                     .hasClouds = false,
                     .hasSun = false,
                     .litWindows = 0.18f,
                     .areLampsLit = true,
                     .beam = Beam::Dark};

constexpr Hour Dawn{.skyHigh = Ink::Hex(0x8FB4E0),
                    .skyMiddle = Ink::Hex(0xE8C6D8),
                    .skyLow = Ink::Hex(0xFFE9C4),
                    .ridge = Ink::Hex(0xA9A2C8),
                    .seaFar = Ink::Hex(0xF6D9C6),
                    .seaNear = Ink::Hex(0x5C8AB0),
                    .glitter = Ink::Hex(0xFFFFFF),
                    .night = Ink::Hex(0xFFDCC4, 0.22f),
                    .stars = 0,
                    .hasClouds = true,
                    .hasSun = true,
                    .litWindows = 0.05f,
                    .areLampsLit = false,
                    .beam = Beam::Dark};

Ink In(const Hour& hour, Ink ink) {
    Ink shaded = Mix(ink, hour.night, hour.night.a);
    shaded.a = ink.a;
    return shaded;
}

void PaintSky(Canvas& canvas, const Hour& hour) {
    canvas.Wash([&](Spot at) {
        const Ink high = Mix(hour.skyHigh, hour.skyMiddle, std::clamp(at.y / 210, 0.0f, 1.0f));
        return Mix(high, hour.skyLow, std::clamp((at.y - 170) / 180, 0.0f, 1.0f));
    });
    PaintStars(canvas, 5, hour.stars, 210);
    if (hour.hasSun) {
        canvas.Glow({SunX, Horizon - 20}, 260, Ink::Hex(0xFFE2A0, 0.9f));
        canvas.Fill(Oval({SunX, Horizon - 14}, 40, 40), Ink::Hex(0xFFF3CE));
    }
    const auto cloud = [&](unsigned rgb, float alpha) { return Mix(Ink::Hex(rgb, alpha), hour.skyMiddle, 0.25f); };
    if (hour.hasClouds) {
        PaintCloud(canvas, {160, 190}, 250, cloud(0xF09A86, 0.55f));
        PaintCloud(canvas, {520, 130}, 330, cloud(0xC97A93, 0.5f));
        PaintCloud(canvas, {640, 236}, 220, cloud(0xFFC08E, 0.6f));
    }
    canvas.Fill(Ridge(Horizon, 62, 0.7f), Fade(hour.ridge, Mix(hour.ridge, hour.skyLow, 0.35f), 280, Horizon));
}

void PaintSea(Canvas& canvas, const Hour& hour) {
    canvas.Fill(Box(0, Horizon, 800, 600), Fade(hour.seaFar, hour.seaNear, Horizon, 590));
    Scatter scatter(77);
    for (int i = 0; i < 260; ++i) {
        const float depth = scatter.Next(0, 1);
        const float y = Horizon + 4 + depth * depth * (594 - Horizon);
        const float spread = 30 + depth * 190;
        const bool lit = i % 2 == 0;
        const float x = lit ? SunX + scatter.Next(-spread, spread) : scatter.Next(0, 800);
        const float length = 6 + depth * 46;
        Ink ink = lit ? hour.glitter : Mix(hour.seaFar, hour.seaNear, 0.6f);
        ink.a = (lit && hour.hasSun) ? 0.55f - depth * 0.25f : 0.3f;
        canvas.Fill(Oval({x, y}, length, 0.7f + depth * 1.5f), ink);
    }
}

void PaintCape(Canvas& canvas, const Hour& hour) {
    canvas.Fill(Curve({{560, 372}, {650, 340}, {760, 318}, {860, 330}, {870, 520}, {700, 470}, {600, 408}}),
                Fade(In(hour, Ink::Hex(0x4E4468)), In(hour, Ink::Hex(0x262B4A)), 330, 480));
    PaintLighthouse(canvas, {704, 334}, 128, hour.beam, hour.night);
}

void PaintHouse(Canvas& canvas, const Hour& hour, float x, float width, float height, Ink wall, Scatter& scatter) {
    constexpr float Base = 520;
    const float eaves = Base - height;
    wall = In(hour, wall);
    canvas.Fill(Box(x, eaves, x + width, Base), Fade(wall, Mix(wall, Ink::Hex(0x1B2038), 0.6f), eaves, Base));
    canvas.Fill({{x - 5, eaves}, {x + width / 2, eaves - width * 0.45f}, {x + width + 5, eaves}},
                In(hour, Ink::Hex(0x2C2740)));
    for (float row = eaves + 12; row < Base - 16; row += 24) {
        for (float column = x + 8; column < x + width - 12; column += 20) {
            const bool lit = scatter.Next(0, 1) < hour.litWindows;
            if (lit) {
                canvas.Glow({column + 5, row + 6}, 18, Ink::Hex(0xFFC56B, 0.35f));
            }
            canvas.Fill(Box(column, row, column + 9, row + 12),
                        lit ? Ink::Hex(0xFFD98C) : Mix(wall, Ink::Hex(0x1B2038), 0.45f));
        }
    }
}

void PaintQuay(Canvas& canvas, const Hour& hour) {
    Scatter scatter(11);
    canvas.Fill(Box(0, 492, 800, 600), Fade(In(hour, Ink::Hex(0x3A3350)), In(hour, Ink::Hex(0x14182E)), 492, 600));
    constexpr Ink Walls[] = {Ink::Hex(0x8C6A86), Ink::Hex(0x6A5F8E), Ink::Hex(0xA0747C), Ink::Hex(0x5B5480)};
    float x = -14;
    for (int i = 0; x < 330; ++i) {
        const float width = scatter.Next(54, 84);
        PaintHouse(canvas, hour, x, width, scatter.Next(70, 150) * (1 - x / 700), Walls[i % 4], scatter);
        x += width + 6;
    }
    for (float post = 360; post < 800; post += 74) {
        canvas.Fill(Box(post, 452, post + 4, 520), In(hour, Ink::Hex(0x1A1C33)));
        if (hour.areLampsLit) {
            canvas.Glow({post + 2, 446}, 44, Ink::Hex(0xFFC870, 0.75f));
        }
        canvas.Fill(Oval({post + 2, 446}, 6, 7), hour.areLampsLit ? Ink::Hex(0xFFF0BF) : In(hour, Ink::Hex(0x8A88A0)));
    }
    canvas.Fill(Box(0, 516, 800, 524), In(hour, Ink::Hex(0x5A4C66)));
    for (float plank = 0; plank < 800; plank += 38) {
        canvas.Fill(
            {{plank, 526}, {plank + 2, 526}, {(plank - 400) * 1.5f + 402, 600}, {(plank - 400) * 1.5f + 398, 600}},
            Ink::Hex(0x0D1022, 0.6f));
    }
}

Canvas DrawHarbour(const Hour& hour) {
    Canvas canvas(800, 600);
    PaintSky(canvas, hour);
    PaintSea(canvas, hour);
    PaintCape(canvas, hour);
    PaintQuay(canvas, hour);
    return canvas;
}

constexpr Ink Hull = Ink::Hex(0x241C34), Sail = Ink::Hex(0xF4DDB6);

/// Everybody has come with a light: on the water, on the quay, in the windows.
Canvas DrawLanternNight() {
    Hour hour = Night;
    hour.stars = 170;
    hour.litWindows = 0.95f;
    hour.beam = Beam::Sweeping;
    Canvas canvas(800, 600);
    PaintSky(canvas, hour);
    PaintSea(canvas, hour);
    PaintCape(canvas, hour);
    canvas.Glow({372, Horizon + 2}, 150, Ink::Hex(0xFFE2A0, 0.5f));
    PaintShip(canvas, {372, Horizon + 24}, 112, Hull, Sail);
    Scatter scatter(31);
    for (int i = 0; i < 54; ++i) {
        const float depth = scatter.Next(0, 1);
        const Spot at{scatter.Next(10, 790), Horizon + 34 + depth * 96};
        if (at.x < 560 || at.y > 470) {
            canvas.Fill(Oval({at.x, at.y + 6 + depth * 6}, 4 + depth * 8, 1.5f), Ink::Hex(0xFFC870, 0.5f));
            PaintLantern(canvas, at, 1.6f + depth * 3);
        }
    }
    PaintQuay(canvas, hour);
    for (float x = 20; x < 800; x += 46) {
        const float size = scatter.Next(5, 8);
        PaintLantern(canvas, {x + scatter.Next(-14, 14), 506 + scatter.Next(-6, 8)}, size);
    }
    return canvas;
}

}  // namespace

Picture PaintHarbour() {
    return DrawHarbour(Dusk).Finish();
}

Picture PaintHarbourInFog() {
    Canvas canvas = DrawHarbour(Night);
    PaintFog(canvas, 7, 240, 450, Ink::Hex(0xA8B4D4, 0.3f));
    return canvas.Finish();
}

Picture PaintHarbourWithShip() {
    Hour hour = Night;
    hour.stars = 170;
    hour.beam = Beam::Sweeping;
    Canvas canvas(800, 600);
    PaintSky(canvas, hour);
    PaintSea(canvas, hour);
    PaintCape(canvas, hour);
    canvas.Glow({300, Horizon}, 120, Ink::Hex(0xFFE2A0, 0.4f));
    PaintShip(canvas, {300, Horizon + 16}, 84, Hull, Sail);
    PaintQuay(canvas, hour);
    return canvas.Finish();
}

Picture PaintHarbourOfLights() {
    return DrawLanternNight().Finish();
}

Picture PaintStaffGround() {
    Canvas canvas = DrawLanternNight();
    canvas.Wash(Flat(Ink::Hex(0x080C24, 0.62f)));
    return canvas.Finish();
}

Picture PaintHarbourAtDawn() {
    Canvas canvas(800, 600);
    PaintSky(canvas, Dawn);
    PaintSea(canvas, Dawn);
    PaintCape(canvas, Dawn);
    PaintShip(canvas, {474, 500}, 190, Ink::Hex(0x6E4E4A), Ink::Hex(0xFFF6E6));
    PaintQuay(canvas, Dawn);
    return canvas.Finish();
}

Picture PaintTitle(bool isLampLit) {
    constexpr std::u16string_view name = u"燈塔之光";
    const int height = FitHeight(name, 540, 92);
    Hour hour = Dusk;
    hour.beam = isLampLit ? Beam::Sweeping : Beam::Dark;
    Canvas canvas = DrawHarbour(hour);
    canvas.Mirror();  // the menu stands at the right
    canvas.Glow({280, 120}, 330, Ink::Hex(0x1A1E48, 0.75f));
    canvas.Write(name, {283, 123}, height, Ink::Hex(0x2A1D40, 0.8f));
    canvas.Write(name, {280, 120}, height, Ink::Hex(0xFFF3CE));
    return canvas.Finish();
}
