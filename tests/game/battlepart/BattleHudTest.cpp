#include "battlecommon/BattleHud.h"

#include "TestGraphics.h"
#include "app/FrameTimer.h"
#include "battlecommon/BattleObjects.h"
#include "tasksystem/TaskControler.h"
#include "threads/Clock.h"
#include "userinterface/UIFControl.h"

namespace {

/// White on black, as opaque as it fades.
class CWork_Patch : public CWork_BattleHud {
public:
    STaskResult Step(CTaskInfo& task) {
        StepFade(task);
        return TaskResult_Yield;
    }
    STaskResult Draw(CTaskInfo& /*task*/) {
        const CBattleScene scene;
        const SBattleSprite patch{.x = 10, .y = 10, .width = 20, .height = 20, .source = {}, .alpha = GetAlpha()};
        return Succeeded(BattleDrawSpritesCentered(nullptr, {&patch, 1}, 5, 5)) ? TaskResult_Yield : TaskResult_Error;
    }
};

class BattleHud : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        Clock::StartStepping();
        m_control.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(m_control, TheGraphics);
        TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
        CreateBattleObjects();
        m_battle = TaskCreate(nullptr);
        TaskAttachWork<CWork_Battle>(m_battle);
        m_battle->SetMessageHandler(WorkProc<&CWork_Battle::OnMessage>);
        m_battle->SetStep(TaskIdleProc);
        TaskAttach(nullptr, m_battle);
    }
    void TearDown() override {
        TheTaskController.reset();
        ReleaseBattleObjects();
        Clock::StopStepping();
        GraphicsFixture::TearDown();
    }

    CTaskInfo* Create(BattleSlot slot) {
        BattleTaskCreate<CWork_Patch>(slot);
        CTaskInfo* const task = BattleGetTaskSlot(slot);
        task->SetStep(WorkProc<&CWork_Patch::Step>);
        task->SetDrawProc(WorkProc<&CWork_Patch::Draw>);
        TaskAttach(m_battle, task);
        return task;
    }
    /// How bright the patch is after so many milliseconds.
    int Frame(std::uint32_t milliseconds) {
        Clock::Advance(milliseconds);
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        EXPECT_TRUE(TheTaskController->Frame());
        return static_cast<int>(ReadScreen(*TheGraphics.GetDevice()).At(15, 15).value & 0xFF);
    }
    int Wait(int frames) {
        int brightness = 0;
        for (int i = 0; i < frames; ++i) {
            brightness = Frame(100);
        }
        return brightness;
    }

    GsUIF::CControl m_control;
    CTaskInfo* m_battle = nullptr;
};

}  // namespace

TEST_F(BattleHud, FadesAndComesBackAtOnce) {
    CTaskInfo* const task = Create(BattleSlot::Approval);
    EXPECT_EQ(Frame(0), 0) << "hidden at first";
    EXPECT_EQ(BattleHudShow(task, true, true), S_OK);
    EXPECT_NEAR(Frame(100), 51, 2);
    EXPECT_EQ(Wait(5), 255);
    EXPECT_EQ(BattleHudShow(task, false, true), S_OK);
    EXPECT_NEAR(Frame(100), 204, 2);
    EXPECT_EQ(BattleHudShow(task, true, false), S_OK);
    EXPECT_EQ(Wait(6), 255) << "the fade is forgotten";
    EXPECT_EQ(BattleHudShow(task, false, true), S_OK);
    EXPECT_EQ(Wait(6), 0);
    EXPECT_FALSE(task->Has(TaskFlag::Visible));
    EXPECT_EQ(BattleHudShow(task, true, false), S_OK);
    EXPECT_EQ(Frame(0), 255);
    EXPECT_EQ(BattleHudShow(nullptr, true, true), E_INVALIDARG);
}

TEST_F(BattleHud, SlotsAreFreeOnceTheirTasksHaveEnded) {
    CTaskInfo* const task = Create(BattleSlot::PlaneFront);
    EXPECT_EQ(BattleTaskCreate<CWork_Patch>(BattleSlot::PlaneFront), nullptr);
    EXPECT_EQ(task->GetDrawPriority(), 5070u);
    EXPECT_FALSE(AreSubTasksGone());
    Frame(0);
    BattleTaskEnd(task);
    Frame(0);
    EXPECT_TRUE(AreSubTasksGone());
    EXPECT_EQ(BattleGetTaskSlot(BattleSlot::Count), nullptr);
}

TEST_F(BattleHud, EventsGoByTheirSender) {
    CSkillInfo reaction;
    reaction.data.valueF = SkillUsage::Reaction;
    CCharSkillData skill;
    skill.SetSkill(&reaction);
    CBattleChar character;
    character.currentSkill = &skill;
    SBattleEvent event(BattleEvent::Reaction);
    event.character = &character;
    BattleSendEvent(*Create(BattleSlot::Approval), event);
    EXPECT_EQ(TheBattleCtrl().chain.Current(), nullptr);
    BattleSendEvent(*Create(BattleSlot::Interrupt), event);
    EXPECT_EQ(TheBattleCtrl().chain.Current(), &character);
    TheBattleCtrl().chain.Clear();
}
