#include "BattleBench.h"

#include <cstdio>

#include "AppFolders.h"
#include "Bench.h"
#include "BenchScreen.h"
#include "Counters.h"
#include "GameTables.h"
#include "RulesBattle.h"
#include "SaveParts.h"
#include "StagedBattle.h"
#include "TableBench.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioVariables.h"

std::string MeasureBattleRules() {
    constexpr std::uint32_t battles = 3000;
    JoinDataCharSaveParts();
    CBattleCtrl ctrl;
    std::uint32_t invalid = 0;
    std::int32_t turns = 0;
    const double seconds = BestOf(1, [&] {
        for (std::uint32_t seed = 1; seed <= battles; ++seed) {
            const CRulesBattle::SOutcome outcome = CRulesBattle(seed).Play(ctrl);
            turns += outcome.turns;
            invalid += outcome.isValid ? 0 : 1;
        }
    });
    char line[96];
    std::snprintf(line, sizeof(line), "%.0f us, %u of %u battles went wrong", seconds * 1e6 / turns, invalid, battles);
    return line;
}

namespace {

/// At the command menu nothing happens, but those who fight breathe and the sea moves.
std::string MeasureWaitingBattle() {
    constexpr int opening = 300, frames = 200;
    StagedBattle battle;
    if (Failed(battle.Start(u"Low Tide", u"Ambush in the Reeds"))) {
        return "the battle doesn't start";
    }
    battle.param.sides[0].aiScript = 0;
    for (int frame = 0; frame < opening; ++frame) {
        battle.Frame(100);
    }
    std::size_t allocations = 0;
    double seconds = 1e30;
    for (int frame = 0; frame < frames; ++frame) {
        TheGraphics.Present();
        const std::size_t before = AllocationsSoFar();
        seconds = std::min(seconds, BestOf(1, [&] { battle.Frame(16); }));
        allocations += AllocationsSoFar() - before;
    }
    char line[96];
    std::snprintf(line, sizeof(line), "%.0f us a frame; %zu allocations in %d frames", seconds * 1e6, allocations,
                  frames);
    return line;
}

}  // namespace

std::string MeasureBattleFrame() {
    BenchScreen screen(TheGraphics);
    AppFolders().data = SampleDataFolder();
    JoinSaveParts();
    const bool isReady = screen.Open() && Succeeded(ScenarioVariablesInit()) && Succeeded(LoadDataChar()) &&
                         Succeeded(TheLocalSaveData().Initialize());
    const std::string result = isReady ? MeasureWaitingBattle() : "no drawing device, or no sample game";
    TheLocalSaveData().Reset();
    ReleaseDataChar();
    ScenarioVariablesRelease();
    TheGraphics.Release();
    AppFolders() = {};
    return result;
}
