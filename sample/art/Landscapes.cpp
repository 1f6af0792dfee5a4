#include <algorithm>
#include <cmath>

#include "Pictures.h"

namespace {

/// The same "random" numbers in every build.
class Scatter {
public:
    explicit Scatter(unsigned seed) : m_state(seed) {}
    float Next(float from, float to) {
        m_state = m_state * 1664525u + 1013904223u;
        return from + (to - from) * static_cast<float>(m_state >> 8) / static_cast<float>(1 << 24);
    }

private:
    unsigned m_state;
};

void PaintStars(Canvas& canvas, unsigned seed, int count, float lowest) {
    Scatter scatter(seed);
    for (int i = 0; i < count; ++i) {
        const Spot at{scatter.Next(0, static_cast<float>(canvas.Width())), scatter.Next(0, lowest)};
        const float size = scatter.Next(0.5f, 1.6f);
        const float fade = 1 - at.y / lowest;
        canvas.Fill(Oval(at, size, size), Ink::Hex(0xFFF6E0, 0.25f + 0.7f * fade));
    }
}

Outline Ridge(float baseY, float height, float phase) {
    std::vector<Spot> line;
    for (float x = -40; x <= 840; x += 40) {
        const float wave = std::sin(x * 0.011f + phase) * 0.6f + std::sin(x * 0.029f + phase * 2.3f) * 0.4f;
        line.push_back({x, baseY - height * (0.5f + 0.5f * wave)});
    }
    line.push_back({880, 640});
    line.push_back({-80, 640});
    return line;
}

/// One line around puffs that are highest in the middle.
void PaintCloud(Canvas& canvas, Spot at, float width, Ink ink) {
    constexpr int Puffs = 7;
    std::vector<Spot> line;
    for (int i = 0; i <= 2 * Puffs; ++i) {
        const float share = static_cast<float>(i) / (2 * Puffs) - 0.5f;
        const float height = (1 - 4 * share * share) * 0.11f + (i % 2 == 1 ? 0.025f : 0.0f);
        line.push_back({at.x + share * width, at.y - height * width});
    }
    line.push_back({at.x + width * 0.3f, at.y + width * 0.03f});
    line.push_back({at.x - width * 0.3f, at.y + width * 0.03f});
    canvas.Fill(Curve(line),
                Fade(ink, {ink.r, ink.g, ink.b, ink.a * 0.35f}, at.y - width * 0.13f, at.y + width * 0.03f));
}

/// The moon's lit side: out along its rim, back along the shadow's.
Outline Crescent(Spot centre, float radius) {
    Outline outline;
    for (int degrees = -90; degrees <= 90; degrees += 5) {
        const float angle = static_cast<float>(degrees) * 0.0174533f;
        outline.push_back({centre.x + std::cos(angle) * radius, centre.y + std::sin(angle) * radius});
    }
    for (int degrees = 90; degrees >= -90; degrees -= 5) {
        const float angle = static_cast<float>(degrees) * 0.0174533f;
        outline.push_back({centre.x + std::cos(angle) * radius * 0.45f, centre.y + std::sin(angle) * radius});
    }
    return outline;
}

void PaintHouse(Canvas& canvas, float x, float base, float width, float height, Ink wall, Scatter& scatter) {
    canvas.Fill(Box(x, base - height, x + width, base),
                Fade(wall, Mix(wall, Ink::Hex(0x1B2038), 0.6f), base - height, base));
    canvas.Fill(
        {{x - 5, base - height}, {x + width / 2, base - height - width * 0.45f}, {x + width + 5, base - height}},
        Ink::Hex(0x2C2740));
    for (float row = base - height + 12; row < base - 16; row += 24) {
        for (float column = x + 8; column < x + width - 12; column += 20) {
            if (scatter.Next(0, 1) < 0.62f) {
                canvas.Glow({column + 5, row + 6}, 18, Ink::Hex(0xFFC56B, 0.35f));
                canvas.Fill(Box(column, row, column + 9, row + 12), Ink::Hex(0xFFD98C));
            }
        }
    }
}

void PaintLighthouse(Canvas& canvas, Spot foot, float height) {
    const float top = foot.y - height;
    canvas.Fill({{foot.x - 17, foot.y}, {foot.x - 10, top}, {foot.x + 10, top}, {foot.x + 17, foot.y}}, [=](Spot at) {
        return Mix(Ink::Hex(0xF3E3D6), Ink::Hex(0x8A7390), std::clamp((at.x - foot.x + 14) / 28, 0.0f, 1.0f));
    });
    for (int band = 0; band < 2; ++band) {
        const float y = top + height * (0.28f + 0.36f * static_cast<float>(band));
        canvas.Fill(Box(foot.x - 15, y, foot.x + 15, y + height * 0.13f), Ink::Hex(0xB84E55, 0.9f));
    }
    canvas.Fill(Box(foot.x - 14, top - 4, foot.x + 14, top), Ink::Hex(0x2C2740));
    canvas.Fill(Box(foot.x - 8, top - 20, foot.x + 8, top - 4), Ink::Hex(0xFFF2B8));
    canvas.Fill({{foot.x - 12, top - 20}, {foot.x, top - 33}, {foot.x + 12, top - 20}}, Ink::Hex(0x2C2740));
    canvas.Fill({{foot.x, top - 14}, {foot.x - 430, top - 90}, {foot.x - 430, top - 10}},
                [=](Spot at) { return Ink::Hex(0xFFF3C4, 0.34f * std::clamp(1 - (foot.x - at.x) / 430, 0.0f, 1.0f)); });
    canvas.Glow({foot.x, top - 12}, 120, Ink::Hex(0xFFEBA6, 0.8f));
}

void PaintSea(Canvas& canvas, float horizon, float sunX) {
    canvas.Fill(Box(0, horizon, 800, 600), Fade(Ink::Hex(0xE79A7A), Ink::Hex(0x1E2C55), horizon, 590));
    Scatter scatter(77);
    for (int i = 0; i < 260; ++i) {
        const float depth = scatter.Next(0, 1);
        const float y = horizon + 4 + depth * depth * (594 - horizon);
        const float spread = 30 + depth * 190;
        const bool lit = i % 2 == 0;
        const float x = lit ? sunX + scatter.Next(-spread, spread) : scatter.Next(0, 800);
        const float length = 6 + depth * 46;
        canvas.Fill(Oval({x, y}, length, 0.7f + depth * 1.5f),
                    lit ? Ink::Hex(0xFFE0A8, 0.55f - depth * 0.25f) : Ink::Hex(0x6C74A8, 0.35f));
    }
}

Canvas DrawHarbour() {
    constexpr float Horizon = 352;
    constexpr float SunX = 300;
    Canvas canvas(800, 600);
    canvas.Wash([](Spot at) {
        const Ink high = Mix(Ink::Hex(0x27306B), Ink::Hex(0x9A5C94), std::clamp(at.y / 210, 0.0f, 1.0f));
        return Mix(high, Ink::Hex(0xFFB778), std::clamp((at.y - 170) / 180, 0.0f, 1.0f));
    });
    PaintStars(canvas, 5, 130, 210);
    canvas.Glow({SunX, Horizon - 20}, 260, Ink::Hex(0xFFE2A0, 0.9f));
    canvas.Fill(Oval({SunX, Horizon - 14}, 40, 40), Ink::Hex(0xFFF3CE));
    PaintCloud(canvas, {160, 190}, 250, Ink::Hex(0xF09A86, 0.55f));
    PaintCloud(canvas, {520, 130}, 330, Ink::Hex(0xC97A93, 0.5f));
    PaintCloud(canvas, {640, 236}, 220, Ink::Hex(0xFFC08E, 0.6f));
    canvas.Fill(Ridge(Horizon, 62, 0.7f), Fade(Ink::Hex(0x7D5C8C), Ink::Hex(0xB9798A), 280, Horizon));
    PaintSea(canvas, Horizon, SunX);

    canvas.Fill(Curve({{560, 372}, {650, 340}, {760, 318}, {860, 330}, {870, 520}, {700, 470}, {600, 408}}),
                Fade(Ink::Hex(0x4E4468), Ink::Hex(0x262B4A), 330, 480));
    PaintLighthouse(canvas, {704, 334}, 128);

    Scatter scatter(11);
    canvas.Fill(Box(0, 492, 800, 600), Fade(Ink::Hex(0x3A3350), Ink::Hex(0x14182E), 492, 600));
    const Ink walls[] = {Ink::Hex(0x8C6A86), Ink::Hex(0x6A5F8E), Ink::Hex(0xA0747C), Ink::Hex(0x5B5480)};
    float x = -14;
    for (int i = 0; x < 330; ++i) {
        const float width = scatter.Next(54, 84);
        PaintHouse(canvas, x, 520, width, scatter.Next(70, 150) * (1 - x / 700), walls[i % 4], scatter);
        x += width + 6;
    }
    for (float post = 360; post < 800; post += 74) {
        canvas.Fill(Box(post, 452, post + 4, 520), Ink::Hex(0x1A1C33));
        canvas.Glow({post + 2, 446}, 44, Ink::Hex(0xFFC870, 0.75f));
        canvas.Fill(Oval({post + 2, 446}, 6, 7), Ink::Hex(0xFFF0BF));
    }
    canvas.Fill(Box(0, 516, 800, 524), Ink::Hex(0x5A4C66));
    for (float plank = 0; plank < 800; plank += 38) {
        canvas.Fill(
            {{plank, 526}, {plank + 2, 526}, {(plank - 400) * 1.5f + 402, 600}, {(plank - 400) * 1.5f + 398, 600}},
            Ink::Hex(0x0D1022, 0.6f));
    }
    return canvas;
}

}  // namespace

Picture PaintHarbour() {
    return DrawHarbour().Finish();
}

Picture PaintTitle() {
    Canvas canvas = DrawHarbour();
    canvas.Glow({400, 120}, 330, Ink::Hex(0x1A1E48, 0.75f));
    canvas.Write(u"燈塔之光", {403, 123}, 92, Ink::Hex(0x2A1D40, 0.8f));
    canvas.Write(u"燈塔之光", {400, 120}, 92, Ink::Hex(0xFFF3CE));
    return canvas.Finish();
}

Picture PaintLampRoom() {
    Canvas canvas(800, 600);
    canvas.Wash(Fade(Ink::Hex(0x0B1030), Ink::Hex(0x2C3C78), 0, 420));
    PaintStars(canvas, 23, 320, 400);
    canvas.Glow({696, 118}, 170, Ink::Hex(0xBFD0FF, 0.5f));
    canvas.Fill(Crescent({690, 118}, 38), Ink::Hex(0xF6F3E4));
    canvas.Fill(Ridge(420, 46, 2.2f), Ink::Hex(0x151C42));
    canvas.Fill(Box(0, 418, 800, 600), Fade(Ink::Hex(0x24336C), Ink::Hex(0x0B1030), 418, 560));

    canvas.Fill(Box(0, 246, 800, 254), Ink::Hex(0x33242A, 0.85f));

    // The lamp in the middle, seen against its own light.
    canvas.Glow({400, 300}, 420, Ink::Hex(0xFFD98A, 0.75f));
    canvas.Glow({400, 300}, 190, Ink::Hex(0xFFF4CF, 0.9f));
    canvas.Fill(RoundBox(330, 206, 470, 396, 60), Fade(Ink::Hex(0xFFF6D8), Ink::Hex(0xF0B860), 206, 396));
    for (float ring = 224; ring < 390; ring += 15) {
        canvas.Fill(Stroke({{334, ring + 4}, {400, ring + 12}, {466, ring + 4}}, 2.4f, 2.4f),
                    Ink::Hex(0xB0783A, 0.55f));
    }
    canvas.Fill(Oval({400, 300}, 22, 34), Ink::Hex(0xFFFFFF, 0.9f));
    canvas.Fill({{318, 206}, {400, 166}, {482, 206}}, Ink::Hex(0x3B2A30));
    canvas.Fill({{322, 396}, {478, 396}, {500, 474}, {300, 474}},
                Fade(Ink::Hex(0x6B4B3A), Ink::Hex(0x2A1D24), 396, 474));

    // Window bars, ceiling and floor of the round room.
    for (const float x : {26.0f, 178.0f, 622.0f, 774.0f}) {
        canvas.Fill(Box(x - 8, 0, x + 8, 500), [x](Spot at) {
            return Mix(Ink::Hex(0x7A563F), Ink::Hex(0x241A26), std::clamp(std::abs(at.x - x) / 8, 0.0f, 1.0f));
        });
    }
    canvas.Fill(Curve({{-60, -40}, {860, -40}, {860, 70}, {400, 34}, {-60, 70}}),
                Fade(Ink::Hex(0x1A1420), Ink::Hex(0x4A3434), 0, 70));
    canvas.Fill(Curve({{-80, 520}, {400, 456}, {880, 520}, {880, 680}, {-80, 680}}), [](Spot at) {
        const float light = std::clamp(1 - std::hypot((at.x - 400) / 420, (at.y - 470) / 150), 0.0f, 1.0f);
        return Mix(Ink::Hex(0x22161E), Ink::Hex(0xC08848), light);
    });
    for (int board = -9; board <= 9; ++board) {
        const float near = 400 + static_cast<float>(board) * 110;
        const float far = 400 + static_cast<float>(board) * 52;
        canvas.Fill({{far, 470}, {far + 1.5f, 470}, {near + 3, 600}, {near, 600}}, Ink::Hex(0x140C14, 0.6f));
    }
    canvas.Fill({{322, 396}, {478, 396}, {500, 480}, {300, 480}},
                Fade(Ink::Hex(0x7C5843), Ink::Hex(0x2A1D24), 396, 480));
    return canvas.Finish();
}

Picture PaintVeil() {
    Canvas canvas(400, 300);
    canvas.Wash(Flat(Ink::Hex(0xFFFFFF)));
    return canvas.Finish();
}

Picture PaintLogo() {
    Canvas canvas(800, 600);
    canvas.Wash(Fade(Ink::Hex(0x0A0E22), Ink::Hex(0x1B2550), 0, 600));
    PaintStars(canvas, 41, 150, 560);
    canvas.Glow({400, 230}, 210, Ink::Hex(0xFFDA94, 0.55f));
    for (int ray = 0; ray < 12; ++ray) {
        const float angle = static_cast<float>(ray) * 0.5235988f;
        const Spot out{400 + std::cos(angle) * 104, 230 + std::sin(angle) * 104};
        const Spot in{400 + std::cos(angle) * 66, 230 + std::sin(angle) * 66};
        canvas.Fill(Stroke({in, out}, 9, 1), Ink::Hex(0xFFE3A8));
    }
    canvas.Fill(Oval({400, 230}, 54, 54), Fade(Ink::Hex(0xFFF4D0), Ink::Hex(0xF0A862), 176, 284));
    canvas.Fill(Oval({400, 230}, 42, 42), Ink::Hex(0x17204A));
    canvas.Fill({{388, 262}, {393, 214}, {407, 214}, {412, 262}}, Ink::Hex(0xFFF1CB));
    canvas.Fill(Box(390, 206, 410, 213), Ink::Hex(0xF7C06E));
    canvas.Write(u"燈塔工房", {400, 410}, 44, Ink::Hex(0xFFE9BE));
    return canvas.Finish();
}

Picture PaintWaitScreen(int number) {
    Canvas canvas(512, 256);
    const Ink tints[] = {Ink::Hex(0xFFCF7A), Ink::Hex(0x9AD8FF), Ink::Hex(0xFFA8B8),
                         Ink::Hex(0xB9F0A8), Ink::Hex(0xD9B8FF), Ink::Hex(0xFFE89A),
                         Ink::Hex(0x8FE8D8), Ink::Hex(0xFFBE94), Ink::Hex(0xC8D4FF)};
    const Ink tint = tints[(number - 1) % 9];
    for (int step = 0; step < 2; ++step) {
        const float x = 256 + 128 * static_cast<float>(step) + 64;
        const float lean = step == 0 ? -9.0f : 9.0f;
        canvas.Fill(Stroke({{x - 20, 18}, {x, 8}, {x + 20, 18}}, 3, 3), Ink::Hex(0xCFC7DA));
        canvas.Glow({x + lean, 68}, 54, {tint.r, tint.g, tint.b, 0.6f});
        canvas.Fill(Stroke({{x, 10}, {x + lean, 40}}, 3, 3), Ink::Hex(0xCFC7DA));
        canvas.Fill(RoundBox(x + lean - 20, 42, x + lean + 20, 96, 12), Fade(Ink::Hex(0xFFFFFF), tint, 42, 100));
        canvas.Fill(Box(x + lean - 16, 37, x + lean + 16, 44), Ink::Hex(0x8C7F9E));
        canvas.Fill(Box(x + lean - 16, 94, x + lean + 16, 101), Ink::Hex(0x8C7F9E));
    }
    for (int strip = 0; strip < 4; ++strip) {
        for (int lamp = 0; lamp < 8; ++lamp) {
            const Spot at{24 + 28 * static_cast<float>(lamp), 64 * static_cast<float>(strip) + 32};
            const bool lit = lamp % 4 == strip;
            if (lit) {
                canvas.Glow(at, 22, {tint.r, tint.g, tint.b, 0.8f});
            }
            canvas.Fill(Oval(at, lit ? 7.0f : 4.0f, lit ? 7.0f : 4.0f), lit ? Ink::Hex(0xFFFFFF) : Ink::Hex(0x6E6A86));
        }
    }
    return canvas.Finish();
}
