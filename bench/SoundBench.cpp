#include "SoundBench.h"

#include <unistd.h>

#include <cmath>
#include <filesystem>

#include "Bench.h"
#include "DataFileWriter.h"
#include "SoundWriter.h"
#include "sound/SoundDevice.h"
#include "text/Text.h"
#include "user/pelariaudio/PelariAudioPlayer.h"

namespace {

constexpr std::size_t StreamCount = 16;
constexpr std::size_t EffectCount = 16;
constexpr std::uint32_t SoundSeconds = 10;

SoundSamples MakeMusic() {
    SoundSamples music;
    for (std::uint32_t at = 0; at < music.rate * SoundSeconds; ++at) {
        const double time = static_cast<double>(at) / music.rate;
        const double chord =
            std::sin(time * 1382) + std::sin(time * 1741) + std::sin(time * 2073 + std::sin(time * 40));
        music.samples.push_back(static_cast<std::int16_t>(chord * 4000));
        music.samples.push_back(static_cast<std::int16_t>(chord * std::sin(time) * 4000));
    }
    return music;
}

/// What all sounds together cost while they play for some seconds.
std::string MeasureShare(std::size_t streams) {
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("kestrova-bench-" + std::to_string(getpid()));
    WriteDataFile(path, MakePelariStream(MakeMusic()));
    SoundDevice::OpenStepped();
    std::array<CPelariAudioPlayer, StreamCount + EffectCount> players;
    for (std::size_t index = 0; index < players.size(); ++index) {
        players[index].OpenPath(FromUtf8(path.string()), index < streams ? PelariLoad::Stream : PelariLoad::Static);
        players[index].SetVolume(-2000);
        players[index].Play(true);
    }
    const double seconds = BestOf(3, [] { SoundDevice::Step(SoundDevice::Rate * SoundSeconds); });
    for (CPelariAudioPlayer& player : players) {
        player.Close();
    }
    SoundDevice::Close();
    std::filesystem::remove(path);
    char text[32];
    std::snprintf(text, sizeof(text), "%.2f %%", seconds / SoundSeconds * 100);
    return text;
}

}  // namespace

std::string MeasureSoundMixing() {
    return MeasureShare(StreamCount);
}
std::string MeasureSoundMixingOnly() {
    return MeasureShare(0);
}
