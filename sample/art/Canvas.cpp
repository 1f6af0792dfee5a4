#include "Canvas.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

#include "fonts/Font.h"

namespace {

constexpr int LinesPerRow = 4;      // of the raster that edges are measured with
constexpr int StepsPerSegment = 8;  // of smooth lines
constexpr float DegreesToRadians = std::numbers::pi_v<float> / 180;

/// The smooth line through b and c, with a and d beside them.
Spot Between(Spot a, Spot b, Spot c, Spot d, float t) {
    const auto along = [t](float p, float q, float r, float s) {
        return 0.5f * (2 * q + (r - p) * t + (2 * p - 5 * q + 4 * r - s) * t * t + (3 * q - p - 3 * r + s) * t * t * t);
    };
    return {along(a.x, b.x, c.x, d.x), along(a.y, b.y, c.y, d.y)};
}

std::uint8_t ToByte(float value) {
    return static_cast<std::uint8_t>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
}

/// Where the outline crosses a horizontal line, from left to right.
void FindCrossings(const Outline& outline, float y, std::vector<float>& crossings) {
    crossings.clear();
    for (std::size_t i = 0; i < outline.size(); ++i) {
        const Spot a = outline[i];
        const Spot b = outline[(i + 1) % outline.size()];
        if ((a.y <= y) != (b.y <= y)) {
            crossings.push_back(a.x + (y - a.y) / (b.y - a.y) * (b.x - a.x));
        }
    }
    std::sort(crossings.begin(), crossings.end());
}

/// Adds how much of each pixel lies between the two ends.
void CoverSpan(std::vector<float>& coverage, float from, float to) {
    from = std::clamp(from, 0.0f, static_cast<float>(coverage.size()));
    to = std::clamp(to, from, static_cast<float>(coverage.size()));
    for (std::size_t x = static_cast<std::size_t>(from); x < coverage.size() && static_cast<float>(x) < to; ++x) {
        const float left = std::max(from, static_cast<float>(x));
        const float right = std::min(to, static_cast<float>(x + 1));
        coverage[x] += (right - left) / LinesPerRow;
    }
}

struct Line {
    std::vector<GlyphImage> glyphs;
    int width = 0, ascent;

    Line(std::u16string_view text, int height) : glyphs(text.size()) {
        const std::unique_ptr<Font> font = Font::Create({.height = height, .weight = 700, .serif = true});
        if (!font) {
            throw std::runtime_error("there is no font to write with");
        }
        for (std::size_t i = 0; i < text.size(); ++i) {
            font->DrawGlyph(text[i], {}, glyphs[i]);
            width += glyphs[i].advanceX;
        }
        ascent = font->GetMetrics().ascent;
    }
};

}  // namespace

Ink Mix(Ink from, Ink to, float share) {
    const float keep = 1 - share;
    return {from.r * keep + to.r * share, from.g * keep + to.g * share, from.b * keep + to.b * share,
            from.a * keep + to.a * share};
}

Outline Oval(Spot centre, float radiusX, float radiusY, float degrees) {
    constexpr int Points = 72;
    const float turn = degrees * DegreesToRadians;
    Outline outline;
    for (int i = 0; i < Points; ++i) {
        const float angle = static_cast<float>(i) * 360 / Points * DegreesToRadians;
        const float x = std::cos(angle) * radiusX;
        const float y = std::sin(angle) * radiusY;
        outline.push_back(
            {centre.x + x * std::cos(turn) - y * std::sin(turn), centre.y + x * std::sin(turn) + y * std::cos(turn)});
    }
    return outline;
}

Outline Box(float left, float top, float right, float bottom) {
    return {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
}

Outline RoundBox(float left, float top, float right, float bottom, float radius) {
    const Spot corners[] = {{right - radius, bottom - radius},
                            {left + radius, bottom - radius},
                            {left + radius, top + radius},
                            {right - radius, top + radius}};
    constexpr int PointsPerCorner = 10;
    Outline outline;
    for (int corner = 0; corner < 4; ++corner) {
        for (int i = 0; i <= PointsPerCorner; ++i) {
            const float angle =
                (static_cast<float>(corner) * 90 + static_cast<float>(i) * 90 / PointsPerCorner) * DegreesToRadians;
            outline.push_back(
                {corners[corner].x + std::cos(angle) * radius, corners[corner].y + std::sin(angle) * radius});
        }
    }
    return outline;
}

Outline Curve(const std::vector<Spot>& through) {
    const std::size_t count = through.size();
    Outline outline;
    for (std::size_t i = 0; i < count; ++i) {
        for (int step = 0; step < StepsPerSegment; ++step) {
            outline.push_back(Between(through[(i + count - 1) % count], through[i], through[(i + 1) % count],
                                      through[(i + 2) % count], static_cast<float>(step) / StepsPerSegment));
        }
    }
    return outline;
}

Outline Stroke(const std::vector<Spot>& along, float startWidth, float endWidth) {
    Outline line;
    for (std::size_t i = 0; i + 1 < along.size(); ++i) {
        for (int step = 0; step <= StepsPerSegment; ++step) {
            line.push_back(Between(along[i == 0 ? 0 : i - 1], along[i], along[i + 1],
                                   along[std::min(i + 2, along.size() - 1)],
                                   static_cast<float>(step) / StepsPerSegment));
        }
    }
    Outline outline = line;
    Outline back;
    for (std::size_t i = 0; i < line.size(); ++i) {
        const Spot before = line[i == 0 ? 0 : i - 1];
        const Spot after = line[std::min(i + 1, line.size() - 1)];
        const float length = std::max(std::hypot(after.x - before.x, after.y - before.y), 1e-4f);
        const float share = static_cast<float>(i) / static_cast<float>(line.size() - 1);
        const float half = (startWidth + (endWidth - startWidth) * share) / 2;
        const Spot side{-(after.y - before.y) / length * half, (after.x - before.x) / length * half};
        outline[i] = {line[i].x + side.x, line[i].y + side.y};
        back.push_back({line[i].x - side.x, line[i].y - side.y});
    }
    outline.insert(outline.end(), back.rbegin(), back.rend());
    return outline;
}

Outline Mirrored(Outline outline, float axisX) {
    for (Spot& spot : outline) {
        spot.x = 2 * axisX - spot.x;
    }
    return outline;
}

Shade Flat(Ink ink) {
    return [ink](Spot) { return ink; };
}

Shade Fade(Ink top, Ink bottom, float fromY, float toY) {
    return [=](Spot at) { return Mix(top, bottom, std::clamp((at.y - fromY) / (toY - fromY), 0.0f, 1.0f)); };
}

Canvas::Canvas(int width, int height)
    : m_width(width), m_height(height), m_inks(static_cast<std::size_t>(width) * height, Ink{0, 0, 0, 0}) {}

void Canvas::Fill(const Outline& outline, const Shade& shade) {
    const auto [top, bottom] =
        std::minmax_element(outline.begin(), outline.end(), [](Spot a, Spot b) { return a.y < b.y; });
    std::vector<float> coverage(static_cast<std::size_t>(m_width));
    std::vector<float> crossings;
    for (int y = std::max(0, static_cast<int>(top->y)); y < m_height && static_cast<float>(y) < bottom->y; ++y) {
        std::fill(coverage.begin(), coverage.end(), 0.0f);
        for (int line = 0; line < LinesPerRow; ++line) {
            FindCrossings(outline, static_cast<float>(y) + (static_cast<float>(line) + 0.5f) / LinesPerRow, crossings);
            for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
                CoverSpan(coverage, crossings[i], crossings[i + 1]);
            }
        }
        for (int x = 0; x < m_width; ++x) {
            if (coverage[static_cast<std::size_t>(x)] > 0) {
                Blend(x, y, shade({static_cast<float>(x), static_cast<float>(y)}),
                      coverage[static_cast<std::size_t>(x)]);
            }
        }
    }
}

void Canvas::Glow(Spot centre, float radius, Ink ink) {
    const int left = std::max(0, static_cast<int>(centre.x - radius));
    const int top = std::max(0, static_cast<int>(centre.y - radius));
    for (int y = top; y < m_height && static_cast<float>(y) < centre.y + radius; ++y) {
        for (int x = left; x < m_width && static_cast<float>(x) < centre.x + radius; ++x) {
            const float distance =
                std::hypot(static_cast<float>(x) - centre.x, static_cast<float>(y) - centre.y) / radius;
            if (distance < 1) {
                Blend(x, y, ink, (1 - distance) * (1 - distance));
            }
        }
    }
}

int FitHeight(std::u16string_view line, std::int32_t width, int height) {
    const int natural = Line(line, height).width;
    return natural > width ? height * width / natural : height;
}

void Canvas::Write(std::u16string_view text, Spot middle, int height, Ink ink) {
    const Line line(text, height);
    int pen = static_cast<int>(middle.x) - line.width / 2;
    const int baseline = static_cast<int>(middle.y) - height / 2 + line.ascent;
    for (const GlyphImage& glyph : line.glyphs) {
        for (std::size_t i = 0; i < glyph.levels.size(); ++i) {
            const int x = pen + glyph.originX + static_cast<int>(i % glyph.width);
            const int y = baseline - glyph.originY + static_cast<int>(i / glyph.width);
            if (x >= 0 && x < m_width && y >= 0 && y < m_height) {
                Blend(x, y, ink, static_cast<float>(glyph.levels[i]) / 255);
            }
        }
        pen += glyph.advanceX;
    }
}

void Canvas::WriteRimmed(std::u16string_view text, Spot middle, int height, Ink ink, Ink rim, int width) {
    for (int dy = -width; dy <= width; ++dy) {
        for (int dx = -width; dx <= width; ++dx) {
            if (dx != 0 || dy != 0) {
                Write(text, {middle.x + static_cast<float>(dx), middle.y + static_cast<float>(dy)}, height, rim);
            }
        }
    }
    Write(text, middle, height, ink);
}

void Canvas::Paste(const Picture& picture, const RECT& from, const RECT& to) {
    constexpr int Samples = 4;  // in each direction
    const auto at = [](int begin, int width, int cells, int number, std::uint32_t size) {
        const int place = begin + width * (2 * number + 1) / (2 * cells);
        return static_cast<std::uint32_t>(std::clamp(place, 0, static_cast<int>(size) - 1));
    };
    const int columns = to.Width() * Samples, rows = to.Height() * Samples;
    for (int pixel = 0; pixel < to.Width() * to.Height(); ++pixel) {
        const int x = pixel % to.Width(), y = pixel / to.Width();
        Ink sum{0, 0, 0, 0};
        for (int i = 0; i < Samples * Samples; ++i) {
            const D3DCOLOR color =
                picture.At(at(from.left, from.Width(), columns, x * Samples + i % Samples, picture.width),
                           at(from.top, from.Height(), rows, y * Samples + i / Samples, picture.height));
            const auto alpha = static_cast<float>(color.Alpha());
            sum.r += static_cast<float>(color.Red()) * alpha;
            sum.g += static_cast<float>(color.Green()) * alpha;
            sum.b += static_cast<float>(color.Blue()) * alpha;
            sum.a += alpha;
        }
        if (sum.a > 0) {
            const float scale = 1 / (255 * sum.a);
            Blend(to.left + x, to.top + y, {sum.r * scale, sum.g * scale, sum.b * scale, 1},
                  sum.a / (255 * Samples * Samples));
        }
    }
}

void Canvas::Wash(const Shade& shade) {
    Fill(Box(0, 0, static_cast<float>(m_width), static_cast<float>(m_height)), shade);
}

void Canvas::Mirror() {
    for (auto row = m_inks.begin(); row != m_inks.end(); row += m_width) {
        std::reverse(row, row + m_width);
    }
}

Picture Canvas::Finish() const {
    return Picture(static_cast<std::uint32_t>(m_width), static_cast<std::uint32_t>(m_height), [this](int x, int y) {
        const Ink ink = m_inks[static_cast<std::size_t>(y) * m_width + x];
        const float scale = ink.a > 0 ? 1 / ink.a : 0;
        return D3DCOLOR::Argb(ToByte(ink.a), ToByte(ink.r * scale), ToByte(ink.g * scale), ToByte(ink.b * scale));
    });
}

void Canvas::Blend(int x, int y, Ink ink, float coverage) {
    const float alpha = ink.a * std::min(coverage, 1.0f);
    Ink& below = m_inks[static_cast<std::size_t>(y) * m_width + x];
    const float keep = 1 - alpha;
    below = {ink.r * alpha + below.r * keep, ink.g * alpha + below.g * keep, ink.b * alpha + below.b * keep,
             alpha + below.a * keep};
}
