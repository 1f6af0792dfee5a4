// What the player has won. The slot is empty afterwards.
#pragma once

#include "battlecommon/BattleTask.h"

class CBattleParam;

HRESULT TMake_BattleResult(CTaskInfo& parent, CBattleParam& param);
