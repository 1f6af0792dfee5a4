// The animation of one character on the stage.
#pragma once

#include "battlecommon/BattleTask.h"

enum class BattleLayer : std::uint8_t;

HRESULT TMake_BattleCharTask(CTaskInfo& parent, BattleSlot slot, CBattleChar& character);
void TCtrlChild_BattleChar_Play(CTaskInfo* task);
void TCtrlChild_BattleChar_End(CTaskInfo* task);
CBattleChar* TCtrlChild_BattleChar_GetChar(CTaskInfo* task);
bool TCtrlChild_BattleChar_IsIdle(CTaskInfo* task);
bool TCtrlChild_BattleChar_IsMainLayerDone(CTaskInfo* task);
bool TCtrlChild_BattleChar_IsBusy(CTaskInfo* task);
bool TCtrlChild_BattleChar_IsLooping(CTaskInfo* task);
bool TCtrlChild_BattleChar_AreClipsLoaded(CTaskInfo* task, HRESULT& failure);
void TCtrlChild_BattleChar_StopEso(CTaskInfo* task);
// S_FALSE also for one without an animation.
HRESULT TCtrlChild_BattleChar_NextClip(CTaskInfo* task);
HRESULT TCtrlChild_BattleChar_RestartClip(CTaskInfo* task);
void TCtrlChild_BattleChar_SetLayerPaused(CTaskInfo* task, bool pause, BattleLayer layer);
/// Its clip asked to stop. Asking forgets it.
bool TCtrlChild_BattleChar_GetEventFlag(CTaskInfo* task);
void TCtrlChild_BattleChar_PostCameraEvents(CTaskInfo* task);
