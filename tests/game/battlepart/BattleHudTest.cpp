#include "battlecommon/BattleHud.h"

#include "AppFolders.h"
#include "BattleDrawCockpit.h"
#include "BattleScreen.h"
#include "Growth.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "WagWriter.h"
#include "app/ThreadWorker.h"

namespace {

/// A white square, as opaque as the fade makes it.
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

class BattleHud : public BattleScreen {
protected:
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
        BattleScreen::Frame(milliseconds);
        return static_cast<int>(ReadScreen(*TheGraphics.GetDevice()).At(15, 15).value & 0xFF);
    }
    int Wait(int frames) {
        int brightness = 0;
        for (int i = 0; i < frames; ++i) {
            brightness = Frame(100);
        }
        return brightness;
    }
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
    reaction.data.usage = SkillUsage::Reaction;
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

TEST_F(BattleHud, LoadsOnlyTheNamePlatesOfThoseWhoFight) {
    constexpr std::size_t plate = 11, otherPlate = 12, mediumPlate = 20;  // name 100 is on the first and the last
    const TempFolder folder;
    AppFolders().data = folder.Root();
    const std::vector<std::byte> red = EncodePng(Picture(8, 8, [](int, int) { return D3DCOLOR{0xFFFF0000}; }));
    std::vector<WagEntry> entries;
    for (std::size_t i = 0; i < BattleImageNames.size(); ++i) {
        const bool isNeeded = i < 9 || i > 26 || i == plate || i == mediumPlate;
        if (isNeeded) {
            entries.push_back({.picture = red, .names = {std::u16string(BattleImageNames[i])}});
        }
    }
    folder.Put("btf/btg.wag", MakeWag(u"btg.wag", entries));

    const SCharDefineData define{.imageIndex = 100};
    const CCharGrowthTable growth = MakeGrowth({1});
    CCharInfo fighter;
    EXPECT_EQ(fighter.Init(define, growth, 1), S_OK);
    EXPECT_EQ(TheBattleCtrl().Begin(BattleScripts::Leave), S_OK);
    EXPECT_EQ(TheBattleCtrl().SetupMembers(1, 0, &fighter, false), S_OK);

    TheThreadWorker.Start();
    CBattleImages& images = FindBattleObjects()->images;
    ASSERT_EQ(images.Load(), S_OK);
    HRESULT failure = S_OK;
    while (!images.IsLoaded(failure) && Succeeded(failure)) {
        TheThreadWorker.AccountFrameTime(1);
    }
    EXPECT_EQ(failure, S_OK);
    EXPECT_EQ(images.Update(), S_OK);
    EXPECT_NE(BattleGetImage(BattleImage::MainState), nullptr);
    EXPECT_NE(BattleGetImage(static_cast<BattleImage>(plate)), nullptr);
    EXPECT_EQ(BattleGetImage(static_cast<BattleImage>(otherPlate)), nullptr);
    TheThreadWorker.Stop();
    TheBattleCtrl().End();
    AppFolders() = {};
}

TEST_F(BattleHud, ABlowThatKillsLeavesItsRedTrace) {
    const SCharDefineData define{};
    const CCharGrowthTable growth = MakeGrowth({100});
    CCharInfo fighter;
    ASSERT_EQ(fighter.Init(define, growth, 1), S_OK);
    fighter.HealByPercent(100);
    ASSERT_EQ(TheBattleCtrl().Begin(BattleScripts::Leave), S_OK);
    ASSERT_EQ(TheBattleCtrl().SetupMembers(1, 0, &fighter, false), S_OK);
    ASSERT_EQ(TMake_BtlDrawCockpit(*m_battle, 1, true), S_OK);
    ASSERT_EQ(TCtrlChild_BattleCockpit_SetFrontSlot(1, 0, false), S_OK);
    ASSERT_EQ(TCtrlChild_BattleCockpit_Show(1, true, false), S_OK);
    Frame(20);
    Frame(20);  // its first step
    fighter.SetHp(0);
    ASSERT_EQ(TCtrlChild_BattleCockpit_AnimateHp(1, 0, 150), S_OK);
    Frame(0);
    const D3DCOLOR trace = ReadScreen(*TheGraphics.GetDevice()).At(5, 60);
    EXPECT_GT(trace.value >> 16 & 0xFF, 180u) << "all of its 100 points";
    TheBattleCtrl().End();
}
