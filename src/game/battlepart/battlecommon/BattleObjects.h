#pragma once

#include <set>

#include "battlecommon/BattleCtrl.h"
#include "battlecommon/BattleDraw.h"
#include "battlecommon/BattleWindow.h"

/// What all tasks of a battle share. It holds textures and scripts, so it goes with the battle.
struct SBattleObjects {
    CBattleCtrl ctrl;
    CBattleImages images;
    CAdvTextInfoPack text;
    /// Files and layers of animations that couldn't be loaded. Nobody tries again, so the log tells of each only once.
    std::set<std::pair<std::u16string, std::u16string>> missingClips;
};
/// Null outside of a battle.
SBattleObjects* FindBattleObjects();
void CreateBattleObjects();  ///< Those that are there already stay.
void ReleaseBattleObjects();
