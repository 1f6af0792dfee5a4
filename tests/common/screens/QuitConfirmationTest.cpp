#include "QuitConfirmation.h"

#include "DialogFixture.h"

namespace {

class QuitConfirmation : public DialogFixture {
protected:
    void SetUp() override {
        DialogFixture::SetUp();
        TheTaskController->SetQuitCallback(QuitConfirmationCreate);
    }
    /// False once the game has ended.
    bool GoOn(std::uint32_t frames) {
        for (std::uint32_t frame = 0; frame < frames; ++frame) {
            if (!RunFrame()) {
                return false;
            }
        }
        return true;
    }
};

}  // namespace

TEST_F(QuitConfirmation, EndsAtOnceWhenNobodyWantsToBeAsked) {
    TheSystemInf.SetConfirmEnabled(Confirm::Quit, false);
    TheTaskController->RequestQuitDialog();
    EXPECT_FALSE(GoOn(2));
}

TEST_F(QuitConfirmation, HearsThePlayerWhileTheStoryFadesIn) {
    GsUIF::TheUIControl.GetRootItem()->Enable(false);  // as the story does
    TheTaskController->RequestQuitDialog();
    ASSERT_TRUE(GoOn(LongEnough));
    Press(Button::Left);
    Press(Button::Confirm);
    EXPECT_FALSE(GoOn(20));
}

/// When the player is asked whether to quit, a question of the game's own is about to open or to close, or is open.
TEST_F(QuitConfirmation, StaysBeforeScreensThatComeAndGo) {
    constexpr std::uint32_t AskedAt = 12;
    for (const bool quits : {false, true}) {
        for (std::uint32_t opensAt = 0; opensAt < AskedAt + 3; opensAt += quits ? 4 : 1) {
            SCOPED_TRACE(testing::Message() << quits << ' ' << opensAt);
            m_answer = -1;
            for (std::uint32_t frame = 0; frame < AskedAt + 10; ++frame) {
                if (frame == opensAt) {
                    ASSERT_EQ(QueryDialogInterCreate({.text = u"是否讀取？", .defaultButton = 2, .canCancel = true},
                                                     m_answer),
                              S_OK);
                }
                if (frame == AskedAt) {
                    TheTaskController->RequestQuitDialog();
                }
                Frame(frame == opensAt + 7 && frame < AskedAt ? Button::Confirm : 0);
            }
            ASSERT_TRUE(TaskIsQuitDialogActive());
            const std::int32_t answered = m_answer;
            if (quits) {
                Press(Button::Left);
            }
            Frame(Button::Confirm);
            EXPECT_EQ(m_answer, answered) << "only the question before all others hears the player";
            ASSERT_EQ(GoOn(quits ? 20 : 10), !quits);
            if (quits) {
                TearDown();
                SetUp();
                continue;
            }
            EXPECT_FALSE(TaskIsQuitDialogActive());
            if (answered < 0) {
                Press(Button::Right);
                Press(Button::Cancel);
                Wait(2 + LongEnough);
            }
            EXPECT_EQ(m_answer, answered < 0 ? 0 : 2);
            EXPECT_EQ(GsUIF::TheUIControl.GetLayer(), 0u);
        }
    }
}
