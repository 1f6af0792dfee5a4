// A game with a few sounds and no sound card: the output moves by SoundDevice::Step, the game by SoundFrame.
#pragma once

#include <gtest/gtest.h>

#include <vector>

#include "AppFolders.h"
#include "SoundWriter.h"
#include "TestFiles.h"
#include "dialogs/MessageBox.h"
#include "sound/SoundDevice.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/SoundStack.h"
#include "soundcontrol/VoiceFade.h"
#include "systemoption/SystemInf.h"
#include "threads/Clock.h"

class SoundTest : public testing::Test {
protected:
    static constexpr std::uint32_t Rate = SoundDevice::Rate;

    SoundTest() {
        AppFolders().data = AppFolders().voice = folder.Root();
        SystemInfResetAll();
        for (std::uint32_t channel = 0; channel < SoundChannel::Count; ++channel) {
            TheSystemInf.SetVolume(channel, 255);
        }
        Clock::StartStepping();  // otherwise the output also follows the real time
        SoundDevice::OpenStepped();
        VoiceFadeInitialize();
    }
    ~SoundTest() override {
        TheSoundStack.ClearSlots();
        SoundShutdown();
        Clock::StopStepping();
        SystemInfResetAll();
        AppFolders() = {};
    }

    /// A level that holds for so many seconds, loud enough to be told from others.
    static std::vector<std::byte> Hum(std::int16_t level, std::uint32_t seconds) {
        return MakePelariStream(
            {.channels = 1, .rate = Rate, .samples = std::vector<std::int16_t>(Rate * seconds, level)});
    }
    void PutPack(std::string_view name, const std::vector<std::vector<std::byte>>& sounds) const {
        folder.Put(name, MakePelariPack(sounds));
    }

    /// Lets time pass, in frames of 50 ms, and returns the level at its end.
    static int Hear(std::uint32_t milliseconds) {
        constexpr std::uint32_t FrameTime = 50;
        int level = 0;
        for (std::uint32_t time = 0; time < milliseconds; time += FrameTime) {
            level = SoundDevice::Step(std::size_t{Rate} * FrameTime / 1000).back();
            SoundFrame(FrameTime);
        }
        return level;
    }

    const TempFolder folder;
};
