#pragma once

#include "VGSIO.h"
#include "VGSTexture.h"
#include "direct3d/Direct3D.h"

/// The glow of a scene's bright parts.
class CVGSBloom final : public CVGSIO {
public:
    static constexpr std::uint32_t Kind = MakeTag("BLOM");

    /// Lays the glow over what the render target shows. Both textures are of the same size and can be drawn into.
    HRESULT Render(IDirect3DDevice9& device, const CVGSTexture& first, const CVGSTexture& second) const;

    std::uint8_t blur = 4;     ///< Texels of the textures, to each side.
    std::uint8_t power = 128;  ///< Of the light that is added.
    std::uint8_t shade = 0;    ///< Opacity of the blurred picture that is laid over the scene before.

private:
    void ExchangeOwn(IVGSFields& fields) override;
};
