#include "BattlePartyEso.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleCharESODraw(CTaskInfo& /*parent*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleCharESO_Play(std::u16string_view /*file*/, std::u16string_view /*layer*/,
                                      std::u16string_view /*from*/, std::u16string_view /*to*/) {
    return S_OK;
}

bool TCtrlChild_BattleCharESO_IsIdle() {
    return true;
}

void TCtrlChild_BattleCharESO_Stop() {}

HRESULT TCtrlChild_BattleCharESO_Reset() {
    return S_OK;
}

void TCtrlChild_BattleCharESO_End() {}

HRESULT TMake_BattleDrawPartyESO(CTaskInfo& /*parent*/, std::int32_t /*side*/) {
    return S_OK;
}

bool TCtrlChild_BattlePartyESO_IsReady() {
    return true;
}

void TCtrlChild_BattlePartyESO_Refresh() {}
