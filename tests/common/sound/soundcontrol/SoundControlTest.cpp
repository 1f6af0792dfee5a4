#include <cmath>

#include "soundcontrol/SoundControl.h"

#include "SoundTest.h"
#include "soundcontrol/StaticSe.h"

namespace {

constexpr int Tolerance = 150;  ///< For what the codec changes, and a fade within one frame.

class Sounds : public SoundTest {
protected:
    Sounds() {
        PutPack("bgm0000.bin", {Hum(8000, 3), Hum(4000, 3)});
        PutPack("se0000.bin", {Hum(2000, 1)});
        PutPack("v0000", {Hum(1000, 1)});
    }
};

}  // namespace

TEST_F(Sounds, FadesAndVolumes) {
    ASSERT_EQ(SoundControlBgm(SoundAction::Play, 1, true, 1000, 256), S_OK);
    EXPECT_EQ(SoundGetState(1, SoundKind::Bgm), SoundState::Fading);
    Hear(500);
    EXPECT_NEAR(Hear(50), 8000 * std::pow(10, VolumeToAttenuation(127) / 2000.0), Tolerance);
    EXPECT_NEAR(Hear(1000), 8000, Tolerance);
    EXPECT_EQ(SoundGetState(1, SoundKind::Bgm), SoundState::Playing);
    EXPECT_NEAR(Hear(4000), 8000, Tolerance) << "it loops";
    ASSERT_EQ(SoundControlBgm(SoundAction::ChangeVolume, 1, false, 0, 128), S_OK);
    EXPECT_NEAR(Hear(100), 8000 * std::pow(10, VolumeToAttenuation(127) / 2000.0), Tolerance);
    ASSERT_EQ(SoundControlBgm(SoundAction::Stop, 1, false, 200, 0), S_OK);
    EXPECT_EQ(Hear(400), 0);
    EXPECT_EQ(SoundGetState(1, SoundKind::Bgm), SoundState::None);
    EXPECT_EQ(SoundGetState(0, SoundKind::Bgm), SoundState::Stopped);

    SoundControlBgm(SoundAction::Play, 1, true, 0, 256);
    SoundControlBgm(SoundAction::Stop, 1, false, 200, 0);
    SoundControlBgm(SoundAction::ChangeVolume, 1, false, 0, 100);
    Hear(400);
    EXPECT_EQ(SoundGetState(1, SoundKind::Bgm), SoundState::None) << "another volume doesn't keep it alive";
}

TEST_F(Sounds, EffectsEndByThemselvesAndStopTogether) {
    ASSERT_EQ(SoundControlSe(SoundAction::Play, 1, false, 0, 256), S_OK);
    EXPECT_NEAR(Hear(500), 2000, Tolerance);
    EXPECT_TRUE(SoundIsSePlaying(0));
    Hear(700);
    EXPECT_EQ(SoundGetState(1, SoundKind::Se), SoundState::None);
    SoundControlSe(SoundAction::Play, 1, true, 0, 256);
    SoundControlBgm(SoundAction::Play, 1, true, 0, 256);
    EXPECT_EQ(SoundControlSe(SoundAction::Stop, 0, false, 0, 0), S_OK);
    EXPECT_NEAR(Hear(100), 8000, Tolerance);
    EXPECT_EQ(SoundControlBgm(SoundAction::Play, 0, true, 0, 256), E_INVALIDARG);
    EXPECT_EQ(SoundControlBgm(static_cast<SoundAction>(3), 1, true, 0, 256), E_INVALIDARG);
}

TEST_F(Sounds, MusicOfAnyNumberMakesRoomForAnother) {
    std::vector<std::vector<std::byte>> music(100);
    music.front() = Hum(8000, 3);
    music.back() = Hum(4000, 3);
    PutPack("bgm0000.bin", music);
    SoundControlBgm(SoundAction::Play, 100, true, 0, 256);
    SoundControlBgm(SoundAction::Play, 1, true, 0, 256);
    SoundStopBgmExcept(1, 0);
    EXPECT_NEAR(Hear(100), 8000, Tolerance);
}

TEST_F(Sounds, MutedKindsComeBack) {
    TheSystemInf.SetBgmEnabled(false);
    SoundControlBgm(SoundAction::Play, 1, true, 0, 256);
    EXPECT_EQ(Hear(200), 0);
    TheSystemInf.SetBgmEnabled(true);
    TheSndManager.ReplayPlaying();
    EXPECT_NEAR(Hear(200), 8000, Tolerance);
}

TEST_F(Sounds, AVoiceThatEndsBehindAQuestionIsNotHeardAgain) {
    SoundControlVoice(SoundAction::Play, 1, 3, false, 0);
    SoundDevice::Step(std::size_t{2} * SoundDevice::Rate);  // no frame runs meanwhile
    TheSndManager.ReplayPlaying();
    EXPECT_EQ(Hear(200), 0);
}

TEST_F(Sounds, AMissingFileMutesItsKindWithOneMessage) {
    ScriptMessageBoxAnswers({});
    EXPECT_EQ(SoundControlBgm(SoundAction::Play, 3, true, 0, 256), E_NOT_FOUND);
    EXPECT_EQ(SoundGetState(0, SoundKind::Bgm), SoundState::Stopped);
    EXPECT_TRUE(TheSystemInf.IsBgmEnabled()) << "a wrong number says nothing about the other tunes";
    EXPECT_EQ(SoundControlSe(SoundAction::Play, 300, false, 0, 256), E_NOT_FOUND) << "there is only one pack";
    folder.Put("bgm0000.bin", "damaged");
    EXPECT_EQ(SoundControlBgm(SoundAction::Play, 1, true, 0, 256), S_FALSE);
    EXPECT_FALSE(TheSystemInf.IsBgmEnabled());
    EXPECT_EQ(SoundControlBgm(SoundAction::Play, 2, true, 0, 256), S_OK);
    ASSERT_EQ(ShownMessageBoxes().size(), 1u);
    EXPECT_NE(ShownMessageBoxes()[0].text.find(u"將 BGM 靜音。"), std::u16string::npos);
}

TEST_F(Sounds, MusicStepsBackWhileAVoiceSpeaks) {
    TheSystemInf.SetVolume(SoundChannel::BgmUnderVoice, 128);
    TheSystemInf.SetVolume(SoundChannel::Bgm, 200);
    constexpr std::uint32_t Voice = 300001;
    EXPECT_EQ(VoiceFadeGetState(), VoiceFadeState::Inactive) << "there is no music";
    SoundControlBgm(SoundAction::Play, 1, true, 0, 256);
    ASSERT_TRUE(VoiceFadeRegister(Voice));
    EXPECT_FALSE(VoiceFadeRegister(Voice));
    Hear(500);
    EXPECT_EQ(VoiceFadeApply(200), 150);
    EXPECT_EQ(VoiceFadeGetState(), VoiceFadeState::Moving);
    TheSystemInf.SetBgmFadeTime(2000);
    VoiceFadeUpdate(0);
    EXPECT_EQ(VoiceFadeApply(200), 150) << "another fade time doesn't make the level jump";
    Hear(1000);
    EXPECT_EQ(VoiceFadeApply(200), 100);
    EXPECT_EQ(VoiceFadeGetState(), VoiceFadeState::Lowered);
    EXPECT_NEAR(Hear(100), 8000 * std::pow(10, VolumeToAttenuation(100) / 2000.0), Tolerance);

    SoundControlVoice(SoundAction::Play, VoiceIdGetNumber(Voice), VoiceIdGetSpeaker(Voice), false, 0);
    VoiceFadeSetEntryState(Voice, VoiceEntryState::Playing);
    Hear(900);
    EXPECT_EQ(VoiceFadeGetState(), VoiceFadeState::Lowered);
    Hear(2300);
    EXPECT_EQ(VoiceFadeGetState(), VoiceFadeState::Normal);
    EXPECT_EQ(VoiceFadeApply(200), 200);

    VoiceFadeRegister(Voice);
    Hear(3000);
    TheSystemInf.SetBgmFadeTime(500);
    VoiceFadeReloadSetting();
    EXPECT_EQ(VoiceFadeApply(200), 100) << "never below the lowered level";
    VoiceFadeUnregister(0);
}

TEST_F(Sounds, SystemSoundsPlayAtOnce) {
    StaticSeLoad();
    EXPECT_TRUE(PlaySystemSe(0));
    EXPECT_NEAR(Hear(50), 2000, Tolerance);
    Hear(700);
    EXPECT_TRUE(PlaySystemSe(0));
    EXPECT_NEAR(Hear(700), 2000, Tolerance) << "a second press starts it anew";
    StaticSeStop(-1);
    EXPECT_EQ(Hear(50), 0);
    EXPECT_FALSE(PlaySystemSe(29));
    ScriptMessageBoxAnswers({});
    EXPECT_TRUE(PlaySystemSe(28)) << "which the pack doesn't hold";
    EXPECT_TRUE(PlaySystemSe(28));
    EXPECT_EQ(ShownMessageBoxes().size(), 1u);
    EXPECT_FALSE(TheSystemInf.IsSystemSeEnabled());
    StaticSeRelease();
}

TEST(VolumeToAttenuation, FollowsItsScale) {
    const struct {
        std::int32_t volume, attenuation;
    } cases[]{{-1, -10000}, {0, -10000}, {1, -9626}, {128, -1197}, {255, 0}, {300, 0}};
    for (const auto& [volume, attenuation] : cases) {
        EXPECT_EQ(VolumeToAttenuation(volume), attenuation) << volume;
    }
}
