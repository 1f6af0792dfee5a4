// The adventure as a task below its parent, on the sample game's data.
#include "AdvPart.h"
#include "AdvWork.h"
#include "Dungeon.h"
#include "FieldMap.h"
#include "GameTables.h"
#include "PanelTest.h"
#include "SaveParts.h"
#include "ScriptCommands.h"
#include "advobject/AdvObjectManager.h"
#include "menu/PopupMenu.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "soundcontrol/VoiceFade.h"
#include "windowcontrol/AdvWindow.h"
#include "windowcontrol/DialogArt.h"
#include "windowcontrol/SystemTrayPicture.h"

namespace {

std::vector<SAdvPartResult> results;

class Adventure : public PanelTest {
protected:
    static void SetUpTestSuite() { JoinSaveParts(); }
    void SetUp() override {
        PanelTest::SetUp();
        results.clear();
        AppFolders().data = FromUtf8(KESTROVA_SAMPLE_GAME) + u"/data/";
        ASSERT_EQ(ScenarioVariablesInit(), S_OK);
        ASSERT_EQ(LoadDataChar(), S_OK);
        ASSERT_TRUE(FillScriptCommandTable(GetScriptCommandTable()));
        ASSERT_EQ(LocalSaveRegisterData(TheLocalSaveData()), S_OK);
        ASSERT_EQ(MessageDialogInitialize(), S_OK);
        ASSERT_EQ(MessageDialogUploadArt(), S_OK);
        JobId job = 0;
        ASSERT_EQ(WindowSkinInitStart(job), S_OK);
        TheThreadWorker.AccountFrameTime(1);
        ASSERT_EQ(JobPoll(job), S_OK);
        TheTaskController->GetFirstRoot()->SetMessageHandler([](CTaskInfo&, int message, std::intptr_t param) {
            if (message == TaskMsg_ChildEvent) {
                results.push_back(*TaskMsgRecord<SAdvPartResult>(param));
            }
            return 0;
        });
    }
    void TearDown() override {
        TheTaskController.reset();
        LocalSaveReleaseData();
        MessageDialogReleaseArt();
        SystemTrayReleaseArt();
        ReleaseDataChar();
        ScenarioVariablesRelease();
        PanelTest::TearDown();
    }

    /// Starts the story at a label, as the extras do when they show a scene again.
    void ShowAgain() {
        const SAdvStartParam start{u"main", u"root.final"};
        ASSERT_EQ(AdvPartStartAdventureTask(m_task, *TheTaskController->GetFirstRoot(), 100, &start), S_OK);
        Wait(500);
        ASSERT_EQ(GetWork(m_task.Get(), m_adventure), S_OK);
    }
    /// Sends the adventure an event from one of its parts.
    int Tell(AdvTask part, STaskEvent& event) {
        TaskSlot& slot = m_adventure->Slot(part);
        if (!slot) {
            CTaskInfo* const task = TaskCreate(&slot);
            task->SetStep(TaskIdleProc);
            task->SetReleaseCallback(TaskIdleProc);
            TaskAttach(m_task, task);
        }
        return slot->NotifyParent(event);
    }
    void ChooseFromMenu(std::int32_t item) {
        GsMenu::SPopupMenuEvent event;
        event.result = item;
        Tell(AdvTask::Menu, event);
    }
    int AskFromDungeon(DungeonParentRequest::Code code) {
        DungeonParentRequest request;
        request.code = code;
        request.slot = 12;
        return Tell(AdvTask::Dungeon, request);
    }

    TaskSlot m_task;
    CTWork_Adventure* m_adventure = nullptr;
};

}  // namespace

TEST_F(Adventure, ASceneShownAgainCannotBeSaved) {
    ShowAgain();
    EXPECT_TRUE(m_adventure->IsRecollection());
    EXPECT_EQ(m_adventure->GetActionAvailability(), 0u);
    EXPECT_FALSE(m_adventure->CanSaveNow());
    m_adventure->ReturnToTitle();
    Wait(500);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_EQ(results[0].code, SAdvPartResult::ReturnToTitle);
    EXPECT_EQ(results[0].sender, m_task.Get());
}

TEST_F(Adventure, AMenuSwitchesSoundsAndLeadsToTheTitle) {
    ShowAgain();
    const struct {
        std::int32_t item;
        bool (CSystemInf::*isOn)() const;
    } switches[] = {{6, &CSystemInf::IsBgmEnabled},
                    {7, &CSystemInf::IsSeEnabled},
                    {8, &CSystemInf::IsVoiceEnabled},
                    {9, &CSystemInf::IsSystemSeEnabled}};
    for (const auto& s : switches) {
        const bool before = (TheSystemInf.*s.isOn)();
        ChooseFromMenu(s.item);
        EXPECT_NE((TheSystemInf.*s.isOn)(), before) << s.item;
        EXPECT_TRUE(m_adventure->GetScenarioTask()->Has(TaskFlag::Paused));
        Frame();
        EXPECT_FALSE(m_adventure->GetScenarioTask()->Has(TaskFlag::Paused)) << s.item;
    }
    TheSystemInf.SetConfirmEnabled(Confirm::ReturnToScenes, false);
    ChooseFromMenu(11);
    Wait(500);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_EQ(results[0].code, SAdvPartResult::ReturnToTitle);
}

TEST_F(Adventure, TheDungeonBorrowsTheStorysWindowAndScripts) {
    ShowAgain();
    AskFromDungeon(DungeonParentRequest::TalkClose);
    EXPECT_EQ(m_adventure->GetWindow(), nullptr);
    EXPECT_EQ(AskFromDungeon(DungeonParentRequest::TalkOpen), 0);
    EXPECT_TRUE(AdvWindowIsShown(m_adventure->GetWindow()));
    EXPECT_EQ(AskFromDungeon(DungeonParentRequest::TalkClear), 0);

    EXPECT_EQ(AskFromDungeon(DungeonParentRequest::ScriptStoppedQuery), 0);
    m_adventure->eventDone = true;
    EXPECT_EQ(AskFromDungeon(DungeonParentRequest::ScriptStoppedQuery), 1);
    EXPECT_EQ(AskFromDungeon(DungeonParentRequest::ScriptStoppedReset), 0);
    EXPECT_FALSE(m_adventure->eventDone);

    EXPECT_EQ(AskFromDungeon(DungeonParentRequest::BattleSceneClear), 0);
    EXPECT_EQ(m_adventure->GetTask(AdvTask::Tray), nullptr);
    EXPECT_EQ(AskFromDungeon(DungeonParentRequest::BattleSceneRestore), 0);
    EXPECT_TRUE(TheObjectManager.GetImageBuffer().IsCreated());

    EXPECT_EQ(AskFromDungeon(DungeonParentRequest::EndPlayWith), 0);
    Wait(500);
    ASSERT_EQ(results.size(), 1u);
    EXPECT_EQ(results[0].code, SAdvPartResult::LoadSlot);
    EXPECT_EQ(results[0].slot, 12u);
}

/// Whoever leaves while somebody is about to speak would otherwise hear the title's music lowered.
TEST_F(Adventure, WhatIsLeftUnsaidLowersNoMusicAfterwards) {
    constexpr std::uint32_t Voice = 300001;
    ShowAgain();
    ASSERT_TRUE(VoiceFadeRegister(Voice));
    ASSERT_FALSE(VoiceFadeRegister(Voice));
    TaskKill(m_task);
    EXPECT_TRUE(VoiceFadeRegister(Voice)) << "it still waits";
    VoiceFadeUnregister(0);
}

TEST_F(Adventure, TheFieldMapLeadsToAScene) {
    ShowAgain();
    FieldMapParentRequest request;
    request.code = FieldMapParentRequest::EventChosen;
    request.title = u"夜港";
    request.file = u"main";
    request.label = u"root.final";
    EXPECT_EQ(Tell(AdvTask::FieldMap, request), 0);
    EXPECT_EQ(CurrentGameState().GetSceneParam().GetSaveTitle(), u"夜港");
    EXPECT_TRUE(m_adventure->GetScenarioTask()->Has(TaskFlag::Paused));
}
