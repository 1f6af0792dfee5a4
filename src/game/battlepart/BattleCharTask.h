// The animation of one character on the stage.
#pragma once

#include "battlecommon/BattleTask.h"

enum class BattleLayer : std::uint8_t;

HRESULT TMake_BattleCharTask(CTaskInfo& parent, BattleSlot slot, CBattleChar& character);
void TCtrlChild_BattleChar_Play(CTaskInfo* task);
void TCtrlChild_BattleChar_End(CTaskInfo* task);
CBattleChar* TCtrlChild_BattleChar_GetChar(CTaskInfo* task);
/// Its main layer doesn't move: it is empty, waits to be played, or holds the last picture of a clip.
bool TCtrlChild_BattleChar_IsIdle(CTaskInfo* task);
/// The same, but false while it holds a picture with further clips behind it.
bool TCtrlChild_BattleChar_IsMainLayerDone(CTaskInfo* task);
/// One of its layers still has something to show.
bool TCtrlChild_BattleChar_IsBusy(CTaskInfo* task);
bool TCtrlChild_BattleChar_IsLooping(CTaskInfo* task);
bool TCtrlChild_BattleChar_AreClipsLoaded(CTaskInfo* task, HRESULT& failure);
void TCtrlChild_BattleChar_StopEso(CTaskInfo* task);
// They return what NextClip and RestartNextClip do (BattleClips.h), and S_FALSE without a task.
HRESULT TCtrlChild_BattleChar_NextClip(CTaskInfo* task);
HRESULT TCtrlChild_BattleChar_RestartClip(CTaskInfo* task);
void TCtrlChild_BattleChar_SetLayerPaused(CTaskInfo* task, bool pause, BattleLayer layer);
/// Whether the last step came to BattleClipEvent::Stop. True only once.
bool TCtrlChild_BattleChar_GetEventFlag(CTaskInfo* task);
void TCtrlChild_BattleChar_PostCameraEvents(CTaskInfo* task);
