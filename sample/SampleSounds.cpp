#include "SampleSounds.h"

#include <array>
#include <cmath>
#include <numbers>

#include "DataFileWriter.h"
#include "SoundWriter.h"
#include "soundcontrol/StaticSe.h"

namespace {

constexpr std::uint32_t Rate = 44100;

/// Notes count half tones from the A of 440 Hz.
double Pitch(int note) {
    return 440 * std::pow(2, note / 12.0);
}

/// A stretch of sound that notes are played into. What rings beyond the end goes on where the loop begins.
class Tape {
public:
    explicit Tape(double seconds, double loopStart = 0)
        : m_left(Frames(seconds)), m_right(m_left.size()), m_loopStart(Frames(loopStart)) {}

    /// Fades away over its length. Pan is -1 to 1.
    void Play(double start, double length, double pitch, double level, double pan = 0) {
        const std::size_t count = Frames(length);
        for (std::size_t at = 0; at < count; ++at) {
            const double time = static_cast<double>(at) / Rate;
            const double attack = std::min(1.0, time / 0.004);
            const double fade = std::pow(1 - static_cast<double>(at) / static_cast<double>(count), 2);
            const double phase = 2 * std::numbers::pi * pitch * time;
            const double value = level * attack * fade * (std::sin(phase) + 0.3 * std::sin(2 * phase) * fade);
            std::size_t frame = Frames(start) + at;
            while (frame >= m_left.size()) {
                frame -= m_left.size() - m_loopStart;
            }
            m_left[frame] += value * (1 - pan);
            m_right[frame] += value * (1 + pan);
        }
    }

    /// A wave that rolls in and out again, over the whole tape.
    void Roll(double level) {
        std::uint32_t state = 1;
        double soft = 0;
        for (std::size_t at = 0; at < m_left.size(); ++at) {
            const double swell = 0.5 - 0.5 * std::cos(2 * std::numbers::pi * static_cast<double>(at) /
                                                      static_cast<double>(m_left.size()));
            state = state * 1664525 + 1013904223;
            soft += (static_cast<double>(state) / 0x80000000 - 1 - soft) * (0.02 + 0.1 * swell);
            m_left[at] += soft * level * swell;
            m_right[at] += soft * level * swell;
        }
    }

    std::size_t LoopStart() const { return m_loopStart; }
    SoundSamples Take() const {
        SoundSamples sound;
        for (std::size_t at = 0; at < m_left.size(); ++at) {
            for (const double value : {m_left[at], m_right[at]}) {
                sound.samples.push_back(static_cast<std::int16_t>(std::tanh(value) * 30000));
            }
        }
        return sound;
    }

private:
    static std::size_t Frames(double seconds) { return static_cast<std::size_t>(std::lround(seconds * Rate)); }

    std::vector<double> m_left, m_right;
    std::size_t m_loopStart;
};

/// A system sound: up to three notes, one after the other.
struct Effect {
    std::array<int, 3> notes;
    int count;
    double step;  ///< Seconds from note to note.
};

constexpr std::array<Effect, SystemSeCount> Effects{{
    {{12}, 1, 0.05},         {{12, 19}, 2, 0.06},   {{12, 5}, 2, 0.06},    {{7, 12}, 2, 0.05},
    {{9, 2}, 2, 0.06},       {{14, 17}, 2, 0.05},   {{17, 14}, 2, 0.05},   {{0, 7, 12}, 3, 0.05},
    {{12, 7, 0}, 3, 0.05},   {{16}, 1, 0.05},       {{19}, 1, 0.05},       {{4, 11}, 2, 0.07},
    {{11, 4}, 2, 0.07},      {{2, 9, 14}, 3, 0.06}, {{14, 9, 2}, 3, 0.06}, {{7, 12, 19}, 3, 0.08},
    {{12, 16, 19}, 3, 0.07}, {{-5, -8}, 2, 0.1},    {{-12}, 1, 0.12},      {{0, 4, 7}, 3, 0.09},
    {{5, 9, 12}, 3, 0.09},   {{21}, 1, 0.04},       {{24}, 1, 0.04},       {{12, 24}, 2, 0.05},
    {{24, 12}, 2, 0.05},     {{-3, 4}, 2, 0.08},    {{4, -3}, 2, 0.08},    {{7, 11, 14}, 3, 0.08},
    {{12, 12, 12}, 3, 0.1},
}};

std::vector<std::byte> MakeEffect(const Effect& effect) {
    constexpr double Ring = 0.15;
    Tape tape(effect.count * effect.step + Ring);
    for (int note = 0; note < effect.count; ++note) {
        tape.Play(note * effect.step, Ring, Pitch(effect.notes[static_cast<std::size_t>(note)]), 0.25);
    }
    return MakePelariStream(tape.Take());
}

/// A ship's bell.
std::vector<std::byte> MakeBell() {
    Tape tape(2.5);
    for (const double start : {0.0, 0.35}) {
        tape.Play(start, 2, Pitch(14), 0.2);
        tape.Play(start, 1.5, Pitch(21), 0.08);
    }
    return MakePelariStream(tape.Take());
}

std::vector<std::byte> MakeWaves() {
    Tape tape(6);
    tape.Roll(2);
    return MakePelariStream(tape.Take());
}

/// A few syllables, hummed.
std::vector<std::byte> MakeVoice(std::initializer_list<int> notes) {
    constexpr double Syllable = 0.22;
    Tape tape(Syllable * static_cast<double>(notes.size() + 1));
    double start = 0;
    for (const int note : notes) {
        tape.Play(start, Syllable * 1.5, Pitch(note), 0.2);
        tape.Play(start, Syllable, Pitch(note + 12), 0.1);
        start += Syllable;
    }
    return MakePelariStream(tape.Take());
}

/// Four chords with a bass, broken into eighths, and a melody above them.
struct Tune {
    double eighth;  ///< Seconds.
    std::array<std::array<int, 4>, 4> chords;
    std::array<int, 16> melody;  ///< A note for each half bar.
};

constexpr std::array<Tune, 3> Tunes{{
    {0.25,
     {{{-21, -9, -5, 0}, {-16, -9, -4, 0}, {-14, -10, -7, -2}, {-17, -10, -5, -2}}},
     {12, 7, 10, 12, 15, 12, 10, 8, 14, 10, 7, 10, 5, 7, 3, 7}},
    {0.2,
     {{{-14, -5, -2, 2}, {-19, -7, -3, 0}, {-21, -9, -5, 0}, {-16, -8, -4, -1}}},
     {14, 17, 14, 10, 12, 9, 5, 9, 12, 15, 12, 7, 11, 8, 11, 4}},
    {0.14,
     {{{-24, -12, -9, -5}, {-26, -14, -10, -7}, {-28, -16, -12, -9}, {-29, -17, -13, -10}}},
     {12, 15, 19, 15, 14, 10, 14, 17, 12, 8, 12, 15, 11, 14, 11, 7}},
}};

/// The first chord is an introduction; the loop begins behind it.
std::vector<std::byte> MakeTune(const Tune& tune) {
    constexpr std::size_t Rounds = 2, EighthsPerBar = 8;
    const double bar = tune.eighth * EighthsPerBar;
    const std::size_t bars = tune.chords.size() * Rounds + 1;
    Tape tape(bar * static_cast<double>(bars), bar);
    for (std::size_t index = 0; index < bars; ++index) {
        const std::array<int, 4>& chord = tune.chords[index % tune.chords.size()];
        const double start = bar * static_cast<double>(index);
        tape.Play(start, bar * 1.2, Pitch(chord[0]), 0.2);
        for (std::size_t eighth = 0; eighth < EighthsPerBar; ++eighth) {
            const int note = chord[1 + eighth % 3];
            tape.Play(start + tune.eighth * static_cast<double>(eighth), 0.6, Pitch(note), 0.07,
                      eighth % 2 != 0 ? 0.5 : -0.5);
        }
        for (std::size_t half = 0; half < 2 && index > 0; ++half) {
            const int note = tune.melody[(index * 2 + half) % tune.melody.size()];
            tape.Play(start + bar / 2 * static_cast<double>(half), bar * 0.7, Pitch(note), 0.12);
        }
    }
    const SoundSamples sound = tape.Take();
    return MakePelariStream(sound, {static_cast<std::uint32_t>(tape.LoopStart()), sound.FrameCount()});
}

}  // namespace

void WriteSampleSounds(const std::filesystem::path& data, const std::filesystem::path& voice) {
    std::vector<std::vector<std::byte>> effects, tunes;
    for (const Effect& effect : Effects) {
        effects.push_back(MakeEffect(effect));
    }
    effects.push_back(MakeWaves());  // those of the story follow, from number 30 on
    effects.push_back(MakeBell());
    for (const Tune& tune : Tunes) {
        tunes.push_back(MakeTune(tune));
    }
    WriteDataFile(data / "se0000.bin", MakePelariPack(effects));
    WriteDataFile(data / "bgm0000.bin", MakePelariPack(tunes));
    const std::vector<std::byte> voices[] = {MakeVoice({7, 10, 12, 10, 7}), MakeVoice({3, 3, 5, 2})};
    WriteDataFile(voice / "v0000", MakePelariPack(voices));
}
