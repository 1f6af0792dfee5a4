// Panels as tasks on a real screen, frame by frame, with small skins whose pieces are plain colours.
#pragma once

#include "AppFolders.h"
#include "MainWindow.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "TestText.h"
#include "WagWriter.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/ThreadWorker.h"
#include "directgraphics/ScreenCopy.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"
#include "threads/Clock.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/SkinDatabase.h"

class PanelTest : public TextFixture {
protected:
    static constexpr D3DCOLOR Pane{0xFFC00000}, Plate{0xFF00C000}, FaceColor{0xFF0000C0}, Nothing{0xFF000000};

    void SetUp() override {
        TextFixture::SetUp();
        MarkMainThread();
        Clock::StartStepping();
        TheFrameTimer.Update();
        TheThreadWorker.Start();
        TheSystemInf.SetDefaults();
        TheSystemInf.SetWindowOpacity(255);
        GsUIF::TheUIControl.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(GsUIF::TheUIControl, TheGraphics);
        TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
        ASSERT_EQ(GsCreateScreenCopyTexture(TheGraphics), S_OK);
        AppFolders().data = m_folder.Root();
        TheInput.SetClientSize(800, 600);
    }
    void TearDown() override {
        TheTaskController.reset();
        GsUIF::TheUIControl.Clear();
        WindowSkinRelease();
        TheScreenCopyTexture.reset();
        TheThreadWorker.Stop();
        Clock::StopStepping();
        TheFrameTimer = {};
        TextFixture::TearDown();
    }

    /// Skins "Normal" and "Other": panes with a name plate of 40 x 20 above their left corner.
    void LoadSkins() {
        const auto skin = [](const std::string& name, const std::string& paneX) {
            return "Skin \"" + name +
                   "\" { ImageSet \"test.wag\";"
                   " MessageWindow { DefaultSize 300 100; Text { TextFontSize 20; CharFeedTime 10; }"
                   "  Variable { AreaMargin { Right End 0; Bottom End 0; } Frame { HCenter 8; VCenter 8; }"
                   "   Parts { Center " +
                   paneX +
                   " 0 Stretch Stretch; } } }"
                   " NameWindow { Position Begin 0 Begin -20; Size { WidthMax 40; Height 20; } Text { TextFontSize 8; }"
                   "  Fixed { Image 0 8 0 40 20; } }"
                   " FaceWindow { Position End -8 Begin -8; Face Begin 0 Begin 0; }"
                   " WaitIcon Push { Image 0 8 0 4 4; Animation { Frame 2; Interval 100; NextCell 592 0; } } }\n";
        };
        m_folder.Put("skin.dtax", skin("Normal", "0") + skin("Other", "600"));
        const Picture picture(640, 8 + 500, [](int x, int) { return x < 8 ? Pane : x < 600 ? Plate : FaceColor; });
        const WagEntry pieces{.picture = EncodePng(picture)};
        m_folder.Put("wnd/test.wag", MakeWag(u"test.wag", {&pieces, 1}));
        const WagEntry face{.picture = EncodePng({8, 8, [](int, int) { return FaceColor; }})};
        m_folder.Put("fa0000.wag", MakeWag(u"fa0000.wag", {&face, 1}));
        JobId job = 0;
        ASSERT_EQ(WindowSkinInitStart(job), S_OK);
        TheThreadWorker.AccountFrameTime(1);
        ASSERT_EQ(JobPoll(job), S_OK);
    }

    /// A picture of one colour, in the container that a panel loads.
    void PutPicture(const std::string& name, SIZE size) {
        const Picture picture(static_cast<std::uint32_t>(size.cx), static_cast<std::uint32_t>(size.cy),
                              [](int, int) { return Pane; });
        const WagEntry entry{.picture = EncodePng(picture)};
        m_folder.Put("wnd/" + name, MakeWag(FromUtf8(name), {&entry, 1}));
    }

    /// For the next frame; the one after it lets go.
    void Press(std::uint64_t buttons) { m_pressed = buttons; }
    void ReadInput() {
        TheInput.ClearState();
        TheInput.Update({.keys = std::array<std::uint8_t, 256>{}});
        TheInput.AddButtons(m_pressed, m_pressed, m_pressed, m_pressedBefore & ~m_pressed);
        m_pressedBefore = std::exchange(m_pressed, 0);
    }

    void Frame(std::uint32_t milliseconds = 10) {
        Draw(milliseconds);
        EXPECT_EQ(TheGraphics.Present(), S_OK);
    }
    void Wait(std::uint32_t milliseconds) { Frame(WaitForLast(milliseconds)); }
    /// What the player sees after so long. Reading the screen takes longer than all else in a frame.
    Pixels See(std::uint32_t milliseconds = 10) {
        Draw(WaitForLast(milliseconds));
        return ReadScreen(*TheGraphics.GetDevice());
    }

    TempFolder m_folder;

private:
    void Draw(std::uint32_t milliseconds) {
        Clock::Advance(milliseconds);
        ReadInput();
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        TheThreadWorker.AccountFrameTime(milliseconds);
        EXPECT_EQ(TheGraphics.Clear(), S_OK);
        EXPECT_TRUE(TheTaskController->Frame());
        TheInput.UpdateIdleTime();
    }
    /// No frame counts for more than 100 ms. Returns what is left for the last one.
    std::uint32_t WaitForLast(std::uint32_t milliseconds) {
        constexpr std::uint32_t Longest = 100;
        for (; milliseconds > Longest; milliseconds -= Longest) {
            Frame(Longest);
        }
        return milliseconds;
    }

    std::uint64_t m_pressed = 0;
    std::uint64_t m_pressedBefore = 0;
};
