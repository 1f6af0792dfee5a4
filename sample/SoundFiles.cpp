#include "SoundFiles.h"

#include <algorithm>
#include <stdexcept>
#include <string_view>

#include "DataFileWriter.h"
#include "DungeonSound.h"
#include "Tape.h"

namespace {

void Chime(Tape& tape, std::initializer_list<int> notes, double step, double ring, double level = 0.2) {
    double start = 0;
    for (const int note : notes) {
        tape.Play(start, ring, Pitch(note), level);
        tape.Play(start, ring / 2, Pitch(note + 12), level / 4);
        start += step;
    }
}

void Thud(Tape& tape, double start, double length, double pitch, double level) {
    tape.Slide(start, length, pitch * 2, pitch, level);
    tape.Hiss(start, length / 3, 0.12, 0.02, level * 3);
}

struct Effect {
    double seconds;
    void (*play)(Tape& tape);
};

Effect GetEffect(DungeonSe number) {
    switch (number) {
        case DungeonSe::StagingEnds:
            return {1.2, [](Tape& tape) {
                        Thud(tape, 0, 0.9, 45, 0.7);
                        tape.Hiss(0, 1.1, 0.7, 0.2, 0.35);
                    }};
        case DungeonSe::Spring:
            return {1.9, [](Tape& tape) {
                        Chime(tape, {3, 7, 10, 15, 19, 22, 27}, 0.09, 1.2, 0.12);
                        tape.Hiss(0, 1.5, 0.1, 0.4, 0.25);
                    }};
        case DungeonSe::ItemFound:
            return {1.2, [](Tape& tape) { Chime(tape, {7, 12, 16, 19}, 0.11, 0.8); }};
        case DungeonSe::Stairs:
            return {1.3, [](Tape& tape) {
                        for (int step = 0; step < 4; ++step) {
                            Thud(tape, 0.2 * step, 0.2, 80 - 8 * step, 0.4);
                        }
                        tape.Slide(0.1, 1.1, 330, 110, 0.1);
                    }};
        case DungeonSe::Bump:
            return {0.3, [](Tape& tape) { Thud(tape, 0, 0.28, 60, 0.7); }};
        case DungeonSe::Step:
            return {0.22, [](Tape& tape) {
                        tape.Hiss(0, 0.1, 0.25, 0.05, 0.55);
                        tape.Hiss(0.07, 0.14, 0.35, 0.1, 0.25);
                        tape.Slide(0, 0.12, 110, 60, 0.2);
                    }};
        case DungeonSe::Encounter:
            return {0.8, [](Tape& tape) {
                        tape.Slide(0, 0.75, 140, 900, 0.3);
                        tape.Slide(0, 0.75, 147, 945, 0.2);
                        tape.Hiss(0, 0.7, 0.02, 0.6, 0.6);
                    }};
        case DungeonSe::NothingThere:
            return {0.7, [](Tape& tape) {
                        tape.Slide(0, 0.6, 500, 160, 0.18);
                        tape.Hiss(0, 0.6, 0.5, 0.05, 0.3);
                    }};
        case DungeonSe::ShutterFalls:
            return {0.9, [](Tape& tape) {
                        tape.Hiss(0, 0.25, 0.1, 0.5, 0.4);
                        Thud(tape, 0.24, 0.6, 52, 0.8);
                        for (const double pitch : {613.0, 1127.0, 1741.0}) {
                            tape.Play(0.24, 0.5, pitch, 0.08);
                        }
                    }};
        case DungeonSe::ShutterRises:
            return {0.5, [](Tape& tape) {
                        tape.Slide(0, 0.35, 120, 420, 0.2);
                        tape.Hiss(0, 0.45, 0.5, 0.1, 0.5);
                    }};
        case DungeonSe::Surprise:
            return {0.7, [](Tape& tape) { Chime(tape, {14, 20, 26}, 0.07, 0.4, 0.22); }};
        case DungeonSe::Warning:
            return {1.4, [](Tape& tape) {
                        for (const double start : {0.0, 0.45, 0.9}) {
                            tape.Sing(start, 0.4, Pitch(2), Pitch(8), {900, 1700}, 0.6);
                        }
                    }};
        case DungeonSe::EmptyChest:
            return {0.9, [](Tape& tape) { Chime(tape, {3, 2, 1, 0}, 0.13, 0.35, 0.16); }};
        case DungeonSe::QuestObject:
            return {1.3, [](Tape& tape) { Chime(tape, {12, 19, 24}, 0.08, 1.0, 0.18); }};
        case DungeonSe::RarePortrait:
            return {0.6, [](Tape& tape) { Chime(tape, {19, 24}, 0.06, 0.4, 0.18); }};
        case DungeonSe::ItemUsed:
            return {1.1, [](Tape& tape) {
                        tape.Slide(0, 0.9, 440, 1760, 0.12);
                        Chime(tape, {10, 17, 22}, 0.1, 0.7, 0.1);
                    }};
        case DungeonSe::Unused:
        case DungeonSe::Count:
            break;
    }
    return {0.1, [](Tape& tape) { tape.Play(0, 0.08, Pitch(12), 0.15); }};
}

std::vector<std::byte> MakeSound(const Effect& effect) {
    Tape tape(effect.seconds);
    effect.play(tape);
    return EncodeVorbis(tape.Take());
}

struct AnimationSound {
    std::string_view name;
    Effect effect;
};
/// Animations call them by name. The first one takes the place of what is missing.
const AnimationSound AnimationSounds[] = {
    {"se0000", GetEffect(DungeonSe::Unused)},
    {"blow",
     {0.4,
      [](Tape& tape) {
          Thud(tape, 0, 0.3, 70, 0.22);
          tape.Hiss(0, 0.2, 0.8, 0.2, 0.25);
      }}},
    {"gift",
     {0.8,
      [](Tape& tape) {
          Chime(tape, {10, 15, 19}, 0.08, 0.6, 0.14);
      }}},
    {"burst",
     {0.8,
      [](Tape& tape) {
          Thud(tape, 0, 0.5, 50, 0.18);
          tape.Hiss(0, 0.7, 0.5, 0.05, 0.28);
      }}},
};

}  // namespace

void WriteSoundFiles(const std::filesystem::path& data) {
    constexpr int FirstFile = 101;
    for (int number = 0; number < static_cast<int>(DungeonSe::Count); ++number) {
        WriteDataFile(data / "dgse" / ("SE" + std::to_string(FirstFile + number) + ".ogg"),
                      MakeSound(GetEffect(static_cast<DungeonSe>(number))));
    }
    for (const auto& [name, effect] : AnimationSounds) {
        WriteDataFile(data / "BtlSe" / (std::string(name) + ".ogg"), MakeSound(effect));
    }
}

void CheckAnimationSound(const std::string& name) {
    if (std::ranges::find(AnimationSounds, name, &AnimationSound::name) == std::end(AnimationSounds)) {
        throw std::runtime_error("SoundFiles.cpp has no sound \"" + name + "\"");
    }
}
