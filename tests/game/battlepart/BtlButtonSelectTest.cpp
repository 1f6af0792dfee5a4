#include "battlecommon/BtlButtonSelect.h"

#include <gtest/gtest.h>

#include "app/InputPlus.h"
#include "battlecommon/BattleMenuLayout.h"
#include "threads/Clock.h"

namespace {

/// A frame in which the player pushes something.
void Begin() {
    static constexpr std::array<std::uint8_t, 256> nothing{};
    TheInput.Update({.keys = nothing});
}
void Press(std::uint64_t button) {
    Begin();
    TheInput.AddButtons(0, button, button, 0);
}

/// 20 pixels each, side by side.
CBtlButtonSelectList MakeRow(std::size_t count) {
    CBtlButtonSelectList row(count);
    for (std::size_t i = 0; i < count; ++i) {
        row.SetLooks(i, SBtlButtonLooks::Area({static_cast<std::int32_t>(20 * i), 0, 20, 20, {}}));
    }
    return row;
}

class ButtonSelect : public testing::Test {
protected:
    void SetUp() override {
        TheInput = {};
        TheInput.SetClientSize(800, 600);
        Clock::StartStepping();
        TheInput.UpdateIdleTime();
        Clock::Advance(100);
        TheInput.UpdateIdleTime();
    }
    void TearDown() override {
        Clock::StopStepping();
        TheInput = {};
    }

    /// Moves the mouse there.
    void Point(POINT at, std::uint64_t held = 0, std::uint64_t released = 0) {
        Begin();
        TheInput.SetMousePos(at);
        TheInput.AddButtons(held, 0, 0, released);
    }
};

}  // namespace

TEST_F(ButtonSelect, KeysPassWhatIsOutOfUse) {
    using enum CBtlButtonSelect::State;
    // The command row leads to the left from 0 to 4, and back to 0.
    const struct {
        const char* what;
        std::array<std::uint8_t, 5> states;
        std::int32_t from;
        std::uint64_t key;
        std::int32_t to;
    } rows[] = {
        {"to the next one", {}, 0, Button::Left, 1},
        {"back", {}, 0, Button::Right, 4},
        {"from nowhere", {}, -1, Button::Right, 0},
        {"out of the row", {}, 2, Button::Up, -1},
        {"past a disabled one", {0, Disabled}, 0, Button::Left, 2},
        {"past several hidden ones", {0, Hidden, Hidden, Disabled}, 0, Button::Left, 4},
        {"greyed ones can be looked at", {0, Greyed}, 0, Button::Left, 1},
        {"no other one can be used", {0, Disabled, Disabled, Hidden, Disabled}, 0, Button::Left, 0},
        {"none can be used", {Disabled, Disabled, Disabled, Disabled, Disabled}, 2, Button::Left, 2},
        {"none can be used, and none has the focus", {Hidden, Hidden, Hidden, Hidden, Hidden}, -1, Button::Left, -1},
    };
    for (const auto& row : rows) {
        CBtlButtonSelectList buttons = MakeRow(5);
        buttons.SetWays(BattleMenuLayout::CommandWays);
        for (std::size_t i = 0; i < row.states.size(); ++i) {
            buttons.SetGreyed(i, row.states[i] == Greyed);
            if (row.states[i] != Greyed) {
                buttons.SetDisabled(i, row.states[i] == Disabled);
            }
            if (row.states[i] == Hidden) {
                buttons.SetHidden(i, true);
            }
        }
        buttons.SetHovered(row.from);
        Press(row.key);
        EXPECT_FALSE(buttons.Update()) << row.what;
        EXPECT_EQ(buttons.GetHovered(), row.to) << row.what;
        EXPECT_EQ(buttons.GetKeyButton(), row.to) << row.what;
    }
}

TEST_F(ButtonSelect, OnlyPlainOnesAreDecided) {
    CBtlButtonSelectList buttons = MakeRow(2);
    Press(Button::Confirm);
    EXPECT_FALSE(buttons.Update()) << "nothing has the focus";
    buttons.SetHovered(1);
    EXPECT_TRUE(buttons.Update());
    EXPECT_EQ(buttons.GetDecided(), 1);
    buttons.SetGreyed(1, true);
    buttons.SetHovered(1);
    EXPECT_FALSE(buttons.Update());
}

TEST_F(ButtonSelect, APressBelongsToTheButtonOnWhichItBegan) {
    CBtlButtonSelectList buttons = MakeRow(2);
    Point({5, 5});
    EXPECT_FALSE(buttons.Update());
    EXPECT_EQ(buttons.GetHovered(), 0);
    Point({5, 5}, Button::MouseLeft);
    EXPECT_FALSE(buttons.Update());
    Point({25, 5}, Button::MouseLeft);
    EXPECT_FALSE(buttons.Update());
    EXPECT_EQ(buttons.GetHovered(), -1);
    Point({25, 5}, 0, Button::MouseLeft);
    EXPECT_FALSE(buttons.Update()) << "let go beside it";
    Point({25, 5}, Button::MouseLeft);
    EXPECT_FALSE(buttons.Update());
    Point({25, 5}, 0, Button::MouseLeft);
    EXPECT_TRUE(buttons.Update());
    EXPECT_EQ(buttons.GetDecided(), 1);
}

TEST_F(ButtonSelect, EnterDecidesOnceAndAtOnceWhateverTheMouseDoes) {
    CBtlButtonSelectList buttons = MakeRow(1);
    Point({5, 5});
    EXPECT_FALSE(buttons.Update());
    Point({6, 5}, Button::Confirm);
    EXPECT_FALSE(buttons.Update()) << "held since it closed another screen";
    Point({5, 5}, 0, Button::Confirm);
    EXPECT_FALSE(buttons.Update());
    Point({6, 5});
    Press(Button::Confirm);
    EXPECT_TRUE(buttons.Update());
}

TEST_F(ButtonSelect, TheMouseTakesTheFocusOnlyToAnotherButton) {
    CBtlButtonSelectList buttons = MakeRow(2);
    Point({25, 5});
    EXPECT_FALSE(buttons.UpdateKeepingFocus());
    Point({25, 500});
    EXPECT_FALSE(buttons.UpdateKeepingFocus());
    EXPECT_EQ(buttons.GetHovered(), 1);
    Clock::Advance(100);
    TheInput.UpdateIdleTime();
    Press(Button::Confirm);
    EXPECT_TRUE(buttons.UpdateKeepingFocus());
    EXPECT_EQ(buttons.GetDecided(), 1);
}

TEST_F(ButtonSelect, GridLeadsAroundSinglesToWhatTheyHave) {
    using BattleMenuLayout::MakePositionWays;
    const struct {
        bool isSide0Single, isSide1Single;
        std::array<std::int8_t, 16> across;
    } rows[] = {
        {false, false, {4, 5, 6, 7, 0, 1, 2, 3, 12, 13, 14, 15, 8, 9, 10, 11}},
        {true, true, {4, 5, 6, 7, 0, 1, 2, 3, 12, 13, 14, 15, 8, 9, 10, 11}},
        {true, false, {4, 13, 14, 15, 0, 1, 2, 3, 12, 13, 14, 15, 0, 1, 2, 3}},
        {false, true, {4, 5, 6, 7, 0, 9, 10, 11, 4, 5, 6, 7, 8, 9, 10, 11}},
    };
    for (const auto& row : rows) {
        const BattleMenuLayout::PositionWays ways = MakePositionWays(row.isSide0Single, row.isSide1Single);
        EXPECT_EQ(ways[0], (SBtlButtonWays{15, 4, 4, 4}));
        for (std::size_t i = 0; i < row.across.size(); ++i) {
            EXPECT_EQ(ways[i + 1].left, row.across[i]) << i;
        }
    }
    const BattleMenuLayout::PositionWays ways = MakePositionWays(false, false);
    EXPECT_EQ(ways[12 + 1], (SBtlButtonWays{4, 5, 8, 8}));
    EXPECT_EQ(ways[11 + 1], (SBtlButtonWays{3, -1, 15, 15}));
    EXPECT_EQ(ways[5 + 1], (SBtlButtonWays{12, 13, 1, 1}));
}
