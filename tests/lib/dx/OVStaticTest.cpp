#include "dx/OVStatic.h"

#include <gtest/gtest.h>

#include <cmath>

#include "SoundWriter.h"
#include "TestFiles.h"

namespace {

constexpr std::uint32_t Frames = 3000;

class OVStatic : public testing::Test {
protected:
    OVStatic() { SoundDevice::OpenStepped(); }
    ~OVStatic() override { SoundDevice::Close(); }

    /// As many copies of a short hum, ready to play.
    static void Fill(COVlist& list, int copies) {
        const TempFolder folder;
        const SoundSamples hum{.channels = 1, .samples = std::vector<std::int16_t>(Frames, 4000)};
        ASSERT_TRUE(list.Create(copies));
        ASSERT_EQ(list.GetFirst().OpenFile(folder.Put("hum.ogg", EncodeVorbis(hum))), S_OK);
        ASSERT_TRUE(list.DuplicateAll());
    }
    /// How many copies sound at once.
    static long Loudness() { return std::lround(SoundDevice::Step(1)[0] / 4000.0); }
};

}  // namespace

TEST_F(OVStatic, CopiesOverlapAndTheOldestIsTakenAgain) {
    COVlist list;
    Fill(list, 3);
    for (int play = 1; play <= 3; ++play) {
        list.PlayNext(0, false);
        SoundDevice::Step(500);
        EXPECT_EQ(Loudness(), play);
    }
    list.PlayNext(0, false);
    SoundDevice::Step(500);
    EXPECT_EQ(Loudness(), 3);
    list.StopAll();
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(OVStatic, ASingleCopyIsNotInterrupted) {
    COVlist list;
    Fill(list, 1);
    list.PlayNext(0, false);
    SoundDevice::Step(Frames - 100);
    list.PlayNext(0, false);
    SoundDevice::Step(200);
    EXPECT_FALSE(list.GetFirst().IsPlaying());
}

TEST_F(OVStatic, WhatIsNoVorbisIsRefused) {
    const TempFolder folder;
    COVStatic sound;
    EXPECT_TRUE(Failed(sound.OpenFile(folder.Put("a.ogg", "no sound"))));
    EXPECT_TRUE(Failed(sound.OpenFile(folder.Root() + u"none.ogg")));
    EXPECT_FALSE(sound.IsPlaying());
    EXPECT_FALSE(sound.SetVolume(0));
}
