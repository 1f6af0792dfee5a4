// The label that says which part of a turn runs, and the display of two who change places.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleDrawPhaseState(CTaskInfo& parent);
HRESULT TCtrlChild_BattlePhaseState_Show(bool show);
/// 0 to 4 as in BattleTiming, 5 for a hit, 6 for a reaction; -1 when no label follows.
HRESULT TCtrlChild_BattlePhaseState_SetState(std::int32_t state);
/// After the change: the slots in which the two stand now.
HRESULT TMake_BattleDrawPosChange(CTaskInfo& parent, std::int32_t side, std::int32_t slot1, std::int32_t slot2);
