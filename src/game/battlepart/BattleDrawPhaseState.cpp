#include "BattleDrawPhaseState.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleDrawPhaseState(CTaskInfo& /*parent*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattlePhaseState_Show(bool /*show*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattlePhaseState_SetState(std::int32_t /*state*/) {
    return S_OK;
}

HRESULT TMake_BattleDrawPosChange(CTaskInfo& /*parent*/, std::int32_t /*side*/, std::int32_t /*slot1*/,
                                  std::int32_t /*slot2*/) {
    return S_OK;
}
