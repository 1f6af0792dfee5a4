// The end of a skill: the character speaks while the others stand still. The slot is empty afterwards.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleDrawConclusion(CTaskInfo& parent, CBattleChar& character);
