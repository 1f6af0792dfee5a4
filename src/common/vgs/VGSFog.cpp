#include "VGSFog.h"

#include <bit>

void CVGSFog::Apply(IDirect3DDevice9& device) const {
    device.SetRenderState(D3DRS_FOGVERTEXMODE, D3DFOG_LINEAR);
    device.SetRenderState(D3DRS_FOGTABLEMODE, D3DFOG_NONE);
    device.SetRenderState(D3DRS_FOGCOLOR, D3DCOLOR::Argb(color.a, color.r, color.g, color.b).value);
    device.SetRenderState(D3DRS_FOGSTART, std::bit_cast<std::uint32_t>(start));
    device.SetRenderState(D3DRS_FOGEND, std::bit_cast<std::uint32_t>(end));
}

void CVGSFog::ExchangeOwn(IVGSFields& fields) {
    fields.Value(start);
    fields.Value(end);
    fields.Value(color);
}
