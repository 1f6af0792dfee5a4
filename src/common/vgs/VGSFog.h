#pragma once

#include "VGSColor.h"
#include "VGSIO.h"
#include "direct3d/Direct3D.h"

/// Hides what lies far from the camera: nothing before the start, everything behind the end.
class CVGSFog final : public CVGSIO {
public:
    static constexpr std::uint32_t Kind = MakeTag("FOG ");

    /// Materials switch it on.
    void Apply(IDirect3DDevice9& device) const;

    float start = 100;
    float end = 250;
    SVGSColor color{255, 255, 255, 255};

private:
    void ExchangeOwn(IVGSFields& fields) override;
};
