// The stage: the field behind those who fight, and the camera that looks at it.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleBGTask(CTaskInfo& parent);
/// It has loaded.
bool TCtrlChild_BattleBG_IsReady();
HRESULT TCtrlChild_BattleBG_Start();
bool TCtrlChild_BattleBG_IsDrawing();
/// Scene 0 is `fieldName` of CBattleParam, scene 1 `fieldSubName`. One that doesn't exist changes nothing.
HRESULT TCtrlChild_BattleBG_ChangeScene(std::uint32_t scene, bool animate);
std::uint32_t TCtrlChild_BattleBG_GetScene();
void TCtrlChild_BattleBG_SetCamera(const D3DVECTOR& eye, const D3DVECTOR& at);
void TCtrlChild_BattleBG_SetCameraAngle(float degrees);
void TCtrlChild_BattleBG_AddScroll(std::int32_t delta);
void TCtrlChild_BattleBG_ResetScroll();
/// Also resets the animations' camera, which this one follows.
void TCtrlChild_BattleBG_ResetCamera();
void TCtrlChild_BattleBG_End();
