#include "user/MixerHandy.h"

#include <gtest/gtest.h>

#include "sound/SoundDevice.h"

TEST(MixerHandy, LinesAreHeldOnceAndScaleWhatIsHeard) {
    SoundDevice::OpenStepped();
    const std::unique_ptr<SoundBuffer> sound = SoundBuffer::Create({}, 4000);
    const std::vector<std::int16_t> samples(2000, 10000);
    sound->Write(0, std::as_bytes(std::span(samples)));
    sound->Play(true);

    CMixerHandy speakers, wave, another;
    EXPECT_FALSE(another.Init(MixerLine::Speakers, CMixerHandy::MixerCount));
    ASSERT_TRUE(speakers.Init(MixerLine::Speakers));
    ASSERT_TRUE(wave.Init(MixerLine::WaveOut));
    EXPECT_FALSE(another.Init(MixerLine::WaveOut));
    std::uint32_t volume = 0;
    EXPECT_FALSE(another.GetVolume(volume));
    ASSERT_TRUE(wave.GetVolume(volume));
    EXPECT_EQ(volume, CMixerHandy::MaxVolume);

    speakers.SetVolume(CMixerHandy::MaxVolume / 2);
    wave.SetVolume(CMixerHandy::MaxVolume / 2);
    EXPECT_NEAR(SoundDevice::Step(1)[0], 2500, 5);
    wave.Uninit();
    EXPECT_TRUE(another.Init(MixerLine::WaveOut));
    another.SetVolume(CMixerHandy::MaxVolume);
    speakers.SetVolume(CMixerHandy::MaxVolume);
    EXPECT_EQ(SoundDevice::Step(1)[0], 10000);
    SoundDevice::Close();
}
