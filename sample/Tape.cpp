#include "Tape.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr std::uint32_t Rate = 44100;
constexpr double Turn = 2 * std::numbers::pi;

/// From -1 to 1, the same in every build.
class Noise {
public:
    double Next() {
        m_state = m_state * 1664525 + 1013904223;
        return static_cast<double>(m_state) / 0x80000000 - 1;
    }

private:
    std::uint32_t m_state = 1;
};

}  // namespace

double Pitch(int note) {
    return 440 * std::pow(2, note / 12.0);
}

Tape::Tape(double seconds) : m_left(Frames(seconds)), m_right(m_left.size()) {}

std::size_t Tape::Frames(double seconds) {
    return static_cast<std::size_t>(std::lround(seconds * Rate));
}

void Tape::Add(std::size_t frame, double value, double pan) {
    if (frame < m_left.size()) {
        m_left[frame] += value * (1 - pan);
        m_right[frame] += value * (1 + pan);
    }
}

void Tape::Slide(double start, double length, double fromPitch, double toPitch, double level, double pan) {
    const std::size_t count = Frames(length), first = Frames(start);
    double phase = 0;
    for (std::size_t at = 0; at < count; ++at) {
        const double share = static_cast<double>(at) / static_cast<double>(count);
        const double attack = std::min(1.0, static_cast<double>(at) / Rate / 0.004);
        const double fade = std::pow(1 - share, 2);
        Add(first + at, level * attack * fade * (std::sin(phase) + 0.3 * std::sin(2 * phase) * fade), pan);
        phase += Turn * (fromPitch + (toPitch - fromPitch) * share) / Rate;
    }
}

void Tape::Hiss(double start, double length, double fromBrightness, double toBrightness, double level) {
    const std::size_t count = Frames(length), first = Frames(start);
    Noise noise;
    double soft = 0;
    for (std::size_t at = 0; at < count; ++at) {
        const double share = static_cast<double>(at) / static_cast<double>(count);
        const double brightness = fromBrightness + (toBrightness - fromBrightness) * share;
        soft += (noise.Next() - soft) * std::clamp(brightness, 0.001, 1.0);
        const double attack = std::min(1.0, share * 40);
        Add(first + at, soft * level * attack * std::pow(1 - share, 2), 0);
    }
}

void Tape::Roll(double level, double brightness, double start) {
    const auto first = static_cast<std::size_t>(start * static_cast<double>(m_left.size()));
    Noise noise;
    double soft = 0;
    for (std::size_t at = 0; at < m_left.size(); ++at) {
        const double swell = 0.5 - 0.5 * std::cos(Turn * static_cast<double>(at) / static_cast<double>(m_left.size()));
        soft += (noise.Next() - soft) * (0.02 + brightness * swell);
        Add((first + at) % m_left.size(), soft * level * swell, 0);
    }
}

void Tape::Sing(double start, double length, double fromPitch, double toPitch, std::array<double, 2> vowel,
                double level) {
    constexpr int Overtones = 14;
    const std::size_t count = Frames(length), first = Frames(start);
    double phase = 0;
    for (std::size_t at = 0; at < count && first + at < m_left.size(); ++at) {
        const double share = static_cast<double>(at) / static_cast<double>(count);
        const double shake = 1 + 0.008 * std::sin(Turn * 5.5 * static_cast<double>(at) / Rate);
        const double pitch = (fromPitch + (toPitch - fromPitch) * share) * shake;
        phase += Turn * pitch / Rate;
        double value = 0;
        for (int overtone = 1; overtone <= Overtones; ++overtone) {
            const double frequency = pitch * overtone;
            const double colour = 0.08 + std::exp(-std::pow((frequency - vowel[0]) / 180, 2)) +
                                  0.5 * std::exp(-std::pow((frequency - vowel[1]) / 260, 2));
            value += std::sin(phase * overtone) * colour / overtone;
        }
        Add(first + at, value * std::min({1.0, share * 8, (1 - share) * 4}) * level, 0);
    }
}

SoundSamples Tape::Take() const {
    SoundSamples sound;
    for (std::size_t at = 0; at < m_left.size(); ++at) {
        for (const double value : {m_left[at], m_right[at]}) {
            sound.samples.push_back(static_cast<std::int16_t>(std::tanh(value) * 30000));
        }
    }
    return sound;
}
