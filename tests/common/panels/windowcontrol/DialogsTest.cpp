#include "windowcontrol/Dialogs.h"

#include "DialogFixture.h"

using Dialogs = DialogFixture;

TEST_F(Dialogs, NoticesGoWithAnyOfTheirButtons) {
    struct Case {
        std::uint64_t button;
        std::uint32_t confirm;
        bool closes, byMouse;
    };
    const Case cases[] = {
        {Button::Confirm, Confirm::Always, true, false}, {Button::Menu, Confirm::Always, true, false},
        {Button::Down, Confirm::Always, true, false},    {Button::MouseLeft, Confirm::Always, true, true},
        {Button::Auto, Confirm::Always, false, false},   {Button::Cancel, Confirm::Save, true, false},
        {Button::Menu, Confirm::Save, false, false},     {Button::MouseRight, Confirm::Save, true, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << std::hex << c.button << ' ' << c.confirm);
        bool byMouse = false;
        ASSERT_EQ(MessageDialogEsCreate(m_dialog, m_owner, {.text = u"快速儲存結束", .confirm = c.confirm}, &byMouse),
                  S_OK);
        Frame(c.button);  // too early
        Wait();
        Press(c.button);
        Wait();
        EXPECT_EQ(m_dialog.Get() == nullptr, c.closes);
        EXPECT_EQ(byMouse, c.byMouse);
        TaskKill(m_dialog);
        Wait(1);
        EXPECT_EQ(GsUIF::TheUIControl.GetLayer(), 0u);
    }
}

TEST_F(Dialogs, QuestionsGetTheirAnswer) {
    struct Case {
        std::vector<std::uint64_t> buttons;
        std::uint32_t defaultButton;
        std::int32_t answer;
    };
    const Case cases[] = {
        {{Button::Confirm}, 2, 2},
        {{Button::Left, Button::Confirm}, 2, 1},
        {{Button::Right, Button::Right, Button::Confirm}, 2, 1},
        {{Button::Cancel}, 2, 0},
        {{Button::MouseRight}, 2, 0},
        {{Button::Confirm}, 0, -1},
        {{Button::Confirm}, 4, -1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.buttons));
        m_answer = -1;
        ASSERT_EQ(QueryDialogEsCreate(
                      m_dialog, m_owner,
                      {.text = u"是否確定？", .buttonCount = 3, .defaultButton = c.defaultButton, .canCancel = true},
                      m_answer),
                  S_OK);
        Wait();
        for (const std::uint64_t button : c.buttons) {
            EXPECT_FALSE(QueryDialogIsAnswered(m_dialog));
            Frame();
            Frame(button);
        }
        EXPECT_EQ(m_answer, c.answer);
        EXPECT_EQ(QueryDialogIsAnswered(m_dialog), c.answer >= 0);
        Wait();
        EXPECT_EQ(m_dialog.Get() == nullptr, c.answer >= 0);
        TaskKill(m_dialog);
        Wait(1);
    }
}

TEST_F(Dialogs, TheCheckBoxSwitchesAQuestionOffAlsoWhenThePlayerCancels) {
    const SQueryDialogParam query{
        .text = u"是否刪除？", .defaultButton = 1, .canCancel = true, .confirm = Confirm::DeleteSave};
    ASSERT_EQ(QueryDialogEsCreate(m_dialog, m_owner, query, m_answer), S_OK);
    Wait();
    Press(Button::Up);
    Press(Button::Confirm);
    Press(Button::Cancel);
    Wait();
    EXPECT_EQ(m_answer, 0);
    EXPECT_FALSE(TheSystemInf.IsConfirmEnabled(Confirm::DeleteSave));
    m_answer = -1;
    EXPECT_EQ(QueryDialogEsCreate(m_dialog, m_owner, query, m_answer), S_FALSE);
    EXPECT_EQ(m_dialog.Get(), nullptr);
    EXPECT_EQ(m_answer, -1);
}

/// The next dialog opens in the same frame.
TEST_F(Dialogs, GiveTheInputBackWhenTheirOwnerEnds) {
    for (std::uint32_t frames = 0; frames < 12; ++frames) {
        SCOPED_TRACE(frames);
        TaskSlot slot, dialog;
        CTaskInfo* const owner = AddOwner(slot);
        if (frames % 2 == 0) {
            ASSERT_EQ(MessageDialogEsCreate(dialog, owner, {.text = u"請稍候"}), S_OK);
        } else {
            ASSERT_EQ(QueryDialogEsCreate(dialog, owner, {.text = u"是否確定？", .defaultButton = 1}, m_answer), S_OK);
        }
        for (std::uint32_t frame = 0; frame < frames; ++frame) {
            Frame(frame == 6 || frame == 7 ? Button::Confirm : 0);
        }
        TaskKill(slot);
        m_answer = -1;
        ASSERT_EQ(QueryDialogEsCreate(m_dialog, m_owner, {.text = u"是否確定？", .defaultButton = 1}, m_answer), S_OK);
        Wait();
        Press(Button::Confirm);
        Wait();
        EXPECT_EQ(m_answer, 1);
        EXPECT_EQ(GsUIF::TheUIControl.GetLayer(), 0u);
    }
}

TEST_F(Dialogs, HoldTheWholeGameWhenTheyInterruptIt) {
    // Another dialog waits below.
    ASSERT_EQ(MessageDialogEsCreate(m_dialog, m_owner, {.text = u"請稍候"}), S_OK);
    Wait();
    ASSERT_EQ(QueryDialogInterCreate({.text = u"是否讀取？", .defaultButton = 1}, m_answer), S_OK);
    EXPECT_EQ(MessageDialogInterCreate({.text = u"快速儲存結束"}), E_ROOT_PENDING);
    Wait(2 + LongEnough);
    const Pixels screen = ReadScreen(*TheGraphics.GetDevice());
    EXPECT_EQ(screen.At(5, 300).Blue(), 0xFF) << "the band";
    Press(Button::Confirm);
    Wait(2 + LongEnough);
    EXPECT_EQ(m_answer, 1);
    EXPECT_NE(m_dialog.Get(), nullptr);
    Press(Button::Confirm);
    Wait();
    EXPECT_EQ(m_dialog.Get(), nullptr);
}
