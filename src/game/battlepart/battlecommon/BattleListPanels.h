// The panels in which the lists of the command selection lie: of skills, and of those whom a skill can reach.
#pragma once

#include "battlecommon/BattleChar.h"
#include "battlecommon/BattleScrollList.h"

/// `skill` is the one under the cursor, which is described beside the list. Null for none.
HRESULT BattleDrawSkillList(CBattleScrollList& list, const CBattleChar& character, const CCharSkillData* skill);
HRESULT BattleDrawTargetList(CBattleScrollList& list);
