// Battles: whoever starts one fills its parameters, waits until it has ended, and reads the outcome there.
#pragma once

#include "tasksystem/TaskInfo.h"

class CBattleParam;

/// The parameters must outlive the battle.
HRESULT TMake_Battle(CTaskInfo& parent, TaskSlot& slot, CBattleParam& param);
bool BattleIsRunning(const CTaskInfo* battle);
