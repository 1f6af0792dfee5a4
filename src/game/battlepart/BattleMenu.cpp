#include "BattleMenu.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleMenuTask(CTaskInfo& /*parent*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleMenu_NextProcess(bool /*close*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleMenu_CommandNextProcess(bool /*close*/) {
    return S_OK;
}

void TCtrlChild_BattleMenu_End() {}

bool TCtrlChild_BattleMenu_IsClosed() {
    return true;
}
