#include "BattleStartString.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleStartString(CTaskInfo& /*parent*/) {
    return S_OK;
}

void TCtrlChild_BattleStartString_Play() {}

bool TCtrlChild_BattleStartString_IsActive() {
    return false;
}

HRESULT TMake_VictoryCondition(CTaskInfo& /*parent*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleVictoryCondition_Play() {
    return S_OK;
}
