// What can follow a battle, apart from stagings.
#pragma once

#include "DungeonCockpit.h"

/// The party was beaten: it loses its unidentified items, and the cockpit gets the picture of the defeat.
HRESULT AllDead(CDungeonCockpit& cockpit);

/// Once per frame while a strong enemy is announced (`isHyper`). True when that is over.
bool HyperBattleCutin(SDungeonState& dungeon, CDungeonCockpit& cockpit);
