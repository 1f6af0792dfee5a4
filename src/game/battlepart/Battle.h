// Battles: whoever starts one fills its parameters, and reads the outcome from them once it has ended.
#pragma once

#include "tasksystem/TaskInfo.h"

class CBattleParam;

/// The parameters must outlive the battle.
HRESULT TMake_Battle(CTaskInfo& parent, TaskSlot& slot, CBattleParam& param);
bool BattleIsRunning(const CTaskInfo* battle);
/// After the battle, for the enemies' side: deletes its characters. Those without HP count as defeated.
HRESULT BattleReleaseSideMembers(CBattleParam& param, std::int32_t side);
