#include "BattleBench.h"

#include <cstdio>

#include "Bench.h"
#include "RulesBattle.h"

std::string MeasureBattleRules() {
    constexpr std::uint32_t battles = 3000;
    JoinDataCharSaveParts();
    CBattleCtrl ctrl;
    std::uint32_t unsound = 0;
    std::int32_t turns = 0;
    const double seconds = BestOf(1, [&] {
        for (std::uint32_t seed = 1; seed <= battles; ++seed) {
            const CRulesBattle::SOutcome outcome = CRulesBattle(seed).Play(ctrl);
            turns += outcome.turns;
            unsound += outcome.isSound ? 0 : 1;
        }
    });
    char line[96];
    std::snprintf(line, sizeof(line), "%.0f us, %u of %u battles went wrong", seconds * 1e6 / turns, unsound, battles);
    return line;
}
