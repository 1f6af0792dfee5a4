#include "directgraphics/QuadStates.h"

#include "app/Log.h"

void GsSetQuadStates(IDirect3DDevice9& device) {
    device.SetRenderState(D3DRS_CLIPPING, true);
    device.SetRenderState(D3DRS_LIGHTING, false);
    device.SetRenderState(D3DRS_ZENABLE, false);
    device.SetRenderState(D3DRS_ZWRITEENABLE, false);
    device.SetRenderState(D3DRS_CULLMODE, D3DCULL_NONE);
    device.SetRenderState(D3DRS_WRAP0, 0);
}

HRESULT GsSetClip(IDirect3DDevice9& device, const std::optional<RECT>& clip) {
    if (!clip) {
        return S_OK;
    }
    return LogHr(device.SetViewport({static_cast<std::uint32_t>(clip->left), static_cast<std::uint32_t>(clip->top),
                                     static_cast<std::uint32_t>(clip->Width()),
                                     static_cast<std::uint32_t>(clip->Height()), 0, 1}));
}
