// What the commands for effects, transitions and fades have in common: where an effect is drawn, whether it is started
// at all, and how the command waits for it.
#pragma once

#include <cstdint>

#include "AdvWork.h"
#include "EffectTask.h"
#include "scenariocontrol/ScriptCall.h"

namespace DrawPriority {
inline constexpr std::uint32_t StageTransition = 0x6002710;  ///< Above the stage, below the message window.
}

/// Layers as commands count them, 0 to 4, and the order within the layer.
std::uint32_t GetEffectPriority(std::int32_t layer, std::int32_t order = 0);
SEffectPlace GetEffectPlace(CTWork_Adventure& adventure, AdvTask effect, std::int32_t layer = 0,
                            std::int32_t order = 0);

/// Milliseconds, at most 30000; what lies below 0 counts as very long.
std::uint32_t GetEffectTime(std::int32_t milliseconds);

/// Effects that end by themselves are passed over while the player skips, or when he has switched them off.
bool ArePassingEffectsShown();

/// The command ends with the effect. The player may cut that short.
HRESULT WaitForEffect(ScriptCall& call, CTWork_Adventure& adventure, AdvTask effect);
