// At which point of an action the battle is; and who changes places.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleDrawPhaseState(CTaskInfo& parent);
HRESULT TCtrlChild_BattlePhaseState_Show(bool show);
/// 0 to 6; -1 for none.
HRESULT TCtrlChild_BattlePhaseState_SetState(std::int32_t state);
/// After the change.
HRESULT TMake_BattleDrawPosChange(CTaskInfo& parent, std::int32_t side, std::int32_t slot1, std::int32_t slot2);
