#include "battlecommon/BattleCtrl.h"

#include "RulesBattle.h"

TEST(BattleCtrl, EndsEveryBattleTheSameWayAgain) {
    JoinDataCharSaveParts();
    CBattleCtrl used;
    for (std::uint32_t seed = 1; seed <= 60; ++seed) {
        SCOPED_TRACE(seed);
        CBattleCtrl fresh;
        const CRulesBattle::SOutcome first = CRulesBattle(seed).Play(fresh);
        EXPECT_TRUE(first.isSound);
        EXPECT_EQ(CRulesBattle(seed).Play(used), first);
    }
}
