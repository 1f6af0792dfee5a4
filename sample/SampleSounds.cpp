#include "SampleSounds.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <stdexcept>

#include "DataFileWriter.h"
#include "SoundWriter.h"
#include "SourceText.h"
#include "Tape.h"
#include "app/File.h"
#include "dx/VorbisReader.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"
#include "text/Text.h"

namespace {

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
    Tape tape((effect.count - 1) * effect.step + Ring);
    for (int note = 0; note < effect.count; ++note) {
        tape.Play(note * effect.step, Ring, Pitch(effect.notes[static_cast<std::size_t>(note)]), 0.4);
    }
    return MakePelariStream(tape.Take());
}

std::vector<std::byte> MakeBell(int note, double ring) {
    Tape tape(ring + 0.5);
    for (const double start : {0.0, 0.35}) {
        tape.Play(start, ring, Pitch(note), 0.2);
        tape.Play(start, ring * 0.75, Pitch(note + 7), 0.08);
        tape.Play(start, ring * 0.4, Pitch(note + 16), 0.04);
    }
    return MakePelariStream(tape.Take());
}

std::vector<std::byte> MakeNoise(double seconds, double level, double brightness) {
    Tape tape(seconds);
    tape.Roll(level, brightness);
    return MakePelariStream(tape.Take());
}

/// Goes on and on: a small wave lies between two large ones.
std::vector<std::byte> MakeSurf(double seconds, double level, double brightness) {
    Tape tape(seconds);
    tape.Roll(level, brightness);
    tape.Roll(level * 0.5, brightness * 0.7, 0.5);
    return MakePelariStream(tape.Take());
}

/// Small cracks at uneven times.
std::vector<std::byte> MakeFire() {
    Tape tape(5);
    tape.Roll(0.5, 0.05);
    std::uint32_t state = 3;
    for (double start = 0; start < 4.9; start += 0.03 + 0.25 * static_cast<double>(state >> 16) / 0x10000) {
        state = state * 1664525 + 1013904223;
        tape.Play(start, 0.02, 900 + (state >> 21), 0.12, (state >> 8 & 1) != 0 ? 0.4 : -0.4);
    }
    return MakePelariStream(tape.Take());
}

/// Light that comes back: it rises, and rings.
std::vector<std::byte> MakeFlare() {
    Tape tape(3.2);
    constexpr int Notes[] = {-9, -2, 3, 7, 10, 15, 19, 22};
    double start = 0;
    for (const int note : Notes) {
        tape.Play(start, 2.2, Pitch(note), 0.08, start - 0.3);
        start += 0.07;
    }
    return MakePelariStream(tape.Take());
}

/// A few syllables without words. The pitches are half tones above the person's own voice.
struct Voice {
    std::string_view name;
    int pitch;
    std::initializer_list<int> syllables;
};
const Voice Voices[] = {
    {"AliciaCalls", -9, {5, 7, 7, 3}},
    {"AliciaAsks", -9, {0, 2, 0, 7}},
    {"AliciaSighs", -9, {3, 0, -2}},
    {"AliciaLaughing", -9, {7, 5, 7, 5, 3}},
    {"AliciaDecides", -9, {0, 5, 3, 0}},
    {"VetaAnswers", -12, {2, 0, 2, -1}},
    {"VetaAsks", -12, {0, 0, 4}},
    {"VetaSighs", -12, {2, -2}},
    {"VetaLaughing", -12, {5, 7, 5, 4}},
    {"VetaDecides", -12, {0, 3, 2, -1}},
    {"KeeperHums", -24, {0, 3, 0, -2}},
    {"KeeperAsks", -24, {0, -2, 0, 4}},
    {"KeeperLaughing", -24, {4, 2, 4, 2, 0}},
};

std::vector<std::byte> MakeVoice(const Voice& voice) {
    constexpr std::array<double, 2> Vowels[] = {{800, 1200}, {350, 2200}, {500, 1800}, {450, 900}};
    constexpr double Syllable = 0.17;
    Tape tape(Syllable * static_cast<double>(voice.syllables.size()) + 0.25);
    double start = 0.02;
    std::size_t vowel = voice.name.size();
    const double level = 0.24 * std::sqrt(440 / Pitch(voice.pitch));  // the ear hears low voices less
    for (const int& note : voice.syllables) {
        const double pitch = Pitch(voice.pitch + note);
        const bool isLast = &note == std::prev(voice.syllables.end());
        const double length = isLast ? Syllable * 2.2 : Syllable;
        tape.Sing(start, length, pitch * 1.05, pitch * 0.96, Vowels[vowel++ % std::size(Vowels)], level);
        start += Syllable;
    }
    return MakePelariStream(tape.Take());
}

/// Four chords with a bass, broken into eighths, and a melody above them.
struct Tune {
    std::string_view name;
    double eighth;  ///< Seconds.
    std::size_t barsPerChord;
    double drum;  ///< Its level.
    std::array<std::array<int, 4>, 4> chords;
    std::array<int, 16> melody;  ///< A note for each half bar.
};

constexpr Tune Tunes[] = {
    {"TitleTune",
     0.25,
     2,
     0,
     {{{-21, -9, -5, 0}, {-16, -9, -4, 0}, {-14, -10, -7, -2}, {-17, -10, -5, -2}}},
     {12, 7, 10, 12, 15, 12, 10, 8, 14, 10, 7, 10, 5, 7, 2, 7}},
    {"HarbourTune",
     0.2,
     2,
     0,
     {{{-14, -5, -2, 2}, {-19, -7, -3, 0}, {-21, -9, -5, 0}, {-17, -9, -5, -2}}},
     {14, 17, 14, 10, 12, 9, 5, 9, 12, 15, 12, 7, 10, 7, 10, 3}},
    {"BattleTune",
     0.14,
     2,
     0.2,
     {{{-24, -12, -9, -5}, {-26, -14, -10, -7}, {-28, -16, -12, -9}, {-29, -17, -13, -10}}},
     {12, 15, 19, 15, 14, 10, 14, 17, 12, 8, 12, 15, 11, 14, 11, 7}},
    {"HomecomingTune",
     0.24,
     1,
     0,
     {{{-21, -9, -5, -2}, {-26, -10, -7, -2}, {-24, -12, -9, -5}, {-28, -12, -9, -4}}},
     {7, 10, 5, 2, 3, 7, 0, 3, 10, 7, 5, 10, 7, 3, 8, 5}},
    {"FogTune",
     0.33,
     1,
     0,
     {{{-24, -12, -9, -5}, {-29, -14, -10, -5}, {-28, -16, -12, -9}, {-29, -14, -10, -5}}},
     {0, 3, 2, -2, -4, 0, -5, -2, 7, 3, 2, 5, 3, 0, 2, -5}},
    {"MemoryTune",
     0.28,
     1,
     0,
     {{{-16, -4, 0, 3}, {-14, -2, 2, 5}, {-17, -5, -2, 2}, {-12, 0, 3, 7}}},
     {15, 12, 14, 10, 10, 7, 12, 7, 15, 19, 17, 14, 14, 10, 12, 12}},
    {"DungeonTune",
     0.3,
     1,
     0,
     {{{-24, -12, -5, 3}, {-26, -14, -7, 2}, {-28, -16, -9, 0}, {-29, -17, -10, 2}}},
     {3, 7, 2, 5, 0, 3, 2, -1, 8, 7, 5, 2, 3, 0, 2, 7}},
    {"OmenTune",
     0.17,
     1,
     0,
     {{{-24, -12, -11, -5}, {-23, -11, -8, -4}, {-24, -12, -9, -6}, {-25, -13, -10, -7}}},
     {0, 1, 6, 5, 4, 1, 0, -2, 7, 6, 3, 1, 0, 4, 1, -1}},
    {"ResultTune",
     0.17,
     2,
     0,
     {{{-21, -9, -5, -2}, {-16, -9, -4, 0}, {-14, -7, -2, 2}, {-21, -9, -5, -2}}},
     {3, 7, 10, 15, 12, 15, 8, 12, 10, 14, 17, 14, 15, 10, 7, 10}},
    {"DefeatTune",
     0.36,
     2,
     0,
     {{{-24, -12, -9, -5}, {-28, -16, -12, -9}, {-31, -19, -16, -12}, {-29, -17, -13, -10}}},
     {7, 3, 0, -2, -4, 0, -4, -9, 3, 0, -4, -7, -7, -5, -10, -13}},
    {"LampSong",
     0.18,
     2,
     0.15,
     {{{-21, -9, -5, 0}, {-14, -7, -2, 2}, {-16, -9, -4, 0}, {-19, -10, -7, -2}}},
     {7, 12, 15, 19, 17, 14, 10, 14, 12, 15, 20, 24, 22, 17, 14, 17}},
    {"TideSong",
     0.3,
     2,
     0.15,
     {{{-24, -17, -12, -9}, {-25, -18, -13, -10}, {-24, -17, -12, -9}, {-27, -20, -15, -12}}},
     {0, 3, 0, -2, -1, 2, -1, -5, 0, 3, 7, 3, -3, 0, -3, -5}},
};

void PlayChord(Tape& tape, const std::array<int, 4>& chord, double start, double eighth) {
    constexpr std::size_t Eighths = 8;
    tape.Play(start, eighth * Eighths * 1.2, Pitch(chord[0]), 0.3);
    for (std::size_t at = 0; at < Eighths; ++at) {
        const double pan = at % 2 != 0 ? 0.5 : -0.5;
        tape.Play(start + eighth * static_cast<double>(at), 0.6, Pitch(chord[1 + at % 3]), 0.1, pan);
    }
}

void PlayDrum(Tape& tape, double level, double start, double quarter) {
    for (const double beat : {0.0, 2.0}) {
        tape.Slide(start + quarter * beat, 0.15, 120, 45, level);
        tape.Hiss(start + quarter * (beat + 1), 0.1, 0.7, 0.3, level);
    }
}

/// The last bar is the first one again. The loop leads from one to the other shortly before their ends, where no note
/// begins: the encoder keeps the wave best there, so both go on in the same way.
std::vector<std::byte> MakeTune(const Tune& tune) {
    constexpr std::uint32_t LoopBars = 16, Bars = LoopBars + 1;
    constexpr std::uint32_t RestBegins = 8, RestEnds = 12;  // of the melody
    const double half = tune.eighth * 4;
    Tape tape(half * 2 * Bars);
    for (std::size_t bar = 0; bar < Bars; ++bar) {
        const double start = half * 2 * static_cast<double>(bar);
        PlayChord(tape, tune.chords[bar / tune.barsPerChord % tune.chords.size()], start, tune.eighth);
        PlayDrum(tape, tune.drum, start, half / 2);
        if (bar < RestBegins || bar >= RestEnds) {
            const std::size_t note = bar * 2 % tune.melody.size();
            tape.Play(start, half * 1.4, Pitch(tune.melody[note]), 0.18);
            tape.Play(start + half, half * 1.4, Pitch(tune.melody[note + 1]), 0.18);
        }
    }
    const SoundSamples sound = tape.Take();
    const std::uint32_t bar = sound.FrameCount() / Bars;
    const std::uint32_t loopStart = bar - bar / 16;
    return MakePelariStream(sound, {loopStart, loopStart + LoopBars * bar});
}

struct Sound {
    std::string_view name;
    std::vector<std::byte> (*make)();
};
constexpr Sound Sounds[] = {
    {"Waves", [] { return MakeSurf(9, 2, 0.1); }},
    {"ShipBell", [] { return MakeBell(14, 2); }},
    {"FogBell", [] { return MakeBell(-7, 4); }},
    {"Fire", MakeFire},
    {"Wind", [] { return MakeSurf(11, 2.6, 0.03); }},
    {"LampFlares", MakeFlare},
    {"PageTurns", [] { return MakeNoise(0.4, 0.5, 0.6); }},
};

std::vector<std::byte> MakeSound(const std::string& name) {
    if (const auto sound = std::ranges::find(Sounds, name, &Sound::name); sound != std::end(Sounds)) {
        return sound->make();
    }
    if (const auto tune = std::ranges::find(Tunes, name, &Tune::name); tune != std::end(Tunes)) {
        return MakeTune(*tune);
    }
    const auto voice = std::ranges::find(Voices, name, &Voice::name);
    return voice != std::end(Voices) ? MakeVoice(*voice) : std::vector<std::byte>();
}

/// The program's own reader judges it: one sound that can't be opened would silence all others.
std::vector<std::byte> ReadSound(const std::filesystem::path& path) {
    CRWFile file;
    if (Failed(file.Open(FromUtf8(path.string()), FileMode::Read))) {
        throw std::runtime_error("nothing plays \"" + path.stem().string() + "\", and there is no file " +
                                 path.string());
    }
    return InSource(path, [&file] {
        std::vector<std::byte> ogg;
        VorbisReader reader;
        if (Failed(file.ReadAll(ogg)) || Failed(reader.Open(file, 0))) {
            throw std::runtime_error("this is no Ogg Vorbis sound");
        }
        if (reader.GetChannels() > 2) {
            throw std::runtime_error("the game plays sounds with one or two channels");
        }
        if (reader.GetTotal() == 0) {
            throw std::runtime_error("the sound's end is missing");
        }
        return MakePelariStream(ogg, reader.GetTotal());
    });
}

std::vector<std::vector<std::byte>> MakeSounds(const std::vector<std::string>& names,
                                               const std::filesystem::path& folder) {
    std::vector<std::vector<std::byte>> sounds;
    for (const std::string& name : names) {
        const std::filesystem::path file = folder / (name + ".ogg");
        std::vector<std::byte> sound = std::filesystem::exists(file) ? std::vector<std::byte>() : MakeSound(name);
        sounds.push_back(sound.empty() && !name.empty() ? ReadSound(file) : std::move(sound));
    }
    return sounds;
}

}  // namespace

void WriteSampleSounds(const SampleNames& names, const std::filesystem::path& sources,
                       const std::filesystem::path& data, const std::filesystem::path& voice) {
    const std::filesystem::path folder = sources / "sounds";
    std::vector<std::vector<std::byte>> effects;
    for (const Effect& effect : Effects) {
        effects.push_back(MakeEffect(effect));
    }
    std::ranges::move(MakeSounds(names.Sounds(), folder), std::back_inserter(effects));
    const auto makePack = [](const auto& /*name*/, std::span<const std::vector<std::byte>> sounds) {
        return MakePelariPack(sounds);
    };
    WriteNumberedFiles(data, u"se%04d.bin", SoundsPerPack, effects, makePack);
    WriteDataFile(data / "bgm0000.bin", MakePelariPack(MakeSounds(names.Music(), folder)));
    WriteNumberedFiles(voice, u"v%04d", SoundsPerPack, MakeSounds(names.Voices(), folder), makePack);
}
