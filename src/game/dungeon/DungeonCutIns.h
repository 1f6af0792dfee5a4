// What follows a battle beside its stagings.
#pragma once

#include "DungeonCockpit.h"

/// The party was beaten: what it has found is lost, and the cockpit has the picture of it.
HRESULT AllDead(CDungeonCockpit& cockpit);

/// Once per frame while another battle is to follow at once (`isHyper`).
enum class HyperBattleNext : std::uint8_t { Wait, Walk, Stairs };
HyperBattleNext HyperBattleCutin(SDungeonState& dungeon, CDungeonCockpit& cockpit);
