// Covers the screen with black or another colour, and uncovers it.
#pragma once

#include <cstdint>

#include "EffectTask.h"
#include "base/Color.h"
#include "directgraphics/BlendFunc.h"

struct SFade {
    std::uint32_t duration = 0;  ///< In milliseconds, at most 30000. 0: the first frame shows the end.
    COLORREF color = Black;
    bool reveal = false;  ///< From the colour to the screen.
    std::uint32_t blend = GsBlendNormal;
};

/// The colour stays when its time is over: a covered screen can be built anew, until the owner of the slot ends the
/// fade.
HRESULT FadeStart(const SEffectPlace& place, const SFade& fade);
/// Black at once, over nearly everything.
HRESULT FadeCoverBlack(TaskSlot& slot, CTaskInfo* parent);
/// While its time runs; also when it is paused. False without a fade.
bool FadeIsRunning(const CTaskInfo* task);
/// S_FALSE without a task.
HRESULT FadeSetPause(CTaskInfo* task, bool pause);
