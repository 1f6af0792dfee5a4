#pragma once

#include "battlecommon/BattleCtrl.h"
#include "battlecommon/BattleDraw.h"
#include "battlecommon/BattleWindow.h"

/// What all tasks of a battle share. It holds textures and scripts, so it goes with the battle.
struct SBattleObjects {
    CBattleCtrl ctrl;
    CBattleImages images;
    CAdvTextInfoPack text;
};
/// Null outside of a battle.
SBattleObjects* FindBattleObjects();
void CreateBattleObjects();  ///< Those that are there already stay.
void ReleaseBattleObjects();
