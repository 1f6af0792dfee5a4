#include "BattlePlaneFilter.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattlePlaneFilter(CTaskInfo& /*parent*/, BattleSlot /*plane*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattlePlaneFilter_Fade(BattleSlot /*plane*/, std::uint32_t /*milliseconds*/, PlaneState /*target*/,
                                          std::uint32_t /*argb*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattlePlaneFilter_FadeTo(BattleSlot /*plane*/, std::uint32_t /*milliseconds*/, PlaneState /*target*/,
                                            std::uint32_t /*argb*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattlePlaneFilter_Set(BattleSlot /*plane*/, PlaneState /*target*/, std::uint32_t /*argb*/) {
    return S_OK;
}

void TCtrlChild_BattlePlaneFilter_Finish(BattleSlot /*plane*/) {}

HRESULT TCtrlChild_BattlePlaneFilter_WipeLeft(BattleSlot /*plane*/, std::uint32_t /*milliseconds*/,
                                              PlaneState /*target*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattlePlaneFilter_WipeRight(BattleSlot /*plane*/, std::uint32_t /*milliseconds*/,
                                               PlaneState /*target*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattlePlaneFilter_SlideBars(BattleSlot /*plane*/, std::uint32_t /*milliseconds*/,
                                               PlaneState /*target*/, std::uint32_t /*argb*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattlePlaneFilter_Slide(BattleSlot /*plane*/, std::uint32_t /*milliseconds*/, PlaneState /*target*/,
                                           std::uint32_t /*argb*/) {
    return S_OK;
}

PlaneState TCtrlChild_BattlePlaneFilter_GetState(BattleSlot /*plane*/) {
    return PlaneState::Clear;
}

bool TCtrlChild_BattlePlaneFilter_IsIdle(BattleSlot /*plane*/) {
    return true;
}

void TCtrlChild_BattlePlaneFilter_End(BattleSlot /*plane*/) {}

STaskResult BattleWaitFadeStep(CTaskInfo& task) {
    task.SetStep(nullptr);
    return TaskResult_Yield;
}
