#include "ApsBattle.h"

#include "GameParts.h"
#include "partylist/EnemyParty.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioVariables.h"

namespace {

/// The story goes on as if the battle were won.
HRESULT PassOver(ScriptCall& call, const std::u16string& enemies) {
    SetSkipState(false);
    ClearSkipAuto();
    if (!FindAdvPartyAppearance(enemies)) {
        call.ReportMistake(Here(), u"敵族群 \"%s\" は存在していません。", enemies);
        return call.Next();
    }
    MayFail(PartIsMissing(u"battle"));
    TRY(ScenarioSetResult(0));
    return call.Next();
}

HRESULT Fight(ScriptCall& call, std::int32_t /*mode*/, std::int32_t /*phaseLimit*/, std::int32_t /*initiative*/,
              std::int32_t /*field*/, std::int32_t /*audienceMin*/, std::int32_t /*audienceMax*/,
              std::int32_t /*audienceTotal*/, std::int32_t /*share1*/, std::int32_t /*share2*/, std::int32_t /*share3*/,
              std::int32_t /*share4*/, const std::u16string& enemies, std::int32_t /*enemyScript*/,
              std::int32_t& /*audience*/, std::int32_t /*victoryThreshold*/) {
    return PassOver(call, enemies);
}

HRESULT FightWithPartner(ScriptCall& call, std::int32_t /*mode*/, std::int32_t /*phaseLimit*/,
                         std::int32_t /*initiative*/, std::int32_t /*field*/, std::int32_t /*audienceMin*/,
                         std::int32_t /*audienceMax*/, std::int32_t /*audienceTotal*/, std::int32_t /*share1*/,
                         std::int32_t /*share2*/, std::int32_t /*share3*/, std::int32_t /*share4*/,
                         const std::u16string& enemies, std::int32_t /*enemyScript*/, std::int32_t& /*audience*/,
                         std::int32_t /*victoryThreshold*/, std::int32_t /*partner*/, bool /*partnerMode*/) {
    return PassOver(call, enemies);
}

constexpr ScriptCommand Commands[] = {
    Command<Fight>(259, "battle"),
    Command<FightWithPartner>(431, "battle-with-partner"),
};

}  // namespace

std::span<const ScriptCommand> ApsBattleCommands() {
    return Commands;
}
