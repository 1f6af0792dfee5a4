#include "ScreenCopies.h"

#include <cmath>

#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/ScreenCopy.h"
#include "systemoption/SystemInf.h"

HRESULT CopyScreen() {
    if (!TheScreenCopyTexture) {
        return LogFail(E_NOT_INITIALISED);
    }
    TRY(LogHr(TheGraphics.CaptureBackBufferToTexture(*TheScreenCopyTexture)));
    return S_OK;
}

bool IsEffectShown(bool honoursSetting) {
    return !honoursSetting || TheSystemInf.IsScreenEffectEnabled();
}

std::uint16_t GetCopyAlpha(std::uint32_t alpha, float part, float exponent) {
    const float lost = static_cast<float>(alpha) * std::pow(part, exponent);
    return static_cast<std::uint16_t>(alpha - static_cast<std::uint32_t>(lost));
}
