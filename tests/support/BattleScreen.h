// A battle whose displays run without a fight: its top task only keeps what they tell it.
#pragma once

#include <deque>
#include <vector>

#include "TestText.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "battlecommon/BattleObjects.h"
#include "battlecommon/BattleTask.h"
#include "tasksystem/TaskControler.h"
#include "threads/Clock.h"
#include "userinterface/UIFControl.h"

class BattleScreen : public TextFixture {
protected:
    void SetUp() override {
        TextFixture::SetUp();
        Clock::StartStepping();
        TheInput = {};
        TheInput.SetClientSize(800, 600);
        m_control.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(m_control, TheGraphics);
        TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
        CreateBattleObjects();
        m_battle = TaskCreate(nullptr);
        TaskAttachWork<CWork_Battle>(m_battle);
        m_battle->SetMessageHandler(WorkProc<&CWork_Battle::OnMessage>);
        m_battle->SetStep(TaskIdleProc);
        TaskAttach(nullptr, m_battle);
        BattleSetTopTask(m_battle);
    }
    void TearDown() override {
        TheTaskController.reset();
        BattleSetTopTask(nullptr);
        ReleaseBattleObjects();
        TheInput = {};
        Clock::StopStepping();
        TextFixture::TearDown();
    }

    void Frame(std::uint32_t milliseconds) {
        Clock::Advance(milliseconds);
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        EXPECT_TRUE(TheTaskController->Frame());
    }

    GsUIF::CControl m_control;
    CTaskInfo* m_battle = nullptr;
};
