// Planes that cover the whole picture with one colour: one behind the characters, one before them, one before
// everything but the banners and the question who reacts.
#pragma once

#include <functional>

#include "battlecommon/BattleTask.h"

enum class PlaneState : std::uint8_t { Covered = 0, Clear = 1 };
inline constexpr std::uint32_t OpaqueBlack = 0xFF000000;

HRESULT TMake_BattlePlaneFilter(CTaskInfo& parent, BattleSlot plane);
HRESULT TCtrlChild_BattlePlaneFilter_Fade(BattleSlot plane, std::uint32_t milliseconds, PlaneState target,
                                          std::uint32_t argb = OpaqueBlack);
/// Cell by cell.
HRESULT TCtrlChild_BattlePlaneFilter_FadeTo(BattleSlot plane, std::uint32_t milliseconds, PlaneState target,
                                            std::uint32_t argb = OpaqueBlack);
HRESULT TCtrlChild_BattlePlaneFilter_Set(BattleSlot plane, PlaneState target, std::uint32_t argb = OpaqueBlack);
void TCtrlChild_BattlePlaneFilter_Finish(BattleSlot plane);
HRESULT TCtrlChild_BattlePlaneFilter_WipeLeft(BattleSlot plane, std::uint32_t milliseconds, PlaneState target);
HRESULT TCtrlChild_BattlePlaneFilter_WipeRight(BattleSlot plane, std::uint32_t milliseconds, PlaneState target);
HRESULT TCtrlChild_BattlePlaneFilter_SlideBars(BattleSlot plane, std::uint32_t milliseconds, PlaneState target,
                                               std::uint32_t argb = OpaqueBlack);
/// The state that it has, or is changing to.
PlaneState TCtrlChild_BattlePlaneFilter_GetState(BattleSlot plane);
bool TCtrlChild_BattlePlaneFilter_IsIdle(BattleSlot plane);
void TCtrlChild_BattlePlaneFilter_End(BattleSlot plane);
/// All planes rest. The player can cut them short.
bool BattleAreFadesDone();
/// A step: once all planes rest, the stored next step follows.
STaskResult BattleWaitFadeStep(CTaskInfo& task);

/// Clears the planes behind the frontmost one that covers the picture, so that nothing hides what it will reveal.
void BattleFadeFillAll();
/// Does the same, and then calls `fade` for that frontmost plane. Nothing happens when none covers the picture.
HRESULT BattleFadeCall(const std::function<HRESULT(BattleSlot plane)>& fade);
