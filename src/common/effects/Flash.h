// A colour that flashes over the whole screen.
#pragma once

#include <cstdint>

#include "EffectTask.h"
#include "base/Color.h"
#include "directgraphics/BlendFunc.h"

struct SFlash {
    COLORREF color = White;
    std::uint32_t maxAlpha = 255;
    std::uint32_t blend = GsBlendNormal;
    // Milliseconds. A flash that doesn't rise is seen at least for a moment.
    std::uint32_t rise = 0;
    std::uint32_t hold = 0;
    std::uint32_t fall = 0;
    std::uint32_t repetitions = 1;  ///< At least 1.
};

HRESULT FlashStart(const SEffectPlace& place, const SFlash& flash);
