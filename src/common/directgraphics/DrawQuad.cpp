#include "directgraphics/DrawQuad.h"

#include <algorithm>

#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/QuadStates.h"

namespace {

using TexturePointer = std::shared_ptr<IDirect3DTexture9>;

struct ImageQuad {
    float x, y;
    const std::optional<RECT>& source;
    std::uint32_t edge;
    const SGsTransform& transform;
    bool snap;

    bool IsVisible() const { return GsIsNonZeroScale(transform.scaleX) && GsIsNonZeroScale(transform.scaleY); }
};

template <typename Vertex>
GsQuad<Vertex> MakeImageQuad(const ImageQuad& image, D3DCOLOR color) {
    const float edge = static_cast<float>(image.edge);
    const SGsRectF texels = image.source ? SGsRectF(*image.source) : SGsRectF(0, 0, edge, edge);
    const SGsRectF corners = GsPlaceSource(image.x, image.y, texels, image.transform, image.snap);
    GsQuad<Vertex> quad = GsMakeQuad<Vertex>(corners.Moved(GsPixelShift, GsPixelShift), texels.Scaled(1 / edge), color);
    GsRotateScaleQuad(quad, image.transform);
    return quad;
}

template <typename Vertex>
HRESULT DrawQuad(IDirect3DDevice9& device, const GsQuad<Vertex>& quad) {
    return device.DrawPrimitiveUP(D3DPT_TRIANGLELIST, 2, quad.data(), sizeof(Vertex));
}

HRESULT DrawImage(IDirect3DDevice9* device, const std::optional<RECT>& clip, const TexturePointer& texture,
                  const ImageQuad& image, COLORREF color, std::uint16_t alpha, std::uint32_t blendIndex) {
    const GsBlendFunc* blend = nullptr;
    if (const HRESULT hr = GsFindBlendFunc(blendIndex, blend); Failed(hr)) {
        return hr;
    }
    if (!device || !texture) {
        return LogFail(E_INVALIDARG);
    }
    if (!image.IsVisible()) {
        return S_FALSE;
    }
    device->SetFVF(SGsSpriteVertex::Format);
    blend->SetRenderStates(device, std::min<std::uint16_t>(alpha, 255));
    GsBlendFunc::SetStageStates(device, 0);
    GsSetQuadStates(*device);
    if (const HRESULT hr = GsSetClip(*device, clip); Failed(hr)) {
        return hr;
    }
    device->SetTexture(0, texture);
    DrawQuad(*device, MakeImageQuad<SGsSpriteVertex>(image, blend->PackColor(color, alpha)));
    device->SetTexture(0, nullptr);
    return S_OK;
}

/// Gives each vertex the place of the map that lies under it when the area covers the whole screen.
void MapToScreen(GsQuad<SGsSpriteVertex2>& quad, const SGsRectF& mapArea, std::uint32_t mapEdge) {
    constexpr float screenWidth = 800, screenHeight = 600;
    constexpr float insideTheTexel = 0.25f;

    const float edge = static_cast<float>(mapEdge);
    for (SGsSpriteVertex2& vertex : quad) {
        vertex.u2 = (mapArea.left + insideTheTexel) / edge + vertex.x * mapArea.Width() / (edge * screenWidth);
        vertex.v2 = (mapArea.top + insideTheTexel) / edge + vertex.y * mapArea.Height() / (edge * screenHeight);
    }
}

}  // namespace

HRESULT GsDrawTexturedQuadBlend(IDirect3DDevice9* device, const std::optional<RECT>& clip, std::int32_t x,
                                std::int32_t y, const TexturePointer& texture, const std::optional<RECT>& source,
                                std::uint32_t edge, const SGsTransform& transform, COLORREF color, std::uint16_t alpha,
                                std::uint32_t blend) {
    return DrawImage(device, clip, texture,
                     {static_cast<float>(x), static_cast<float>(y), source, edge, transform, true}, color, alpha,
                     blend);
}

HRESULT GsDrawTexturedQuadBlendF(IDirect3DDevice9* device, const std::optional<RECT>& clip, float x, float y,
                                 const TexturePointer& texture, const std::optional<RECT>& source, std::uint32_t edge,
                                 const SGsTransform& transform, COLORREF color, std::uint16_t alpha,
                                 std::uint32_t blend) {
    return DrawImage(device, clip, texture, {x, y, source, edge, transform, false}, color, alpha, blend);
}

HRESULT GsDrawTexture(CGraphics& graphics, const std::optional<RECT>& clip, std::int32_t x, std::int32_t y,
                      const CTexture* image, const std::optional<RECT>& source, const SGsTransform& transform,
                      COLORREF color, std::uint16_t alpha, std::uint32_t blend) {
    if (!image) {
        return LogFail(E_INVALIDARG);
    }
    return GsDrawTexturedQuadBlend(graphics.GetDevice(), clip, x, y, image->GetTexture(), source, image->GetEdge(),
                                   transform, color, alpha, blend);
}

HRESULT GsDrawTextureF(CGraphics& graphics, const std::optional<RECT>& clip, float x, float y, const CTexture* image,
                       const std::optional<RECT>& source, const SGsTransform& transform, COLORREF color,
                       std::uint16_t alpha, std::uint32_t blend) {
    if (!image) {
        return LogFail(E_INVALIDARG);
    }
    return GsDrawTexturedQuadBlendF(graphics.GetDevice(), clip, x, y, image->GetTexture(), source, image->GetEdge(),
                                    transform, color, alpha, blend);
}

HRESULT GsFillRect(CGraphics& graphics, const std::optional<RECT>& rect, const SGsTransform& transform, COLORREF color,
                   std::uint16_t alpha, std::uint32_t blend) {
    const RECT screen{0, 0, static_cast<std::int32_t>(graphics.GetWidth()),
                      static_cast<std::int32_t>(graphics.GetHeight())};
    return GsFillRectBlend(graphics.GetDevice(), rect.value_or(screen), transform, color, alpha, blend);
}

HRESULT GsFillRectBlend(IDirect3DDevice9* device, const RECT& rect, const SGsTransform& transform, COLORREF color,
                        std::uint16_t alpha, std::uint32_t blendIndex) {
    constexpr float depth = 0.5f;

    const GsBlendFunc* blend = nullptr;
    if (const HRESULT hr = GsFindBlendFunc(blendIndex, blend); Failed(hr)) {
        return hr;
    }
    if (!device) {
        return LogFail(E_INVALIDARG);
    }
    const SGsRectF area(rect);
    const SGsRectF corners = GsPlaceSource(area.left, area.top, area, transform, true);
    GsQuad<SGsColorVertex> quad = GsMakeQuad<SGsColorVertex>(corners.Moved(GsPixelShift, GsPixelShift), {},
                                                             blend->PackColor(color, alpha), depth);
    GsRotateScaleQuad(quad, transform);

    device->SetFVF(SGsColorVertex::Format);
    device->SetTexture(0, nullptr);
    blend->SetRenderStates(device, std::min<std::uint16_t>(alpha, 255));
    GsBlendFunc::SetStageStatesNoTexture(device, 0);
    GsSetQuadStates(*device);
    const HRESULT hr = DrawQuad(*device, quad);
    return Failed(hr) ? LogHr(hr) : S_OK;
}

HRESULT GsDrawTwoTextureImages(CGraphics& graphics, const std::optional<RECT>& clip, float x, float y,
                               const CTexture* image, const std::optional<RECT>& source, const SGsTransform& transform,
                               std::uint16_t alpha, const CTexture* map, const SGsRectF& mapArea, bool snap) {
    IDirect3DDevice9* device = graphics.GetDevice();
    if (!device || !image || !image->IsCreated() || !map || !map->IsCreated()) {
        return LogFail(E_INVALIDARG);
    }
    const ImageQuad shape{x, y, source, image->GetEdge(), transform, snap};
    if (!shape.IsVisible()) {
        return S_FALSE;
    }
    const GsBlendFunc& normal = *GsGetBlendFunc(GsBlendNormal);
    GsQuad<SGsSpriteVertex2> quad = MakeImageQuad<SGsSpriteVertex2>(shape, normal.PackColor(White, alpha));
    MapToScreen(quad, mapArea, map->GetEdge());

    device->SetFVF(SGsSpriteVertex2::Format);
    normal.SetRenderStates(device, 0);
    GsBlendFunc::SetStageStates(device, 0);
    GsSetTwoTextureStageStates(device);
    GsSetQuadStates(*device);
    if (const HRESULT hr = GsSetClip(*device, clip); Failed(hr)) {
        return hr;
    }
    device->SetTexture(0, image->GetTexture());
    device->SetTexture(1, map->GetTexture());
    DrawQuad(*device, quad);
    device->SetTexture(0, nullptr);
    device->SetTexture(1, nullptr);
    return S_OK;
}

HRESULT GsSetTwoTextureStageStates(IDirect3DDevice9* device) {
    if (!device) {
        return LogFail(E_INVALIDARG);
    }
    device->SetTextureStageState(1, D3DTSS_COLOROP, D3DTOP_MODULATE);
    device->SetTextureStageState(1, D3DTSS_COLORARG1, D3DTA_TEXTURE);
    device->SetTextureStageState(1, D3DTSS_COLORARG2, D3DTA_DIFFUSE);
    device->SetTextureStageState(1, D3DTSS_ALPHAOP, D3DTOP_DISABLE);
    return S_OK;
}
