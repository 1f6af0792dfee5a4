#include "BattleInfoDraw.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleInfoDraw(CTaskInfo& /*parent*/, BattleSlot /*slot*/, const SBattleInfo& /*info*/) {
    return S_OK;
}

void TCtrlChild_BattleInfo_Close(BattleSlot /*slot*/, bool /*animate*/) {}
