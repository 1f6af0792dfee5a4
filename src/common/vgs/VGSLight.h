#pragma once

#include "VGSColor.h"
#include "VGSIO.h"
#include "direct3d/Direct3D.h"

/// A light that shines from one direction everywhere.
class CVGSLight final : public CVGSIO {
public:
    static constexpr std::uint32_t Kind = MakeTag("LIGT");

    /// Becomes light 0; materials switch it on.
    void Apply(IDirect3DDevice9& device) const;

    SVGSColor diffuse{192, 192, 192, 255};
    SVGSColor specular{255, 255, 255, 255};
    SVGSColor ambient{64, 64, 64, 255};
    D3DVECTOR direction{0, -1, 0};

private:
    void ExchangeOwn(IVGSFields& fields) override;
};
