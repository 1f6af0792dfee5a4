#include "BloomTexture.h"

#include "app/Log.h"
#include "directgraphics/Graphics.h"

std::array<CBloomTexture, 2> TheBloomTextures;

HRESULT CBloomTexture::Create(CGraphics& graphics) {
    Release();
    return LogHr(graphics.CreateVTexture(m_texture, Edge, 1, DefaultTextureFormat, true));
}
