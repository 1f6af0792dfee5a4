#include "windowcontrol/SystemTray.h"

#include "PanelTest.h"
#include "scenariocontrol/ScenarioInput.h"
#include "windowcontrol/AutoSaveNotify.h"
#include "windowcontrol/SystemTrayArt.h"
#include "windowcontrol/SystemTrayPicture.h"

namespace {

/// Stands for the story, the tray's parent task: the commands that it was sent, and what it answers.
std::vector<std::int32_t> offered;
int answer = 0;
int HearTray(CTaskInfo& /*task*/, int message, std::intptr_t param) {
    if (message != TaskMsg_ChildEvent) {
        return 0;
    }
    offered.push_back(TaskMsgRecord<SPanelEvent>(param)->code);
    return answer;
}

class SystemTrayTest : public PanelTest {
protected:
    void SetUp() override {
        PanelTest::SetUp();
        PutPicture("SystemTray.wag", {512, 512});
        ASSERT_EQ(SystemTrayLoadArt(), S_OK);
        TheSystemInf.SetTrayAutoHide(false);
        CTaskInfo* const story = TaskCreate(&m_story);
        story->SetStep(TaskIdleProc);
        story->SetMessageHandler(HearTray);
        TaskAttach(nullptr, story);
        ASSERT_EQ(SystemTrayCreate(m_tray, story, {.drawPriority = 10, .itemId = 1000, .availability = 0x7}), S_OK);
        TheInput.SetMousePos({10, 10});
        Frame();
        Frame();
        offered.clear();
        answer = 0;
    }
    void TearDown() override {
        PanelTest::TearDown();
        SystemTrayReleaseArt();
        ClearSkipAuto();
    }

    /// Asks as the story does: after the input came, before the tray's own step.
    std::int32_t Poll() {
        std::int32_t code = -1;
        EXPECT_EQ(SystemTrayPollButton(m_tray, code), S_OK);
        return code;
    }
    static POINT MiddleOf(std::size_t button) {
        const SystemTrayArt::Button& art = SystemTrayArt::Buttons.at(button);
        return {art.place.x + art.size.cx / 2, 559 + art.place.y + art.size.cy / 2};
    }

    TaskSlot m_story, m_tray;
};

}  // namespace

TEST_F(SystemTrayTest, TurnsKeysAndClicksIntoCommandsThatTheStoryMayTake) {
    constexpr int None = -1, Beside = -2;
    const struct {
        const char* what;
        std::uint64_t key;
        int button;            // that is clicked
        std::uint32_t usable;  // the buttons that the blocker leaves usable
        int answer;
        std::int32_t offered;
        std::int32_t code;
    } cases[] = {
        {"save by key", Button::Save, None, 0x1FF, 0, 7, 7},
        {"save by mouse", 0, 3, 0x1FF, 0, 8, 8},
        {"the story takes it", 0, 3, 0x1FF, 1, 8, 1},
        {"blocked", Button::Save, None, 0x3, 0, 0, 0},
        {"no quick save exists", Button::QuickLoad, None, 0x1FF, 0, 0, 0},
        {"automatic reading by key", Button::Auto, None, 0x3, 0, 2, 2},
        {"automatic reading by mouse", 0, 0, 0x3, 0, 2, 2},
        {"backlog by mouse", 0, 2, 0x1FF, 0, 16, 16},
        {"settings by mouse", 0, 7, 0x1FF, 0, 20, 20},
        {"hide the windows", Button::ToggleWindows, None, 0x1FF, 0, 4, 4},
        {"status menu", Button::Menu, None, 0, 0, 17, 17},
        {"status menu by mouse", Button::MouseRight, None, 0, 0, 18, 18},
        {"beside the buttons", 0, Beside, 0x1FF, 0, 0, 1},
    };
    ASSERT_EQ(SystemTrayAddBlocker(m_tray, m_story), S_OK);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ASSERT_EQ(SystemTraySetBlockerHidden(m_tray, m_story, c.usable), S_OK);
        answer = c.answer;
        if (c.button != None) {
            TheInput.SetMousePos(c.button == Beside ? POINT{20, 580} : MiddleOf(static_cast<std::size_t>(c.button)));
            Frame();
            Press(Button::MouseLeft);
            if (c.button != Beside) {
                Frame();
            }
        } else {
            Press(c.key);
        }
        offered.clear();
        ReadInput();
        GsUIF::TheUIControl.Update(TheInput, 0, false);
        EXPECT_EQ(Poll(), c.code);
        EXPECT_EQ(Poll(), c.code == 0 ? 0 : 1) << "the second who asks";
        EXPECT_EQ(offered, c.offered == 0 ? std::vector<std::int32_t>() : std::vector<std::int32_t>{c.offered});
        TheInput.SetMousePos({10, 10});
        Frame();
        Frame();
    }
}

TEST_F(SystemTrayTest, HidesAndComesBackToTheMouse) {
    static constexpr POINT InTray{20, 580};
    const auto isShown = [this](std::uint32_t milliseconds) {
        return See(milliseconds).At(InTray.x, InTray.y) != Nothing;
    };
    EXPECT_TRUE(isShown(1000));
    TheSystemInf.SetTrayAutoHide(true);
    isShown(10);
    isShown(200);
    EXPECT_FALSE(isShown(10));
    TheInput.SetMousePos({20, 550});
    isShown(10);
    const int half = See(50).At(InTray.x, InTray.y).Red();
    EXPECT_GT(half, 50);
    EXPECT_LT(half, 150);
    isShown(60);
    TheInput.SetMousePos({20, 10});
    isShown(10);
    isShown(200);
    EXPECT_FALSE(isShown(10));
    TheSystemInf.SetTrayAutoHide(false);  // in the settings
    isShown(10);
    isShown(100);
    EXPECT_TRUE(isShown(10));
}

TEST_F(SystemTrayTest, ComesToAFingerThatCanNotSeeItAndObeysTheNextTouch) {
    constexpr std::size_t Save = 3;
    const auto touch = [this] {  // the mouse comes and presses in one frame
        TheInput.SetMousePos(MiddleOf(Save));
        Press(Button::MouseLeft);
        Frame();
        ReadInput();
        GsUIF::TheUIControl.Update(TheInput, 0, false);
        return Poll();
    };
    TheSystemInf.SetTrayAutoHide(true);
    Wait(300);
    EXPECT_EQ(touch(), 0);
    Wait(200);
    EXPECT_EQ(touch(), 8);
}

TEST_F(SystemTrayTest, TellsOfAnAutomaticSaveForAWhile) {
    std::promise<HRESULT> written;
    ASSERT_EQ(AutoSaveNotifyShow(written.get_future()), S_OK);
    const auto isShown = [this](std::uint32_t milliseconds) { return See(milliseconds).At(750, 8) != Nothing; };
    isShown(10);
    EXPECT_FALSE(isShown(400)) << "the file isn't there yet";
    written.set_value(S_OK);
    isShown(10);
    EXPECT_TRUE(isShown(200));
    EXPECT_TRUE(isShown(2900));
    isShown(2000);
    EXPECT_FALSE(isShown(10));
}
