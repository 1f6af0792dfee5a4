// What keeps a character from using a skill or an item, as the player is told.
#pragma once

#include <string_view>

#include "battlecommon/BattleChar.h"

/// The first thing that is in the way. Nothing for a skill that can be used.
std::u16string_view BattleFindObstacle(const CBattleChar& character, const CCharSkillData& skill);
/// What others have already taken is no longer in the stock.
bool BattleCanUseItem(const CBattleChar& character, const CItemInfo& item);
