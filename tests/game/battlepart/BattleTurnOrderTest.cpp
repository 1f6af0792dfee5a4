#include "BattleTurnOrder.h"

#include <gtest/gtest.h>

#include <string>

namespace {

/// Sides in the order in which they act in the first two turns; "." ends a turn.
std::string TwoTurns(BattleInitiative initiative) {
    std::string order;
    std::int32_t side = -1;
    for (int turns = 0; turns < 2;) {
        const SBattlePhase phase = BattleNextPhase(initiative, side);
        side = phase.side;
        initiative = phase.initiative;
        order += side < 0 ? "." : std::to_string(side);
        turns += side < 0 ? 1 : 0;
    }
    return order;
}

TEST(BattleTurnOrder, FollowsTheInitiative) {
    EXPECT_EQ(TwoTurns(BattleInitiative::Player), "01.01.");
    EXPECT_EQ(TwoTurns(BattleInitiative::Enemy), "10.10.");
    EXPECT_EQ(TwoTurns(BattleInitiative::PlayerAlone), "0.01.");
    EXPECT_EQ(TwoTurns(BattleInitiative::EnemyAlone), "1.10.");
}

}  // namespace
