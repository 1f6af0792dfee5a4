// What scenes in space are covered with, and what stands far away in them.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "Pictures.h"
#include "Scenery.h"

Picture PaintPlanks() {
    constexpr int Edge = 128, Plank = 32;
    Canvas canvas(Edge, Edge);
    for (int top = 0; top < Edge; top += Plank) {
        const auto y = static_cast<float>(top);
        const Ink wood = Mix(Ink::Hex(0xA07850), Ink::Hex(0x86603E), static_cast<float>(top / Plank % 3) / 2);
        canvas.Fill(Box(0, y, Edge, y + Plank), wood);
        canvas.Fill(Box(0, y + Plank - 3, Edge, y + Plank), Ink::Hex(0x4A3220));
        canvas.Fill(Box(0, y + 12, Edge, y + 13.5f), Mix(wood, Ink::Hex(0x4A3220), 0.35f));
    }
    return canvas.Finish();
}

Picture PaintWater() {
    constexpr int Edge = 128;
    return {Edge, Edge, [](int x, int y) {
                constexpr float Turn = 2 * std::numbers::pi_v<float> / Edge;
                const auto u = static_cast<float>(x) * Turn, v = static_cast<float>(y) * Turn;
                const float wave = std::sin(3 * v + 1.5f * std::sin(u)) + 0.6f * std::sin(7 * v + 2 * u);
                const auto light = static_cast<std::uint8_t>(wave > 1.1f ? 70 : 20 + 10 * wave + 10);
                return D3DCOLOR::Argb(255, static_cast<std::uint8_t>(20 + light / 2),
                                      static_cast<std::uint8_t>(40 + light), static_cast<std::uint8_t>(80 + light));
            }};
}

Picture PaintGrass() {
    constexpr int Edge = 128, Blades = 260;
    Canvas canvas(Edge, Edge);
    canvas.Wash(Flat(Ink::Hex(0x3E5C48)));
    for (int i = 0; i < Blades; ++i) {
        // Steps that hit every place before they come back to the first.
        const auto x = static_cast<float>(i * 47 % Edge), y = static_cast<float>(i * 29 % (Edge - 16) + 14);
        const float lean = static_cast<float>(i % 5) - 2;
        canvas.Fill(Stroke({{x, y}, {x + lean / 2, y - 6}, {x + lean, y - 12}}, 3, 1),
                    Mix(Ink::Hex(0x30483C), Ink::Hex(0x6A8C66), static_cast<float>(i % 7) / 6));
    }
    return canvas.Finish();
}

Picture PaintNightSky() {
    constexpr float Edge = 1024, Horizon = 640;
    Canvas canvas(1024, 1024);
    canvas.Wash(Fade(Ink::Hex(0x0B1030), Ink::Hex(0x2A356A), 200, Horizon));
    for (const Spot cloud : {Spot{210, 250}, Spot{640, 215}, Spot{430, 340}, Spot{860, 365}, Spot{180, 440}}) {
        for (const float side : {-Edge, 0.0f, Edge}) {  // the sky tiles seamlessly
            PaintCloud(canvas, {cloud.x + side, cloud.y}, 520, Ink::Hex(0x3A4578, 0.45f));
        }
    }
    return canvas.Finish();
}

Picture PaintFoggyNight() {
    constexpr float Horizon = 640;
    Canvas canvas(1024, 1024);
    canvas.Wash(Fade(Ink::Hex(0x0C1233), Ink::Hex(0x55659A), 260, Horizon));
    PaintStars(canvas, 12, 120, Horizon - 150);
    PaintMoon(canvas, {430, 420}, 22);
    canvas.Fill(Ridge(Horizon + 4, 34, 4.1f), Ink::Hex(0x2C3868));
    return canvas.Finish();
}

Picture PaintFogBank() {
    constexpr int Width = 512, Height = 128;
    return {Width, Height, [](int x, int y) {
                constexpr float Turn = 2 * std::numbers::pi_v<float> / Width;
                const auto u = static_cast<float>(x) * Turn;
                const float middle = 0.55f + 0.08f * std::sin(u) + 0.05f * std::sin(3 * u + 1);
                const float distance = std::abs(static_cast<float>(y) / Height - middle) / 0.34f;
                const float density = std::max(1 - distance * distance, 0.0f);
                return D3DCOLOR::Argb(static_cast<std::uint8_t>(110 * density * density), 170, 184, 220);
            }};
}

Picture PaintLighthouse(bool isLit) {
    Canvas canvas(512, 512);
    canvas.Fill(Curve({{150, 506}, {190, 480}, {256, 470}, {330, 482}, {372, 506}}),
                Fade(Ink::Hex(0x2A2C50), Ink::Hex(0x14182E), 470, 506));
    PaintLighthouse(canvas, {256, 488}, 250, isLit ? Beam::Lit : Beam::Dark, Ink::Hex(0x141A3C, 0.5f));
    return canvas.Finish();
}
