#include "BattleBG.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleBGTask(CTaskInfo& /*parent*/) {
    return S_OK;
}

bool TCtrlChild_BattleBG_IsReady() {
    return true;
}

HRESULT TCtrlChild_BattleBG_Start() {
    return S_OK;
}

bool TCtrlChild_BattleBG_IsDrawing() {
    return true;
}

HRESULT TCtrlChild_BattleBG_ChangeScene(std::uint32_t /*scene*/, bool /*animate*/) {
    return S_OK;
}

std::uint32_t TCtrlChild_BattleBG_GetScene() {
    return 0;
}

void TCtrlChild_BattleBG_SetCamera(const D3DVECTOR& /*eye*/, const D3DVECTOR& /*at*/) {}

void TCtrlChild_BattleBG_SetCameraAngle(float /*degrees*/) {}

void TCtrlChild_BattleBG_AddScroll(std::int32_t /*delta*/) {}

void TCtrlChild_BattleBG_ResetScroll() {}

void TCtrlChild_BattleBG_ResetCamera() {}

void TCtrlChild_BattleBG_End() {}
