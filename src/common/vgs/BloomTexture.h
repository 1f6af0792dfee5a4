#pragma once

#include <array>
#include <memory>

#include "VGSTexture.h"
#include "base/Result.h"
#include "directgraphics/Texture.h"

class CGraphics;

/// A target that 3D scenes draw their glow into.
class CBloomTexture : public CVGSTexture {
public:
    static constexpr std::uint32_t Edge = 256;

    HRESULT Create(CGraphics& graphics);
    void Release() { m_texture.reset(); }
    std::shared_ptr<IDirect3DTexture9> GetTexture() const override {
        return m_texture ? m_texture->GetTexture() : nullptr;
    }

private:
    std::unique_ptr<CVTexture> m_texture;
};

/// Every 3D scene gets both, in this order. They are there from start-up to shutdown.
extern std::array<CBloomTexture, 2> TheBloomTextures;
