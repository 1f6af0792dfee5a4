// The choice of skills, items and targets, opened by the command menu.
#pragma once

#include "battlecommon/BattleTask.h"

/// `result`: 0 when everybody has an order, 1 when the player went back to the command menu.
HRESULT TMake_BattleMenuCommandSelect(CTaskInfo& parent, TaskSlot& slot, std::int32_t side, std::int32_t& result);
HRESULT TCtrlChild_BattleMenuCommandSelect_NextProcess(CTaskInfo* task, bool end);
bool TCtrlChild_BattleMenuCommandSelect_IsClosed(CTaskInfo* task);
