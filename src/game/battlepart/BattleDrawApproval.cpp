#include "BattleDrawApproval.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BtlDrawApproval(CTaskInfo& /*parent*/, POINT /*position*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleApproval_SetPos(POINT /*position*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleApproval_Animate(std::int32_t /*from*/, std::int32_t /*to*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleApproval_Show(bool /*show*/, bool /*animate*/) {
    return S_OK;
}

void TCtrlChild_BattleApproval_End() {}

HRESULT TMake_BattleAudience(CTaskInfo& /*parent*/, POINT /*position*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleAudience_SetPos(POINT /*position*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleAudience_Animate(const AudienceShares& /*from*/, const AudienceShares& /*to*/,
                                          bool /*atOnce*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleAudience_Show(bool /*show*/, bool /*animate*/) {
    return S_OK;
}

void TCtrlChild_BattleAudience_End() {}
