// Lights and signs of the dungeon, the tiles of its map, and the masks that its screens fade through.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "Pictures.h"

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

Spot OnCircle(Spot middle, float radius, float angle) {
    return {middle.x + radius * std::cos(angle), middle.y + radius * std::sin(angle)};
}

Outline Star(Spot middle, float radius, int points, float inner = 0.4f) {
    Outline outline;
    for (int i = 0; i < 2 * points; ++i) {
        const float angle = static_cast<float>(i) * Pi / static_cast<float>(points) - Pi / 2;
        outline.push_back(OnCircle(middle, i % 2 == 0 ? radius : radius * inner, angle));
    }
    return outline;
}

/// A picture of light: where it is 1, it is white.
Picture PaintLight(std::uint32_t width, std::uint32_t height, const std::function<float(Spot)>& light) {
    return {width, height, [&](int x, int y) {
                const Spot spot{(static_cast<float>(x) + 0.5f) / static_cast<float>(width) * 2 - 1,
                                (static_cast<float>(y) + 0.5f) / static_cast<float>(height) * 2 - 1};
                const auto value = static_cast<std::uint8_t>(std::clamp(light(spot), 0.0f, 1.0f) * 255);
                return D3DCOLOR::Argb(255, value, value, value);
            }};
}

float Falloff(float distance, float width) {
    return std::exp(-distance * distance / (width * width));
}

}  // namespace

Picture PaintOmen(int number) {
    Canvas canvas(128, 128);
    const Ink chalk = Ink::Hex(0xF4E8D0, 0.85f);
    const Spot middle{64, 64};
    if (number == 1) {  // the moon
        canvas.Fill(Curve({{70, 18}, {30, 34}, {22, 70}, {46, 106}, {84, 108}, {56, 84}, {50, 50}}), chalk);
    } else if (number == 2) {  // a wave
        for (const float y : {40.0f, 64.0f, 88.0f}) {
            canvas.Fill(Stroke({{14, y}, {36, y - 12}, {60, y + 6}, {84, y - 12}, {114, y}}, 7, 5), chalk);
        }
    } else {  // an eye
        canvas.Fill(Stroke({{10, 64}, {40, 38}, {88, 38}, {118, 64}}, 7, 7), chalk);
        canvas.Fill(Stroke({{10, 64}, {40, 90}, {88, 90}, {118, 64}}, 7, 7), chalk);
        canvas.Fill(Oval(middle, 17, 17), chalk);
        canvas.Fill(Oval(middle, 7, 10), Ink::Hex(0x402030));
    }
    return canvas.Finish();
}

Picture PaintShine() {
    return PaintLight(128, 128, [](Spot at) {
        const float distance = std::hypot(at.x, at.y);
        return 0.6f * Falloff(distance, 0.42f) + 0.5f * Falloff(distance, 0.15f) - 0.01f;
    });
}

Picture PaintFlame() {
    return PaintLight(256, 256, [](Spot at) {
        // It narrows towards the top, where it bends a little.
        const float height = (0.85f - at.y) / 1.7f;
        const float width = 0.46f * std::sqrt(std::max(height, 0.0f)) * (1.05f - height) * 2;
        const float aside = std::abs(at.x - 0.14f * std::sin(height * 5) * height);
        const float body = std::clamp((width - aside) * 7, 0.0f, 1.0f);
        const float core = Falloff(std::hypot(at.x, at.y - 0.35f), 0.26f);
        return height <= 0 || height >= 1 ? 0 : body * (0.42f + 0.3f * (1 - height) + 0.5f * core);
    });
}

Picture PaintRing() {
    return PaintLight(256, 256, [](Spot at) {
        const float distance = std::hypot(at.x, at.y), angle = std::atan2(at.y, at.x);
        const float marks = 0.5f + 0.5f * std::cos(12 * angle);
        return Falloff(distance - 0.86f, 0.03f) + 0.6f * Falloff(distance - 0.72f, 0.04f) * marks +
               0.25f * Falloff(distance - 0.8f, 0.12f);
    });
}

Picture PaintPortal() {
    return PaintLight(256, 256, [](Spot at) {
        const float distance = std::hypot(at.x, at.y), angle = std::atan2(at.y, at.x);
        const float arms = 0.5f + 0.5f * std::cos(5 * angle + 9 * distance);
        return (0.75f * Falloff(distance, 0.5f) + 0.55f * arms * Falloff(distance - 0.55f, 0.3f)) *
                   std::clamp((1 - distance) * 6, 0.0f, 1.0f) +
               Falloff(distance - 0.9f, 0.03f);
    });
}

Picture PaintStairwell() {
    Canvas canvas(256, 256);
    const Spot middle{128, 128};
    constexpr int Steps = 14;
    canvas.Fill(Oval(middle, 126, 126), Ink::Hex(0xC8B088));
    canvas.Fill(Oval(middle, 116, 116), Ink::Hex(0x3A2C28));
    for (int step = Steps - 1; step >= 0; --step) {
        const float from = static_cast<float>(step) * 2 * Pi / Steps, to = from + 2 * Pi / Steps;
        const Ink stone = Mix(Ink::Hex(0xFFE8B0), Ink::Hex(0x1C1824), static_cast<float>(step) / Steps);
        canvas.Fill(
            {middle, OnCircle(middle, 112, from), OnCircle(middle, 114, (from + to) / 2), OnCircle(middle, 112, to)},
            stone);
        canvas.Fill(Stroke({OnCircle(middle, 20, from), OnCircle(middle, 112, from)}, 2, 4), Ink::Hex(0x181420, 0.6f));
    }
    canvas.Fill(Oval(middle, 24, 24), Ink::Hex(0x0C0A12));
    canvas.Glow(middle, 40, Ink::Hex(0xFFD890, 0.5f));
    return canvas.Finish();
}

Picture PaintMapTile(int number) {
    Canvas canvas(16, 16);
    const Ink white = Ink::Hex(0xFFFFFF), dark = Ink::Hex(0x303040);
    const Spot middle{8, 8};
    switch (number) {
        case 1:  // floor
            canvas.Fill(Box(0, 0, 16, 16), Ink::Hex(0x8C9CC0));
            canvas.Fill(Box(0.5f, 0.5f, 15.5f, 15.5f), Ink::Hex(0xE4ECFF));
            break;
        case 2:  // wall, and what wasn't seen
            canvas.Fill(Box(0, 0, 16, 16), Ink::Hex(0x141830));
            break;
        case 3:  // the party
            canvas.Fill({{8, 0}, {15, 15}, {8, 11}, {1, 15}}, Ink::Hex(0x5A1020));
            canvas.Fill({{8, 2.4f}, {13, 13}, {8, 9.8f}, {3, 13}}, Ink::Hex(0xFF5A50));
            break;
        case 4:  // nothing special
            canvas.Fill(Oval(middle, 4, 4), white);
            break;
        case 5:  // an enemy
            canvas.Fill(Star(middle, 7.5f, 8, 0.62f), white);
            canvas.Fill(Oval({5.6f, 7}, 1.4f, 1.7f), Ink::Hex(0x000000));
            canvas.Fill(Oval({10.4f, 7}, 1.4f, 1.7f), Ink::Hex(0x000000));
            break;
        case 6:  // stairs
            canvas.Fill({{1, 15}, {1, 11}, {5, 11}, {5, 7}, {9, 7}, {9, 3}, {15, 3}, {15, 15}}, white);
            break;
        case 7:  // treasure
            canvas.Fill(RoundBox(1, 3, 15, 14, 2), white);
            canvas.Fill(Box(1, 7, 15, 8.4f), dark);
            canvas.Fill(Box(6.6f, 6, 9.4f, 10), dark);
            break;
        case 8:  // a spring
            canvas.Fill(Curve({{8, 0.5f}, {12.6f, 8.5f}, {8, 15}, {3.4f, 8.5f}}), white);
            break;
        case 9:  // a rare enemy
            canvas.Fill(Star(middle, 7.8f, 5), white);
            break;
        default:  // what a quest wants
            canvas.Fill(Oval(middle, 7.4f, 7.4f), white);
            canvas.Fill(Box(6.9f, 3, 9.1f, 9.2f), dark);
            canvas.Fill(Box(6.9f, 10.6f, 9.1f, 12.8f), dark);
            break;
    }
    return canvas.Finish();
}

Picture PaintFadeMask(int number) {
    return PaintLight(80, 60, [number](Spot at) {
        const Spot wide{at.x * 4 / 3, at.y};
        const float distance = std::hypot(wide.x, wide.y) / 1.67f, angle = std::atan2(wide.y, wide.x);
        switch (number) {
            case 20:  // from below, like water
                return (at.y + 1) / 2 + 0.1f * std::sin(at.x * 9);
            case 25:  // the corners of the screen first
                return 1.1f - distance * (0.8f + 0.2f * std::cos(8 * angle));
            case 35:  // the beam of the lighthouse
                return 0.15f + Falloff(std::remainder(angle - 0.5f, Pi), 0.5f) * 0.85f + 0.3f * (1 - distance);
            case 57:  // light rains down
                return (1 - at.y) / 2 * (0.7f + 0.3f * std::cos(at.x * 22));
            default:  // a turning stair
                return 1 - distance + 0.25f * std::cos(3 * angle + 7 * distance);
        }
    });
}
