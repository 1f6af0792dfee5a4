#include "VGSLight.h"

void CVGSLight::Apply(IDirect3DDevice9& device) const {
    device.SetLight(0, {.Type = D3DLIGHT_DIRECTIONAL,
                        .Diffuse = VGSColorToColorValue(diffuse),
                        .Specular = VGSColorToColorValue(specular),
                        .Ambient = VGSColorToColorValue(ambient),
                        .Direction = direction});
}

void CVGSLight::ExchangeOwn(IVGSFields& fields) {
    fields.Value(diffuse);
    fields.Value(specular);
    fields.Value(ambient);
    fields.Value(direction);
}
