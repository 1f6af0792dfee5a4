// Fights of the sample that the computer plays with itself.
#include "SampleData.h"
#include "StagedBattle.h"

namespace {

using SampleBattle = SampleData;

TEST_F(SampleBattle, TheComputerFightsItself) {
    constexpr int mostFrames = 3000;
    StagedBattle battle;
    TheInput.AddButtons(Button::FastForward, 0, 0, 0);
    ASSERT_EQ(battle.Start(u"The Drowned Watch", u"Low Tide"), S_OK);
    int frames = 0;
    while (battle.Frame(100) && frames < mostFrames) {
        ++frames;
    }
    TheInput = {};
    EXPECT_LT(frames, mostFrames);
    EXPECT_EQ(battle.param.result, BattleResult::Victory);
    EXPECT_GT(battle.param.phaseCount, 1u);
}

}  // namespace
