#include "ApsSound.h"

#include "ScriptTest.h"
#include "SoundWriter.h"
#include "app/InputPlus.h"
#include "sound/SoundDevice.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/SoundStack.h"
#include "systemoption/SystemInf.h"
#include "threads/Clock.h"

namespace {

class SoundCommands : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        commands.Add(ApsSoundCommands());
        SystemInfResetAll();
        Clock::StartStepping();
        SoundDevice::OpenStepped();
        const std::vector<std::byte> second =
            MakePelariStream({.channels = 1, .samples = std::vector<std::int16_t>(44100, 8000)});
        const std::vector<std::vector<std::byte>> pack(4, second);
        folder.Put("data/bgm0000.bin", MakePelariPack(pack));
        folder.Put("data/se0000.bin", MakePelariPack(pack));
    }
    void TearDown() override {
        TheInput.ClearState();
        TheInput.Update({.keys = std::array<std::uint8_t, 256>{}});
        TheSoundStack.ClearSlots();
        SoundShutdown();
        Clock::StopStepping();
        SystemInfResetAll();
        ScriptTest::TearDown();
    }

    /// Lets the script and its sounds go on.
    void Pass(std::uint32_t milliseconds) {
        constexpr std::uint32_t FrameTime = 50;
        for (std::uint32_t time = 0; time < milliseconds; time += FrameTime) {
            SoundDevice::Step(std::size_t{SoundDevice::Rate} * FrameTime / 1000);
            SoundFrame(FrameTime);
            ASSERT_EQ(Frame(), TaskResult_Yield);
        }
    }
};

}  // namespace

TEST_F(SoundCommands, MusicFadesInUnlessThePlayerFastForwards) {
    const struct {
        const char* script;
        bool skips;
        SoundState state;
    } cases[] = {
        {"music 1, 1000, 256\nyield", false, SoundState::Fading},
        {"music 1, 0, 256\nyield", false, SoundState::Playing},
        {"music 1, -5, 256\nyield", false, SoundState::Fading},
        {"music 1, 1000, 256\nyield", true, SoundState::Playing},
        {"sound 1, 0, 256, 0\nyield", true, SoundState::None},
    };
    for (const auto& c : cases) {
        SetSkipMode(c.skips);
        Run(c.script);
        EXPECT_EQ(SoundGetState(1, SoundKind::Bgm), c.state) << c.script;
        TheSndManager.DeleteAllObjects();
    }
    Run("sound 1, 1000, 256, 1\nyield");
    EXPECT_EQ(SoundGetState(1, SoundKind::Se), SoundState::Playing) << "what repeats is heard later, too";
}

TEST_F(SoundCommands, OneTuneTakesThePlaceOfAllOthers) {
    Run("music 1, 0, 256\nmusic 2, 0, 256\nmusic-cross 0, 3, 200\nyield\nwait 5000, 0");
    EXPECT_EQ(SoundGetState(3, SoundKind::Bgm), SoundState::Fading);
    Pass(400);
    EXPECT_FALSE(SoundIsBgmPlaying(1) || SoundIsBgmPlaying(2));
    EXPECT_EQ(SoundGetState(3, SoundKind::Bgm), SoundState::Playing);
}

TEST_F(SoundCommands, SoundsCanBePutAside) {
    Run("music 1, 0, 256\nsounds-push\nmusic-stop 0, 0\nmusic 2, 0, 256\nsounds-pop 0, 4\nyield");
    EXPECT_TRUE(SoundIsBgmPlaying(1));
    EXPECT_FALSE(SoundIsBgmPlaying(2));
    EXPECT_EQ(Run("sounds-pop 0, 4\nsound 0, 0, 256, 1\nset a, 7\nyield"), TaskResult_Yield);
    EXPECT_EQ(Value(u"a"), 7) << "mistakes of a script don't end the story";
    EXPECT_EQ(Run("sounds-push\nsounds-push\nsounds-push\nsounds-push\nsounds-push\nsounds-push\n"
                  "sounds-push\nsounds-push\nsounds-push\nsounds-push\nsounds-push\nyield"),
              TaskResult_Yield);
    EXPECT_EQ(TheSoundStack.GetCount(), AdvSound::CSoundStack::MaxCount);
}
