// Battles: whoever starts one fills its parameters, waits until it has ended, and reads the outcome there.
#pragma once

#include "tasksystem/TaskInfo.h"

class CBattleParam;

/// The parameters must outlive the battle.
HRESULT TMake_Battle(CTaskInfo& parent, TaskSlot& slot, CBattleParam& param);
bool BattleIsRunning(const CTaskInfo* battle);
/// After the battle, for the side of the enemies: they no longer exist. Those that fell count as beaten.
HRESULT BattleReleaseSideMembers(CBattleParam& param, std::int32_t side);
