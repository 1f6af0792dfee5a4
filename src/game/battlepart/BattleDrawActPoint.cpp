#include "BattleDrawActPoint.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_ActPointName(CTaskInfo& /*parent*/, std::int32_t /*side*/, POINT /*offset*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleActPoint_SetLayout(std::int32_t /*side*/, POINT /*offset*/, std::int32_t /*layout*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleActPoint_Show(std::int32_t /*side*/, bool /*show*/, bool /*animate*/) {
    return S_OK;
}

void TCtrlChild_BattleActPoint_End(std::int32_t /*side*/) {}

HRESULT TCtrlChild_BattleActPoint_Reserve(std::int32_t /*side*/, const CBattleChar& /*character*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleActPoint_Play(std::int32_t /*side*/, const CBattleChar& /*character*/, bool /*slow*/) {
    return S_OK;
}
