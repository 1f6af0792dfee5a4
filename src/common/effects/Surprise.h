// For a moment copies of the screen swell out of it and shrink again, on request under a colour.
#pragma once

#include <cstdint>

#include "EffectTask.h"
#include "base/Color.h"
#include "directgraphics/BlendFunc.h"

struct SSurprise {
    std::uint32_t duration = 0;  ///< Milliseconds, at most 32767.
    float zoomStepX = 0;         ///< By how much each copy is larger than the one before, at the peak.
    float zoomStepY = 0;
    std::uint32_t copyAlpha = 0;  ///< Each copy is fainter than the one before.
    std::uint32_t copyBlend = GsBlendNormal;
    std::uint32_t extraCopies = 0;  ///< At most 16.
    COLORREF overlayColor = Black;
    std::uint32_t overlayAlpha = 0;  ///< At the peak, if copyAlpha is 255; a smaller one weakens the colour, too.
    std::uint32_t overlayBlend = GsBlendNormal;
};

HRESULT SurpriseStart(const SEffectPlace& place, const SSurprise& surprise);
