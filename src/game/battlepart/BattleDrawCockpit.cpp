#include "BattleDrawCockpit.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BtlDrawCockpit(CTaskInfo& /*parent*/, std::int32_t /*side*/, bool /*single*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleCockpit_SetFrontSlot(std::int32_t /*side*/, std::int32_t /*slot*/, bool /*animate*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleCockpit_ShowBackyard(std::int32_t /*side*/, bool /*show*/, bool /*animate*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleCockpit_Show(std::int32_t /*side*/, bool /*show*/, bool /*animate*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleCockpit_AnimateSub(std::int32_t /*side*/, std::int32_t /*slot*/, std::int32_t /*amount*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleCockpit_AnimateHp(std::int32_t /*side*/, std::int32_t /*slot*/, std::int32_t /*amount*/) {
    return S_OK;
}

void TCtrlChild_BattleCockpit_Refresh(std::int32_t /*side*/) {}

void TCtrlChild_BattleCockpit_End(std::int32_t /*side*/) {}
