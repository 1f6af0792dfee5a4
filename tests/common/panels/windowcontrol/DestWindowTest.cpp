#include "windowcontrol/DestWindow.h"

#include "PanelTest.h"

namespace {

class DestWindowTest : public PanelTest {
protected:
    void SetUp() override {
        PanelTest::SetUp();
        PutPicture("Dest.wag", {128, 128});
    }

    HRESULT Open(std::vector<SChoice> choices) {
        return DestCreate(m_window, nullptr, {.drawPriority = 10, .choices = choices, .outcome = m_outcome});
    }
    /// Until the player is to choose.
    void Wait() {
        for (int i = 0; i < 60 && DestIsRunning(m_window); ++i) {
            Frame(50);
        }
        ASSERT_FALSE(DestIsRunning(m_window));
        Frame();
    }
    void WaitForEnd() {
        for (int i = 0; i < 60 && m_window; ++i) {
            Frame(50);
        }
        EXPECT_EQ(m_window.Get(), nullptr);
    }

    TaskSlot m_window;
    const std::shared_ptr<SChoiceOutcome> m_outcome = std::make_shared<SChoiceOutcome>();
};

constexpr ChoiceUsage Selectable = ChoiceUsage::Selectable, Disabled = ChoiceUsage::Disabled,
                      Hidden = ChoiceUsage::Hidden;

}  // namespace

TEST_F(DestWindowTest, KeysSkipWhatCantBeChosenAndTheResultCountsWhatIsShown) {
    ASSERT_EQ(Open({{u"一", Hidden}, {u"二", Disabled}, {u"三", Selectable}, {u"四", Selectable}}), S_OK);
    Wait();
    EXPECT_EQ(DestGetEdgeButton(m_window, true)->GetId(), 1);
    for (const std::uint64_t aside : {Button::Left, Button::Right}) {
        Press(aside);
        Frame();
        EXPECT_TRUE(DestGetEdgeButton(m_window, true)->HasFocus()) << "nothing lies there";
        Frame();
    }
    Press(Button::Down);
    Frame();
    EXPECT_TRUE(DestGetEdgeButton(m_window, false)->HasFocus());
    Press(Button::Down);
    Frame();
    Press(Button::Confirm);
    Frame();
    WaitForEnd();
    EXPECT_EQ(m_outcome->result, 1);
}

TEST_F(DestWindowTest, OpenedBehindTheQuestionWhetherToQuitItGetsTheFocusAfterwards) {
    GsUIF::OwnerToken question = 0;
    ASSERT_EQ(GsUIF::TheUIControl.AcquireOwner(question), S_OK);
    ASSERT_EQ(Open({{u"一", Disabled}, {u"二"}, {u"三"}}), S_OK);
    Wait();
    ASSERT_EQ(GsUIF::TheUIControl.ReleaseOwner(question), S_OK);
    EXPECT_TRUE(DestGetEdgeButton(m_window, true)->HasFocus());
}

TEST_F(DestWindowTest, TheMouseChoosesByAWholeClick) {
    ASSERT_EQ(Open({{u"一"}, {u"二"}, {u"三"}}), S_OK);
    Wait();
    EXPECT_NE(See().At(161, 300), Nothing);
    TheInput.SetMousePos({400, 340});
    Frame();
    Press(Button::MouseLeft);
    Frame();
    Frame();
    WaitForEnd();
    EXPECT_EQ(m_outcome->result, 2);
}

TEST_F(DestWindowTest, RefusesWhatLeavesNoChoice) {
    EXPECT_EQ(Open({{u"一", Hidden}, {u"二", Disabled}}), E_FAIL);
    EXPECT_EQ(m_window.Get(), nullptr);
    EXPECT_EQ(Open(std::vector<SChoice>(7, {u"一"})), E_INVALIDARG);
}
