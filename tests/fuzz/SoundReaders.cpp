#include "FuzzReader.h"
#include "dx/OVStatic.h"
#include "user/pelariaudio/PelariAudioPlayer.h"

namespace {

/// Opens the sound and plays a moment of it.
void PlaySound(const MemoryFile& input, bool loop) {
    constexpr std::size_t Moment = 100'000;  // frames
    SoundDevice::OpenStepped();
    CPelariAudioPlayer player;
    player.OpenPath(input.GetPath(), PelariLoad::Stream);
    player.Play(loop);
    SoundDevice::Step(Moment);
}

const FuzzReader sound("sound", [](const MemoryFile& input) { PlaySound(input, false); });
const FuzzReader soundLoop("sound-loop", [](const MemoryFile& input) { PlaySound(input, true); });
const FuzzReader soundPack("sound-pack", [](const MemoryFile& input) {
    CPartialFile file;
    PelariOpenPackEntryFile(file, input.GetPath(), 1);
});
const FuzzReader plainSound("plain-sound", [](const MemoryFile& input) {
    SoundDevice::OpenStepped();
    COVStatic().OpenFile(input.GetPath());
});

}  // namespace
