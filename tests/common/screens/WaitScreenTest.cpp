#include "WaitScreen.h"

#include "AppFolders.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "TestGraphics.h"
#include "app/FrameTimer.h"
#include "tasksystem/TaskControler.h"
#include "threads/Clock.h"
#include "userinterface/UIFControl.h"

namespace {

constexpr std::uint32_t FrameTime = 50;  // ms

class WaitScreen : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        Clock::StartStepping();
        control.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(control, TheGraphics);
        TheTaskController->GetFirstRoot()->SetStep([](CTaskInfo&) { return TaskResult_Yield; });
        AppFolders().data = folder.Root();
        const std::vector<std::byte> white =
            EncodePng({512, 256, [](int, int) { return D3DCOLOR::Argb(255, 255, 255, 255); }});
        for (char number = '1'; number <= '9'; ++number) {
            folder.Put(std::string("gd/WaitScreen0") + number + ".png", white);
        }
        ASSERT_EQ(WaitScreenCreate(), S_OK);
        Pass(FrameTime);
    }
    void TearDown() override {
        TheTaskController.reset();
        AppFolders() = {};
        Clock::StopStepping();
        GraphicsFixture::TearDown();
    }

    static void Pass(std::uint32_t milliseconds) {
        for (std::uint32_t time = 0; time < milliseconds; time += FrameTime) {
            TheFrameTimer.Update();
            ASSERT_TRUE(TheTaskController->Frame());
            Clock::Advance(FrameTime);
            TheFrameTimer.EndFrame();
        }
    }

    const TempFolder folder;
    GsUIF::CControl control;
};

}  // namespace

TEST_F(WaitScreen, StaysForItsTimeAndThenGivesWay) {
    EXPECT_FALSE(WaitScreenIsShowing());
    ASSERT_EQ(WaitScreenShow(), S_OK);
    EXPECT_FALSE(WaitScreenGivesWay());
    Pass(200 + FrameTime);
    EXPECT_EQ(ReadScreen(*TheGraphics.GetDevice()).At(420, 460), D3DCOLOR::Argb(255, 255, 255, 255));
    EXPECT_EQ(ReadScreen(*TheGraphics.GetDevice()).At(400, 300), D3DCOLOR::Argb(255, 0, 0, 0));
    Pass(1000);
    EXPECT_TRUE(WaitScreenIsShowing());
    Pass(300);
    EXPECT_FALSE(WaitScreenIsShowing());
    EXPECT_TRUE(WaitScreenGivesWay());
}

TEST_F(WaitScreen, GoesAtOnceOrNeverComes) {
    WaitScreenShow();
    EXPECT_TRUE(WaitScreenIsShowing());
    WaitScreenHide(true);
    EXPECT_FALSE(WaitScreenIsShowing());

    WaitScreenShow();
    AppFolders().data += u"nothing/";
    EXPECT_EQ(WaitScreenShow(), S_OK) << "the game goes on without its picture";
    EXPECT_FALSE(WaitScreenIsShowing());

    TheTaskController.reset();
    EXPECT_EQ(WaitScreenShow(), E_NOT_INITIALISED);
}
