// Many effects draw copies of the screen over it.
#pragma once

#include <cstdint>

#include "base/Result.h"

/// Copies what is drawn so far into TheScreenCopyTexture. Inside a scene.
HRESULT CopyScreen();

/// For an effect that honours the setting, whether the player wants to see it.
bool IsEffectShown(bool honoursSetting);

/// How copies fade the further away they are: `part`, from 0 to 1, says how far.
std::uint16_t GetCopyAlpha(std::uint32_t alpha, float part, float exponent);
