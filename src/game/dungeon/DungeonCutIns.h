// What follows a battle beside its stagings.
#pragma once

#include "DungeonCockpit.h"

/// The party was beaten: what it has found is lost, and the cockpit has the picture of it.
HRESULT AllDead(CDungeonCockpit& cockpit);

/// Once per frame while a strong enemy is announced (`isHyper`). True when that is over.
bool HyperBattleCutin(SDungeonState& dungeon, CDungeonCockpit& cockpit);
