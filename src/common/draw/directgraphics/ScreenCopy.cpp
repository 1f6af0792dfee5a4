#include "directgraphics/ScreenCopy.h"

#include "directgraphics/Graphics.h"
#include "window/GameWindow.h"

std::unique_ptr<CVTexture> TheScreenCopyTexture;

HRESULT GsCreateScreenCopyTexture(CGraphics& graphics) {
    return graphics.CreateVTexture(TheScreenCopyTexture, ScreenCopyEdge, 1, BackBufferFormat, true);
}

HRESULT GsCaptureBackBufferHalf(const CVTexture& texture, RECT* copied) {
    IDirect3DDevice9* device = TheGraphics.GetDevice();
    if (!device) {
        return E_NOT_INITIALISED;
    }
    std::shared_ptr<IDirect3DSurface9> frame, half;
    TRY(device->GetRenderTarget(0, frame));
    D3DSURFACE_DESC desc;
    TRY(frame->GetDesc(desc));
    TRY(texture.GetSurfaceLevel(0, half));
    const RECT area{0, 0, static_cast<std::int32_t>(desc.Width / 2), static_cast<std::int32_t>(desc.Height / 2)};
    TRY(device->StretchRect(frame.get(), nullptr, half.get(), &area, D3DTEXF_LINEAR));
    if (copied) {
        *copied = area;
    }
    return S_OK;
}

void GsDrawBackBufferCopy(CGsSprite& sprite, const CVTexture& texture, const RECT& copied, const SGsRectF& screen,
                          std::uint16_t alpha) {
    constexpr std::uint32_t fullAlpha = 200;

    const SGsRectF area(copied);
    const float toTexelsX = area.Width() / GameWindow::ClientWidth;
    const float toTexelsY = area.Height() / GameWindow::ClientHeight;
    const SGsRectF texels{area.left + screen.left * toTexelsX, area.top + screen.top * toTexelsY,
                          area.left + screen.right * toTexelsX, area.top + screen.bottom * toTexelsY};
    MayFail(sprite.SetBlend(GsBlendNormal));
    sprite.SetTexture(&texture);
    MayFail(sprite.AddQuadF(screen.left, screen.top, screen.Width(), screen.Height(), texels, White,
                            static_cast<std::uint16_t>(alpha * 255u / fullAlpha)));
    MayFail(sprite.FlushTo(TheGraphics));
    sprite.SetTexture(nullptr);
}

HRESULT GsDrawBlurredScreen(CGsSprite& sprite, const SGsRectF& screen, std::uint16_t alpha) {
    RECT copied;
    if (!TheScreenCopyTexture || Failed(GsCaptureBackBufferHalf(*TheScreenCopyTexture, &copied))) {
        return S_FALSE;
    }
    GsDrawBackBufferCopy(sprite, *TheScreenCopyTexture, copied, screen, alpha);
    return S_OK;
}
