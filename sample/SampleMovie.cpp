#include "SampleMovie.h"

#include <algorithm>
#include <cmath>

#include "MovieWriter.h"
#include "Tape.h"
#include "art/Pictures.h"

namespace {

constexpr double Seconds = 6;
constexpr double BeamWidth = 300;    // pixels
constexpr double FadeSeconds = 0.6;  // at both ends

/// It comes from the lighthouse at the right and sweeps over the sea.
double BeamAt(double time) {
    return 1100 - 1500 * time / Seconds;
}

/// What the beam has touched stays clear.
double ClearAt(double x, double time) {
    return std::clamp((x - BeamAt(time)) / BeamWidth + 0.5, 0.0, 1.0);
}

D3DCOLOR Mixed(D3DCOLOR from, D3DCOLOR to, double share) {
    const auto channel = [share](std::uint8_t a, std::uint8_t b) {
        return static_cast<std::uint8_t>(a * (1 - share) + b * share);
    };
    return D3DCOLOR::Argb(255, channel(from.Red(), to.Red()), channel(from.Green(), to.Green()),
                          channel(from.Blue(), to.Blue()));
}

D3DCOLOR Lit(D3DCOLOR color, double light) {
    const auto channel = [light](std::uint8_t value) {
        return static_cast<std::uint8_t>(value * std::min(light, 1.0));
    };
    return D3DCOLOR::Argb(255, channel(color.Red()), channel(color.Green()), channel(color.Blue()));
}

/// A wave rolls in, and the lamp's chord opens above it, note by note. All end with the movie.
SoundSamples MakeSound() {
    constexpr double step = 0.45;
    Tape tape(Seconds);
    tape.Roll(1);
    double start = 0;
    for (const int note : {-21, -14, -9, -5, -2, 3, 7, 10}) {
        tape.Play(start, Seconds - start, Pitch(note), 0.15);
        start += step;
    }
    return tape.Take();
}

}  // namespace

void WriteSampleMovie(const std::filesystem::path& data) {
    const Picture fog = PaintHarbourInFog();
    const Picture clear = PaintHarbourWithShip();
    const auto pictureAt = [&](double time) {
        const double fade = std::clamp(std::min(time, Seconds - time) / FadeSeconds, 0.0, 1.0);
        return Picture(fog.width, fog.height, [&](int x, int y) {
            const double beam = std::max(0.0, 1 - std::abs(x - BeamAt(time)) / BeamWidth);
            return Lit(Mixed(fog.At(x, y), clear.At(x, y), ClearAt(x, time)), fade * (0.85 + 0.5 * beam));
        });
    };
    const auto sampleAt = [sound = MakeSound()](double time) {
        return sound.samples.at(static_cast<std::size_t>(std::lround(time * sound.rate)) * sound.channels);
    };
    WriteMovie(data / "mv0001.bin", {.size = {800, 600},
                                     .picturesPerSecond = 12,
                                     .seconds = Seconds,
                                     .pictureAt = pictureAt,
                                     .sampleAt = sampleAt});
}
