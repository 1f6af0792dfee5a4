#include "ApsBattle.h"

#include "AdvWork.h"
#include "partylist/EnemyParty.h"
#include "partylist/StdPartyInfo.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioVariables.h"

namespace {

struct CTevWork_Battle final : IScriptCommandWork {
    explicit CTevWork_Battle(std::int32_t& variable) : audience(variable) {}
    std::int32_t& audience;
};

HRESULT WaitForBattle(ScriptCall& call) {
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetOwner(adventure));
    if (adventure->IsBusy()) {
        return S_OK;
    }
    CTevWork_Battle* item = nullptr;
    TRY(call.GetPending(item));
    const CBattleParam& outcome = adventure->GetBattle();
    item->audience = outcome.approval;
    TRY(ScenarioSetResult(static_cast<std::int32_t>(outcome.result)));
    TRY(call.Next());
    if (outcome.result == BattleResult::Victory) {
        adventure->KeepGame();  // nobody has to win it twice, whatever the story shows next
    }
    return S_OK;
}

HRESULT StartFight(ScriptCall& call, CTWork_Adventure& adventure, const SBattleStart& start, std::int32_t& audience) {
    SetSkipState(false);
    ClearSkipAuto();
    if (adventure.record.dungeonActive) {
        call.ReportMistake(Here(), u"the dungeon has battles of its own");
        return call.Next();
    }
    if (!FindAdvPartyAppearance(start.enemies)) {
        call.ReportMistake(Here(), u"敵族群 \"%s\" は存在していません。", start.enemies);
        return call.Next();
    }
    if (TheStdParty.IsEmpty()) {
        call.ReportMistake(Here(), u"nobody is in the party");
        return call.Next();
    }
    if (Failed(adventure.StartBattle(start))) {
        call.ReportMistake(Here(), u"mode, initiative, field, partner or enemies can't be had: there is no battle");
        return call.Next();
    }
    return call.Wait(std::make_unique<CTevWork_Battle>(audience), WaitForBattle);
}

HRESULT FightWithPartner(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t mode, std::int32_t phaseLimit,
                         std::int32_t initiative, std::int32_t field, std::int32_t audienceMin,
                         std::int32_t audienceMax, std::int32_t audienceTotal, std::int32_t share1, std::int32_t share2,
                         std::int32_t share3, std::int32_t share4, const std::u16string& enemies,
                         std::int32_t enemyScript, std::int32_t& audience, std::int32_t victoryThreshold,
                         std::int32_t partner, bool partnerMode) {
    SBattleStart start;
    start.mode = mode;
    start.phaseLimit = phaseLimit;
    start.initiative = initiative;
    start.field = field;
    start.audienceMin = static_cast<std::int16_t>(audienceMin);
    start.audienceMax = static_cast<std::int16_t>(audienceMax);
    start.audienceTotal = static_cast<std::int16_t>(audienceTotal);
    start.shares = {static_cast<std::int16_t>(share1), static_cast<std::int16_t>(share2),
                    static_cast<std::int16_t>(share3), static_cast<std::int16_t>(share4)};
    start.enemies = enemies;
    start.enemyScript = enemyScript;
    start.approval = audience;
    start.victoryThreshold = victoryThreshold;
    start.partner = partner;
    start.partnerMode = partnerMode;
    return StartFight(call, adventure, start, audience);
}

HRESULT Fight(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t mode, std::int32_t phaseLimit,
              std::int32_t initiative, std::int32_t field, std::int32_t audienceMin, std::int32_t audienceMax,
              std::int32_t audienceTotal, std::int32_t share1, std::int32_t share2, std::int32_t share3,
              std::int32_t share4, const std::u16string& enemies, std::int32_t enemyScript, std::int32_t& audience,
              std::int32_t victoryThreshold) {
    constexpr std::int32_t alone = -1;
    return FightWithPartner(call, adventure, mode, phaseLimit, initiative, field, audienceMin, audienceMax,
                            audienceTotal, share1, share2, share3, share4, enemies, enemyScript, audience,
                            victoryThreshold, alone, false);
}

constexpr ScriptCommand Commands[] = {
    Command<Fight>(259, "battle"),
    Command<FightWithPartner>(431, "battle-with-partner"),
};

}  // namespace

std::span<const ScriptCommand> ApsBattleCommands() {
    return Commands;
}
