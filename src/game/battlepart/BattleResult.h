// The screen with what the player has won. It is over once BattleSlot::Result is empty.
#pragma once

#include "battlecommon/BattleTask.h"

class CBattleParam;

HRESULT TMake_BattleResult(CTaskInfo& parent, CBattleParam& param);
