// What animations over the screen are made of.
#include "Pictures.h"

Picture PaintPetal() {
    Canvas canvas(64, 64);
    canvas.Fill(Curve({{32, 4}, {50, 20}, {50, 42}, {36, 60}, {32, 54}, {26, 60}, {14, 42}, {15, 20}}),
                Fade(Ink::Hex(0xFFF0F4), Ink::Hex(0xF59AB8), 4, 60));
    canvas.Fill(Stroke({{32, 54}, {33, 36}, {32, 20}}, 2, 0.5f), Ink::Hex(0xE0789C, 0.6f));
    return canvas.Finish();
}

Picture PaintEveningLight() {
    Canvas canvas(256, 256);
    canvas.Glow({170, 80}, 170, Ink::Hex(0xFFB060, 0.8f));
    return canvas.Finish();
}
