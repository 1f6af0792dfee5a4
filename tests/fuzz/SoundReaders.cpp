#include "FuzzReader.h"
#include "SoundWriter.h"
#include "TestFiles.h"
#include "dx/OVStatic.h"
#include "user/pelariaudio/PelariAudioPlayer.h"

namespace {

std::vector<std::byte> Sealed(const MemoryFile& input) {
    std::vector<std::byte> ogg(input.Bytes().begin(), input.Bytes().end());
    SealOggPages(ogg);
    return ogg;
}

/// Wraps the Ogg stream, opens it and plays a moment of it.
void PlaySound(const MemoryFile& input, PelariLoad load, LoopPoints loop) {
    constexpr std::size_t Moment = 10'000;  // frames
    SoundDevice::OpenStepped();
    const std::vector<std::byte> stream = MakePelariStream(Sealed(input), 0, loop);
    CPelariAudioPlayer player;
    player.OpenPath(MemoryFile(stream).GetPath(), load);
    player.Play(loop.end != 0);
    SoundDevice::Step(Moment);
}

SoundSamples Hum() {
    return {.channels = 1, .samples = std::vector<std::int16_t>(3000, 4000)};
}
FuzzSeeds MakeStreams() {
    return {EncodeVorbis(Hum())};
}

const FuzzReader sound(
    "sound", [](const MemoryFile& input) { PlaySound(input, PelariLoad::Stream, {}); }, MakeStreams);
const FuzzReader soundLoop(
    "sound-loop",
    [](const MemoryFile& input) {
        PlaySound(input, PelariLoad::Stream, {100, 2000});
    },
    MakeStreams);
const FuzzReader soundWhole(
    "sound-whole", [](const MemoryFile& input) { PlaySound(input, PelariLoad::Static, {}); }, MakeStreams);
const FuzzReader plainSound(
    "plain-sound",
    [](const MemoryFile& input) {
        SoundDevice::OpenStepped();
        COVStatic().OpenFile(MemoryFile(Sealed(input)).GetPath());
    },
    MakeStreams);
const FuzzReader soundPack(
    "sound-pack",
    [](const MemoryFile& input) {
        SoundDevice::OpenStepped();
        CPelariAudioPlayer player;
        PelariLoadPackEntry(player, input.GetPath(), 1, PelariLoad::Stream);
    },
    [] {
        const std::vector<std::vector<std::byte>> entries{MakePelariStream(Hum()), MakePelariStream(Hum(), {1, 2000})};
        return FuzzSeeds{MakePelariPack(entries)};
    });

}  // namespace
