#include "FloorSelect.h"

#include "EffectFixture.h"
#include "app/InputPlus.h"

namespace {

class FloorSelect : public EffectFixture {
protected:
    void Open(const SFloorSelect& choice) {
        ASSERT_EQ(FloorSelectCreate(Place(), choice), S_OK);
        Frame(0);
    }
    void Press(std::uint64_t button) {
        TheInput.AddButtons(button, button, button, 0);
        Frame(16);
        TheInput = {};
        TheInput.AddButtons(0, 0, 0, button);
        Frame(16);
        TheInput = {};
    }
    SFloorSelectResult Result() {
        SFloorSelectResult result;
        EXPECT_EQ(FloorSelectGetResult(slot, result), S_OK);
        return result;
    }
};

}  // namespace

TEST_F(FloorSelect, OffersEachFifthFloorUpToTheHighest) {
    struct Case {
        SFloorSelect choice;
        std::vector<std::int32_t> upwards;
    };
    const Case cases[] = {{{.highestFloor = 5}, {1, 1}},
                          {{.highestFloor = 21}, {6, 11, 16, 21, 21}},
                          {{.highestFloor = 120, .warpPoints = {3, 40, 77}}, {40, 77, 77}},
                          {{.highestFloor = 120, .warpPoints = {40}}, {40}}};
    for (const Case& test : cases) {
        Open(test.choice);
        const std::int32_t first = Result().floor;
        for (const std::int32_t floor : test.upwards) {
            Press(Button::Up);
            EXPECT_EQ(Result().floor, floor);
        }
        for (std::size_t step = 0; step < test.upwards.size(); ++step) {
            Press(Button::Down);
        }
        EXPECT_EQ(Result().floor, first);
        TaskKill(slot);
        Frame(16);
    }
}

TEST_F(FloorSelect, EndsWithAnAnswerAndOpensAgain) {
    Open({.highestFloor = 30});
    Press(Button::Up);
    Press(Button::Cancel);
    EXPECT_TRUE(Result().isDone);
    EXPECT_FALSE(Result().isAccepted);
    Open({.highestFloor = 30});
    EXPECT_FALSE(Result().isDone);
    Press(Button::Confirm);
    EXPECT_TRUE(Result().isDone && Result().isAccepted);
    EXPECT_EQ(Result().floor, 6) << "as the player left it";
}

TEST_F(FloorSelect, SometimesThereIsNoWayBack) {
    Open({.highestFloor = 30, .mustGo = true});
    Press(Button::Cancel);
    EXPECT_FALSE(Result().isDone);
    Press(Button::Right | Button::Confirm);
    EXPECT_TRUE(Result().isDone && Result().isAccepted) << "the other button keeps the focus";
}
