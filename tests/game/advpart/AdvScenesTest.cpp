// The story's commands for the theater and the 3D background.
#include "AdvWork.h"
#include "ApsObject3D.h"
#include "ApsTheater.h"
#include "ScenarioWriter.h"
#include "TheaterTest.h"
#include "object3d/AdvWedObject.h"

namespace {

class AdvScenesTest : public TheaterTest {
protected:
    void SetUp() override {
        TheaterTest::SetUp();
        commands.Add(ApsTheaterCommands());
        commands.Add(ApsObject3DCommands());
        Work().SetOwner(&*adventure);
    }
    void TearDown() override {
        adventure.reset();
        TheaterTest::TearDown();
    }
    void Run(const std::string& source) {
        Value(u"a") = 0;
        ASSERT_EQ(StageTest::Run(source + "\nset a, 1\nwait 10000, 0"), TaskResult_Yield);
    }
    /// How many frames of 10 ms pass until the story has got past the commands.
    int CountFrames(const std::string& source) {
        Run(source);
        int frames = 0;
        for (; !HasGoneOn() && frames < 30; ++frames) {
            Frame();
        }
        return frames;
    }
    bool HasGoneOn() { return Value(u"a") == 1; }
    CTWork_AdvWedObject* Background() { return FindWork<CTWork_AdvWedObject>(adventure->GetTask(AdvTask::Object3D)); }

    std::optional<CTWork_Adventure> adventure{std::in_place};
};

}  // namespace

TEST_F(AdvScenesTest, TheStoryNeverWaitsForATheaterThatPlaysNothing) {
    ScenarioWriter stops;
    stops.Command(7);
    folder.Put("data/tev/stops.bin", stops.File());
    PutTheaterScript("short", "wait 10");
    PutTheaterScript("long", "wait 10\nanchor 1");
    const struct {
        bool isOpen;
        std::string commands;
    } cases[] = {
        {false, "theater-play 0, \"long\""},
        {true, ""},
        {true, "theater-play 0, \"none\""},
        {true, "theater-play 0, \"short\""},
        {true, "theater-play 0, \"stops\""},
        {true, "theater-play 0, \"long\"\ntheater-stop 0"},
        {true, "theater-play 0, \"long\"\ntheater-anchor 0, 0xFFFFFFFF\ntheater-stop 0"},
    };
    for (const auto& [isOpen, script] : cases) {
        ASSERT_EQ(isOpen ? adventure->BeginTheater() : adventure->EndTheater(), S_OK);
        for (const char* const anchor : {"0", "2"}) {
            for (const bool skips : {false, true}) {
                SetSkipMode(skips);
                EXPECT_LE(CountFrames(script + "\ntheater-anchor 0, " + anchor), 3)
                    << script << " / " << anchor << (skips ? " skipping" : "");
            }
        }
    }
}

TEST_F(AdvScenesTest, TheStoryGoesOnWhenTheTheaterHasComeToItsAnchor) {
    PutTheaterScript("scene", "wait 100\nanchor 1\nwait 100\nanchor 2\nwait 100\nanchor 3");
    const struct {
        std::string anchors;
        int frames, skipping;
    } cases[] = {
        {"theater-anchor 0, 1", 11, 3},
        {"theater-anchor 0, 0", 11, 3},
        {"theater-anchor 0, 1\ntheater-anchor 0, 2", 22, 6},
        {"theater-anchor 0, 2", 11, 3},  // which comes behind another one
    };
    ASSERT_EQ(adventure->BeginTheater(), S_OK);
    Frame();
    for (const auto& [anchors, frames, skipping] : cases) {
        for (const bool skips : {false, true}) {
            SetSkipMode(skips);
            EXPECT_EQ(CountFrames("theater-play 0, \"scene\"\n" + anchors), skips ? skipping : frames)
                << anchors << (skips ? " skipping" : "");
        }
    }
}

TEST_F(AdvScenesTest, NothingIsSavedWhileTheTheaterIsOpen) {
    const std::uint32_t all = adventure->GetActionAvailability();
    CreatePicture(5);
    ASSERT_EQ(adventure->BeginTheater(), S_OK);
    EXPECT_EQ(adventure->GetActionAvailability(), TrayAvailability::Load | TrayAvailability::QuickLoad);
    EXPECT_EQ(TheObjectManager.FindObject(5), nullptr);
    ASSERT_EQ(adventure->EndTheater(), S_OK);
    EXPECT_EQ(adventure->GetActionAvailability(), all);
}

TEST_F(AdvScenesTest, ABackgroundInSpaceHasACameraAndAnAnimation) {
    folder.Put("data/o3d/anim/dusk.def",
               "KeyFrame 0 { FadeColor 1 2 3 4 none; } KeyFrame 100 { FadeColor 1 2 3 4 none; }");
    Run("space 2, 5, \"harbour\", 1\nspace-eye 1, 2, -3\nspace-look 4, 5, 6\nspace-view 76\nspace-visible 1\n"
        "space-animation \"dusk\", 0\nspace-animation-wait 0");
    EXPECT_EQ(adventure->GetTask(AdvTask::Object3D)->GetDrawPriority(), 0x4000005u);
    EXPECT_EQ(Background()->params.camPosition.z, -3);
    EXPECT_EQ(Background()->params.camLookAt.y, 5);
    EXPECT_EQ(Background()->params.camFov, 76);
    Frame(60);
    EXPECT_FALSE(HasGoneOn());
    Frame(60);
    Frame(0);
    EXPECT_TRUE(HasGoneOn());

    Background()->params.fadeColor = COLORREF::Rgb(0, 0, 255);
    Background()->params.fadeAlpha = 255;
    EXPECT_EQ(Frame().At(400, 300), Blue);
    Run("space-animation-end");
    EXPECT_EQ(Frame().At(400, 300), Nothing);

    SetSkipMode(true);
    Run("space-animation \"dusk\", 1\nspace-animation-wait 1");
    EXPECT_TRUE(HasGoneOn()) << "nobody waits for a loop";
    Run("space-animation \"dusk\", 0\nspace-animation-wait 1");
    Frame();
    EXPECT_TRUE(HasGoneOn());
    EXPECT_TRUE(adventure->record.object3DAnimation.empty());
    Run("space-delete\nspace-animation-wait 1");
    EXPECT_TRUE(HasGoneOn());
    Run("space-eye 1, 2, 3");
    EXPECT_TRUE(HasGoneOn());
}
