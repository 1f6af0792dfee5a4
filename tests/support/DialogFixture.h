// Dialogs on a drawing device without a screen, and a player who answers them.
#pragma once

#include "AppFolders.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "TestText.h"
#include "WagWriter.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "directgraphics/ScreenCopy.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "threads/Clock.h"
#include "windowcontrol/DialogArt.h"
#include "windowcontrol/Dialogs.h"

class DialogFixture : public TextFixture {
protected:
    static constexpr std::uint32_t FrameTime = 50;  ///< ms
    static constexpr std::uint32_t LongEnough = 4;  ///< Frames to open or to close.

    void SetUp() override {
        TextFixture::SetUp();
        Clock::StartStepping();
        GsUIF::TheUIControl.ResetRoot();
        SystemInfSetDefaults(TheSystemInf);
        TheTaskController = std::make_unique<CTaskController>(GsUIF::TheUIControl, TheGraphics);
        TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
        AppFolders().data = m_folder.Root();
        const auto paint = [](std::uint32_t edge) {
            return WagEntry{.picture =
                                EncodePng({edge, edge, [](int, int) { return D3DCOLOR::Argb(255, 0, 0, 255); }})};
        };
        m_folder.Put("wnd/dialog.wag", MakeWag(u"dialog.wag", std::vector{paint(64), paint(256)}));
        ASSERT_EQ(GsCreateScreenCopyTexture(TheGraphics), S_OK);
        ASSERT_EQ(MessageDialogInitialize(), S_OK);
        ASSERT_EQ(MessageDialogUploadArt(), S_OK);
        m_owner = AddOwner(m_ownerSlot);
        Frame();
    }
    void TearDown() override {
        TheTaskController.reset();
        MessageDialogReleaseArt();
        TheScreenCopyTexture.reset();
        while (GsUIF::TheUIControl.GetLayer() > 0) {  // of modal screens that the game ended with
            GsUIF::TheUIControl.PopInputLayer();
        }
        GsUIF::TheUIControl.Clear();
        AppFolders() = {};
        Clock::StopStepping();
        TextFixture::TearDown();
    }

    static CTaskInfo* AddOwner(TaskSlot& slot) {
        CTaskInfo* const task = TaskCreate(&slot, u"owner");
        task->SetReleaseCallback(TaskIdleProc);
        task->SetStep(TaskIdleProc);
        TaskAttach(nullptr, task);
        return task;
    }

    /// What the player does in this frame; what he held before counts as held, not as pushed. False ends the game.
    bool RunFrame(std::uint64_t held = 0) {
        TheFrameTimer.Update();
        TheInput.UpdateIdleTime();
        TheInput.Update({std::array<std::uint8_t, 256>{}});
        const std::uint64_t pushed = held & ~m_held;
        TheInput.AddButtons(held, pushed, pushed, m_held & ~held);
        m_held = held;
        TheGraphics.GetDevice()->SkipFrame();  // nobody has looked at the last one
        const bool goesOn = TheTaskController->Frame();
        TheInput.ClearState();
        Clock::Advance(FrameTime);
        TheFrameTimer.EndFrame();
        return goesOn;
    }
    void Frame(std::uint64_t held = 0) { ASSERT_TRUE(RunFrame(held)); }
    void Wait(std::uint32_t frames = LongEnough) {
        for (std::uint32_t frame = 0; frame < frames; ++frame) {
            Frame();
        }
    }
    void Press(std::uint64_t button) {
        Frame(button);
        Frame();
    }

    const TempFolder m_folder;
    TaskSlot m_ownerSlot;
    CTaskInfo* m_owner = nullptr;
    TaskSlot m_dialog;
    std::int32_t m_answer = -1;
    std::uint64_t m_held = 0;
};
