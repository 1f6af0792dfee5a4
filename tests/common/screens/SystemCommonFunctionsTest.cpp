#include "SystemCommonFunctions.h"

#include "BackLog.h"
#include "DialogFixture.h"
#include "RoomSaveParts.h"
#include "VariableWriter.h"
#include "backlogcontrol/TextHistory.h"
#include "dialogs/MessageBox.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveDeque.h"
#include "savecontrol/SaveThumbnail.h"
#include "scenariocontrol/ScenarioVariables.h"

namespace {

std::vector<std::int32_t> heard;

class SystemCommonFunctions : public DialogFixture {
protected:
    void SetUp() override {
        DialogFixture::SetUp();
        heard.clear();
        static const bool joined = (JoinTextRecordSavePart(), true);
        ASSERT_TRUE(joined);
        m_owner->SetMessageHandler([](CTaskInfo&, int message, std::intptr_t param) {
            if (message == TaskMsg_ChildEvent) {
                heard.push_back(TaskMsgRecord<SSystemFunctionEvent>(param)->code);
            }
            return 0;
        });
    }
    void Start(SystemFunction function) {
        ASSERT_EQ(SystemCommonFunctionsCreate(m_function, m_owner, {.function = function}), S_OK);
    }

    TaskSlot m_function;
};

}  // namespace

TEST_F(SystemCommonFunctions, LeadBackToTheTitleWhenThePlayerAgrees) {
    struct Case {
        bool asks;
        std::uint64_t answer;
        std::int32_t code;
    };
    const Case cases[] = {{true, Button::Left, SystemFunctionCode::ReturnToTitle},
                          {true, Button::Up, SystemFunctionCode::Over},
                          {false, 0, SystemFunctionCode::ReturnToTitle}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.answer);
        heard.clear();
        TheSystemInf.SetConfirmEnabled(Confirm::ReturnToTitle, c.asks);
        Start(SystemFunction::ReturnToTitle);
        Wait(1 + LongEnough);
        if (c.asks) {
            EXPECT_EQ(heard, std::vector<std::int32_t>());
            Press(c.answer);
            Press(c.answer == Button::Left ? Button::Confirm : Button::Cancel);
        }
        Wait(LongEnough);
        Frame(Button::Confirm);  // no need to wait for the darkness
        Wait(1);
        EXPECT_EQ(heard, std::vector{c.code});
        const bool isBlack = ReadScreen(*TheGraphics.GetDevice()).At(400, 5).value == 0xFF000000;
        EXPECT_TRUE(isBlack);
        EXPECT_EQ(GsUIF::TheUIControl.GetLayer(), 0u);
    }
}

/// Another modal screen opens in the moment in which the function would ask; without a quick save it asks nothing.
TEST_F(SystemCommonFunctions, WaitForTheirTurnAndLoadOnlyWhatWasSaved) {
    Start(SystemFunction::QuickLoad);
    Frame();
    ASSERT_EQ(MessageDialogInterCreate({.text = u"請稍候"}), S_OK);
    Wait(3 + LongEnough);
    EXPECT_EQ(heard, std::vector<std::int32_t>());
    Press(Button::Confirm);
    Wait(3 + LongEnough);
    EXPECT_EQ(heard, std::vector{SystemFunctionCode::Over});
    EXPECT_EQ(GsUIF::TheUIControl.GetLayer(), 0u);
}

TEST_F(SystemCommonFunctions, OpenTheirScreensAndTellWhenTheyHaveClosed) {
    const auto black = [](int, int) { return D3DCOLOR{0xFF000000}; };
    m_folder.Put("wnd/Log.wag", MakeWag(u"Log.wag", std::vector{WagEntry{.picture = EncodePng({872, 608, black})}}));
    Start(SystemFunction::Backlog);
    Wait(2);
    EXPECT_EQ(heard, std::vector{SystemFunctionCode::ScreenOpened});
    Wait(2 + LongEnough);
    EXPECT_EQ(heard.size(), 1u);
    Press(Button::Cancel);
    Wait(3 + 2 * LongEnough);
    EXPECT_EQ(heard, (std::vector{SystemFunctionCode::ScreenOpened, SystemFunctionCode::ScreenClosed,
                                  SystemFunctionCode::Over}));
    BackLogReleaseTexture();
}

TEST_F(SystemCommonFunctions, LoadTheNewestQuickSave) {
    ScriptMessageBoxAnswers({});
    AppFolders().save = m_folder.Root();
    m_folder.Put("tev/sarvel.var", WriteVariableFile(ParseVariableSource("local gold")));
    ASSERT_EQ(ScenarioVariablesInit(), S_OK);
    JoinRoomSaveParts();
    LocalSaveResetState();
    ASSERT_EQ(LocalSaveRegisterData(TheLocalSaveData()), S_OK);
    ASSERT_EQ(SaveDataCreateThumbSurface(SaveDataThumbnail()), S_OK);
    LocalSaveInitRotations();

    Start(SystemFunction::QuickSave);
    Wait(3 + 2 * LongEnough);
    EXPECT_EQ(AutoSaveGetNewestQuickSlot(), FirstQuickSlot);
    Press(Button::Confirm);  // the notice
    Wait(3 + LongEnough);
    TheSystemInf.SetConfirmEnabled(Confirm::QuickLoad, false);
    Start(SystemFunction::QuickLoad);
    Wait(3);
    EXPECT_EQ(heard, (std::vector{SystemFunctionCode::Over, SystemFunctionCode::LoadSlot}));

    LocalSaveClearRotations();
    LocalSaveReleaseData();
    SaveDataReleaseThumbnails();
    ScenarioVariablesRelease();
}
