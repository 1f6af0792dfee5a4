#include "BattleCharTask.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleCharTask(CTaskInfo& /*parent*/, BattleSlot /*slot*/, CBattleChar& /*character*/) {
    return S_OK;
}

void TCtrlChild_BattleChar_Play(CTaskInfo* /*task*/) {}

void TCtrlChild_BattleChar_End(CTaskInfo* /*task*/) {}

CBattleChar* TCtrlChild_BattleChar_GetChar(CTaskInfo* /*task*/) {
    return nullptr;
}

bool TCtrlChild_BattleChar_IsIdle(CTaskInfo* /*task*/) {
    return true;
}

bool TCtrlChild_BattleChar_IsMainLayerDone(CTaskInfo* /*task*/) {
    return true;
}

bool TCtrlChild_BattleChar_IsBusy(CTaskInfo* /*task*/) {
    return false;
}

bool TCtrlChild_BattleChar_IsLooping(CTaskInfo* /*task*/) {
    return false;
}

bool TCtrlChild_BattleChar_AreClipsLoaded(CTaskInfo* /*task*/, HRESULT& failure) {
    failure = S_OK;
    return true;
}

void TCtrlChild_BattleChar_StopEso(CTaskInfo* /*task*/) {}

HRESULT TCtrlChild_BattleChar_NextClip(CTaskInfo* /*task*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleChar_RestartClip(CTaskInfo* /*task*/) {
    return S_OK;
}

void TCtrlChild_BattleChar_SetLayerPaused(CTaskInfo* /*task*/, bool /*pause*/, BattleLayer /*layer*/) {}

bool TCtrlChild_BattleChar_GetEventFlag(CTaskInfo* /*task*/) {
    return false;
}

void TCtrlChild_BattleChar_PostCameraEvents(CTaskInfo* /*task*/) {}
