#include "CockpitObject.h"

#include <algorithm>

#include "VGSSVTexture.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"

void SCockpitObject::ShowWhole(const CVGSSVTexture& picture) {
    texture = &picture;
    const CVTexture* const image = picture.GetVTexture();
    const auto edge = image ? static_cast<std::int32_t>(image->GetEdge()) : 0;
    source = {0, 0, edge, edge};
}

HRESULT SCockpitObject::Draw() const {
    if (!texture) {
        return LogFail(E_INVALIDARG);
    }
    IDirect3DDevice9* const device = TheGraphics.GetDevice();
    if (!isVisible || !device || !texture->GetTexture()) {
        return S_FALSE;
    }
    device->SetSamplerState(0, D3DSAMP_ADDRESSU, address);
    device->SetSamplerState(0, D3DSAMP_ADDRESSV, address);
    return GsDrawTexture(TheGraphics, std::nullopt, position.x, position.y, texture->GetVTexture(), source, transform,
                         color, alpha, blend);
}

HRESULT DrawObjects(std::span<const SCockpitObject> objects) {
    for (const SCockpitObject& object : objects) {
        TRY(object.Draw());
    }
    return S_OK;
}

void ShowObjects(std::span<SCockpitObject> objects, bool visible) {
    for (SCockpitObject& object : objects) {
        object.isVisible = visible;
    }
}
