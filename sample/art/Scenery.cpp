#include "Scenery.h"

#include <algorithm>
#include <cmath>

float Scatter::Next(float from, float to) {
    m_state = m_state * 1664525u + 1013904223u;
    return from + (to - from) * static_cast<float>(m_state >> 8) / static_cast<float>(1 << 24);
}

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
    for (float x = -40; x <= 840; x += 20) {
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

/// Its lit side: out along the rim, back along the shadow's.
void PaintMoon(Canvas& canvas, Spot centre, float radius) {
    Outline crescent;
    const auto add = [&](int degrees, float width) {
        const float angle = static_cast<float>(degrees) * 0.0174533f;
        crescent.push_back({centre.x + std::cos(angle) * radius * width, centre.y + std::sin(angle) * radius});
    };
    for (int degrees = -90; degrees <= 90; degrees += 5) {
        add(degrees, 1);
    }
    for (int degrees = 90; degrees >= -90; degrees -= 5) {
        add(degrees, 0.45f);
    }
    canvas.Glow(centre, radius * 4.5f, Ink::Hex(0xBFD0FF, 0.5f));
    canvas.Fill(crescent, Ink::Hex(0xF6F3E4));
}

void PaintFog(Canvas& canvas, unsigned seed, float top, float bottom, Ink ink) {
    Scatter scatter(seed);
    constexpr int Banks = 9;
    for (int bank = 0; bank < Banks; ++bank) {
        const float y = top + (bottom - top) * static_cast<float>(bank) / Banks + scatter.Next(-12, 12);
        const float height = scatter.Next(70, 130), phase = scatter.Next(0, 6);
        std::vector<Spot> line;
        for (float x = -60; x <= 860; x += 40) {
            line.push_back({x, y + std::sin(x * 0.012f + phase) * 14});
        }
        line.push_back({880, y + height});
        line.push_back({-80, y + height});
        const Ink clear{ink.r, ink.g, ink.b, 0};
        canvas.Fill(line, [=](Spot at) {
            const float share = std::clamp((at.y - y + 14) / (height + 14), 0.0f, 1.0f);
            return Mix(clear, ink, std::sin(share * 3.14159f));
        });
    }
}

void PaintShip(Canvas& canvas, Spot keel, float height, Ink hull, Ink sail) {
    const auto at = [&](float x, float y) { return Spot{keel.x + x * height, keel.y - y * height}; };
    const auto mast = [&](float x, float top) {
        canvas.Fill(Stroke({at(x, 0.12f), at(x, top)}, height * 0.018f, height * 0.01f), hull);
    };
    const auto sheet = [&](float x, float foot, float head, float width) {
        canvas.Fill(Curve({at(x - width, foot), at(x - width * 0.8f, (foot + head) / 2), at(x - width * 0.75f, head),
                           at(x + width * 0.7f, head), at(x + width * 1.12f, (foot + head) / 2), at(x + width, foot)}),
                    Fade(sail, Mix(sail, hull, 0.35f), at(0, head).y, at(0, foot).y));
    };
    mast(-0.2f, 0.86f);
    mast(0.12f, 1.0f);
    canvas.Fill({at(0.12f, 0.84f), at(0.62f, 0.2f), at(0.2f, 0.26f)}, Mix(sail, hull, 0.2f));
    sheet(-0.2f, 0.24f, 0.5f, 0.15f);
    sheet(-0.2f, 0.53f, 0.76f, 0.11f);
    sheet(0.12f, 0.24f, 0.55f, 0.17f);
    sheet(0.12f, 0.58f, 0.86f, 0.12f);
    canvas.Fill(Curve({at(-0.46f, 0.2f), at(0.05f, 0.13f), at(0.52f, 0.2f), at(0.38f, 0), at(-0.36f, 0)}),
                Fade(Mix(hull, sail, 0.15f), hull, at(0, 0.2f).y, keel.y));
}

void PaintLantern(Canvas& canvas, Spot at, float size) {
    canvas.Glow(at, size * 5, Ink::Hex(0xFFC870, 0.6f));
    canvas.Fill(RoundBox(at.x - size * 0.7f, at.y - size, at.x + size * 0.7f, at.y + size, size * 0.6f),
                Fade(Ink::Hex(0xFFF6D8), Ink::Hex(0xFFB85C), at.y - size, at.y + size));
}

void PaintLighthouse(Canvas& canvas, Spot foot, float height, Beam beam, Ink night) {
    const float top = foot.y - height;
    const float width = height / 7.5f;
    const auto shaded = [&](unsigned rgb) { return Mix(Ink::Hex(rgb), {night.r, night.g, night.b, 1}, night.a); };
    const Ink wall = shaded(0xF3E3D6), side = shaded(0x8A7390), band = shaded(0xB84E55), iron = shaded(0x2C2740);
    canvas.Fill(
        {{foot.x - width, foot.y},
         {foot.x - width * 0.6f, top},
         {foot.x + width * 0.6f, top},
         {foot.x + width, foot.y}},
        [=](Spot at) { return Mix(wall, side, std::clamp((at.x - foot.x) / width * 0.6f + 0.5f, 0.0f, 1.0f)); });
    for (int stripe = 0; stripe < 2; ++stripe) {
        const float share = 0.28f + 0.36f * static_cast<float>(stripe);
        const auto half = [&](float at) { return width * (0.6f + 0.4f * at); };
        const float end = share + 0.13f;
        canvas.Fill({{foot.x - half(share), top + height * share},
                     {foot.x + half(share), top + height * share},
                     {foot.x + half(end), top + height * end},
                     {foot.x - half(end), top + height * end}},
                    Mix(band, side, 0.15f));
    }
    canvas.Fill(Box(foot.x - width * 0.82f, top - width * 0.24f, foot.x + width * 0.82f, top), iron);
    const float lampTop = top - width * 1.2f, lampY = top - width * 0.75f;
    const Ink glass = beam == Beam::Dark ? shaded(0x6C7396) : Ink::Hex(0xFFF2B8);
    canvas.Fill(Box(foot.x - width * 0.47f, lampTop, foot.x + width * 0.47f, top - width * 0.24f), glass);
    canvas.Fill({{foot.x - width * 0.7f, lampTop}, {foot.x, top - width * 1.95f}, {foot.x + width * 0.7f, lampTop}},
                iron);
    if (beam == Beam::Dark) {
        return;
    }
    if (beam == Beam::Sweeping) {
        const float reach = height * 4.4f;
        canvas.Fill(
            {{foot.x, lampY}, {foot.x - reach, lampY - reach * 0.17f}, {foot.x - reach, lampY + reach * 0.03f}},
            [=](Spot at) { return Ink::Hex(0xFFF3C4, 0.42f * std::clamp(1 - (foot.x - at.x) / reach, 0.0f, 1.0f)); });
    }
    canvas.Glow({foot.x, lampY}, height * 0.95f, Ink::Hex(0xFFEBA6, 0.8f));
}
