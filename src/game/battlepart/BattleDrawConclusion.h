// The end of a skill: the character's label "ConclusionESO" may show a cut-in, while all who fight stand still. It has
// ended once BattleSlot::Conclusion is empty.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleDrawConclusion(CTaskInfo& parent, CBattleChar& character);
