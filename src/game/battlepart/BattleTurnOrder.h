// Which side acts when, and when a battle is decided.
#pragma once

#include "battlecommon/BattleParam.h"

class CBattleCtrl;

struct SBattlePhase {
    std::int32_t side = -1;         ///< -1: the turn ends.
    BattleInitiative initiative{};  ///< From then on. PlayerAlone and EnemyAlone hold for one turn.
    bool operator==(const SBattlePhase&) const = default;
};
/// The phase that follows that of `side`. With -1, the first one of a turn.
SBattlePhase BattleNextPhase(BattleInitiative initiative, std::int32_t side);

enum class BattleVerdict : std::uint8_t { GoesOn, Victory, Defeat, Draw };
/// When both sides have fallen, it is a draw in the modes 0 and 1, and a defeat in the others.
BattleVerdict BattleVictoryCheck(const CBattleCtrl& ctrl, std::int32_t mode);
