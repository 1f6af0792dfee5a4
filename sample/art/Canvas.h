// A small painter: soft-edged outlines filled with colours that may change from place to place.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "PictureWriter.h"

struct Spot {
    float x = 0, y = 0;
};

struct Ink {
    float r = 0, g = 0, b = 0, a = 1;

    /// 0xRRGGBB, as painters write it.
    static constexpr Ink Hex(unsigned rgb, float alpha = 1) {
        return {static_cast<float>(rgb >> 16 & 0xFF) / 255, static_cast<float>(rgb >> 8 & 0xFF) / 255,
                static_cast<float>(rgb & 0xFF) / 255, alpha};
    }
};
Ink Mix(Ink from, Ink to, float share);

using Outline = std::vector<Spot>;
Outline Oval(Spot centre, float radiusX, float radiusY, float degrees = 0);
Outline Box(float left, float top, float right, float bottom);
Outline RoundBox(float left, float top, float right, float bottom, float radius);
/// A smooth closed line through the points.
Outline Curve(const std::vector<Spot>& through);
/// A brush stroke along a smooth line, from one width to the other.
Outline Stroke(const std::vector<Spot>& along, float startWidth, float endWidth);
Outline Mirrored(Outline outline, float axisX);

using Shade = std::function<Ink(Spot)>;
Shade Flat(Ink ink);
/// From one ink at the top to another at the bottom.
Shade Fade(Ink top, Ink bottom, float fromY, float toY);

/// The height, or the largest one at which the line isn't wider.
int FitHeight(std::u16string_view line, std::int32_t width, int height);

class Canvas {
public:
    Canvas(int width, int height);

    int Width() const { return m_width; }
    int Height() const { return m_height; }

    void Fill(const Outline& outline, const Shade& shade);
    void Fill(const Outline& outline, Ink ink) { Fill(outline, Flat(ink)); }
    /// Light that falls off around a spot.
    void Glow(Spot centre, float radius, Ink ink);
    /// One line with its middle at the spot.
    void Write(std::u16string_view text, Spot middle, int height, Ink ink);
    /// The same with a dark rim, to be read over anything.
    void WriteRimmed(std::u16string_view text, Spot middle, int height, Ink ink, Ink rim, int width = 1);
    /// A part of a picture, made smaller or larger.
    void Paste(const Picture& picture, const RECT& from, const RECT& to);
    /// Everything, also where nothing was painted yet.
    void Wash(const Shade& shade);

    /// Swaps left and right of all that was painted.
    void Mirror();

    Picture Finish() const;

private:
    void Blend(int x, int y, Ink ink, float coverage);

    int m_width, m_height;
    std::vector<Ink> m_inks;  // multiplied by their alpha
};
