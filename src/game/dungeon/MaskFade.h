// Covers the screen with a colour or lets it come back, through a picture that says which places go first.
#pragma once

#include <cstdint>

#include "EffectTask.h"
#include "base/Color.h"

namespace FadeMask {
inline constexpr std::int32_t Stairs = 6, Spring = 20, Battle = 25, FloorStart = 35, ItemUsed = 57;
}

struct SMaskFade {
    std::uint32_t duration = 500;          ///< In milliseconds, at most 30000. 0: the first frame shows the end.
    std::int32_t mask = FadeMask::Stairs;  ///< 1 to 77.
    bool reveal = false;                   ///< From the colour to the screen.
    COLORREF color = White;
};

/// The colour stays when its time is over, until the owner of the slot ends the fade. Without its mask the whole screen
/// fades at once.
HRESULT MaskFadeStart(const SEffectPlace& place, const SMaskFade& fade);
/// While its time runs; also when it is paused. False without a fade.
bool MaskFadeIsRunning(const CTaskInfo* task);
/// S_FALSE without a task.
HRESULT MaskFadeSetPause(CTaskInfo* task, bool pause);
