// Pictures of the screens around the story.
#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "Pictures.h"
#include "Scenery.h"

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

Picture PaintTitleLamps() {
    constexpr float Width = 44, Height = 60;
    Canvas canvas(2 * static_cast<int>(Width), static_cast<int>(Height));
    for (const bool isLit : {true, false}) {
        const float x = isLit ? Width / 2 : Width * 1.5f;
        if (isLit) {
            canvas.Glow({x, 34}, 22, Ink::Hex(0xFFC870, 0.9f));
        }
        canvas.Fill(Stroke({{x - 8, 14}, {x, 6}, {x + 8, 14}}, 2, 2), Ink::Hex(0xCFC7DA));
        canvas.Fill(RoundBox(x - 11, 18, x + 11, 50, 8),
                    isLit ? Fade(Ink::Hex(0xFFF6D8), Ink::Hex(0xFFB85C), 18, 50) : Flat(Ink::Hex(0x8C93B8, 0.3f)));
        for (const float cap : {14.0f, 49.0f}) {
            canvas.Fill(Box(x - 8, cap, x + 8, cap + 4), Ink::Hex(isLit ? 0x8A5F42 : 0x8C93B8, isLit ? 1 : 0.6f));
        }
    }
    return canvas.Finish();
}

Picture PaintStaffRole(const std::vector<std::u16string>& lines) {
    constexpr int Width = 800, MostHeight = 4096, Margin = 20;
    constexpr float Top = 40, Title = 52, Heading = 24, Name = 34, Gap = 34, Spacing = 1.5f;
    std::vector<float> sizes;  // of the letters; 0 is a gap
    float height = Top;
    for (const std::u16string& line : lines) {
        const bool isHeading = !sizes.empty() && sizes.back() == 0;
        sizes.push_back(line.empty() ? 0 : sizes.empty() ? Title : isHeading ? Heading : Name);
        height += line.empty() ? Gap : sizes.back() * Spacing;
    }
    if (height > MostHeight) {
        throw std::runtime_error("there are too many names in the staff roll");
    }
    Canvas canvas(Width, static_cast<int>(height));
    float y = Top;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (sizes[i] == 0) {
            y += Gap;
            continue;
        }
        const int letters = FitHeight(lines[i], Width - 2 * Margin, static_cast<int>(sizes[i]));
        canvas.Write(lines[i], {402, y + 2}, letters, Ink::Hex(0x0B1030, 0.8f));
        canvas.Write(lines[i], {400, y}, letters, Ink::Hex(sizes[i] == Name ? 0xFFF6DC : 0xF0C070));
        y += sizes[i] * Spacing;
    }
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
