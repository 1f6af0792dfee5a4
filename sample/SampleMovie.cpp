#include "SampleMovie.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "MovieWriter.h"
#include "art/Pictures.h"

namespace {

constexpr double Seconds = 3;
constexpr double Night = 0.25;       // of the picture's light
constexpr double BeamWidth = 260;    // pixels
constexpr double FadeSeconds = 0.4;  // at both ends

double BeamAt(double time) {
    return 400 + 600 * std::sin((time / Seconds - 0.5) * std::numbers::pi);
}

D3DCOLOR Lit(D3DCOLOR color, double light) {
    const auto channel = [light](std::uint8_t value) {
        return static_cast<std::uint8_t>(value * std::min(light, 1.0));
    };
    return D3DCOLOR::Argb(255, channel(color.Red()), channel(color.Green()), channel(color.Blue()));
}

std::int16_t Hum(double time) {
    const double swell = std::sin(std::numbers::pi * time / Seconds);
    return static_cast<std::int16_t>(5000 * swell * std::sin(2 * std::numbers::pi * 220 * time));
}

}  // namespace

void WriteSampleMovie(const std::filesystem::path& data) {
    const Picture harbour = PaintHarbour();
    const auto pictureAt = [&harbour](double time) {
        const double fade = std::clamp(std::min(time, Seconds - time) / FadeSeconds, 0.0, 1.0);
        const double centre = BeamAt(time);
        return Picture(harbour.width, harbour.height, [&](int x, int y) {
            const double beam = std::max(0.0, 1 - std::abs(x - centre) / BeamWidth);
            return Lit(harbour.At(x, y), fade * (Night + beam));
        });
    };
    WriteMovie(
        data / "mv0001.bin",
        {.size = {800, 600}, .picturesPerSecond = 12, .seconds = Seconds, .pictureAt = pictureAt, .sampleAt = Hum});
}
