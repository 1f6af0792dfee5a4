// Which side acts when, and when a battle is decided.
#pragma once

#include "battlecommon/BattleParam.h"

class CBattleCtrl;

struct SBattlePhase {
    std::int32_t side = -1;  ///< -1: the turn ends.
    BattleInitiative initiative{};
    bool operator==(const SBattlePhase&) const = default;
};
/// What follows the phase of that side, or with -1 the start of a turn.
SBattlePhase BattleNextPhase(BattleInitiative initiative, std::int32_t side);

enum class BattleVerdict : std::uint8_t { GoesOn, Victory, Defeat, Draw };
BattleVerdict BattleVictoryCheck(const CBattleCtrl& ctrl, std::int32_t mode);
