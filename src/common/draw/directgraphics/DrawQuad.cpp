#include "directgraphics/DrawQuad.h"

#include <algorithm>

#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/QuadStates.h"
#include "window/GameWindow.h"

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

GsQuad<SGsSpriteVertex> MakeImageQuad(const ImageQuad& image, D3DCOLOR color) {
    const float edge = static_cast<float>(image.edge);
    const SGsRectF texels = image.source ? SGsRectF(*image.source) : SGsRectF(0, 0, edge, edge);
    const SGsRectF corners = GsPlaceSource(image.x, image.y, texels, image.transform, image.snap);
    GsQuad<SGsSpriteVertex> quad =
        GsMakeQuad<SGsSpriteVertex>(corners.Moved(GsPixelShift, GsPixelShift), texels.Scaled(1 / edge), color);
    GsRotateScaleQuad(quad, image.transform);
    return quad;
}

template <typename Vertex>
HRESULT DrawQuads(IDirect3DDevice9& device, std::span<const GsQuad<Vertex>> quads) {
    TRY(LogHr(device.DrawPrimitiveUP(D3DPT_TRIANGLELIST, static_cast<std::uint32_t>(quads.size() * 2), quads.data(),
                                     sizeof(Vertex))));
    return S_OK;
}

HRESULT DrawImage(IDirect3DDevice9* device, const std::optional<RECT>& clip, const TexturePointer& texture,
                  const ImageQuad& image, COLORREF color, std::uint16_t alpha, std::uint32_t blendIndex) {
    const GsBlendFunc* blend = nullptr;
    TRY(GsFindBlendFunc(blendIndex, blend));
    if (!device || !texture) {
        return LogFail(E_INVALIDARG);
    }
    if (!image.IsVisible()) {
        return S_FALSE;
    }
    const GsQuad<SGsSpriteVertex> quad = MakeImageQuad(image, blend->PackColor(color, alpha));
    return GsDrawQuads(*device, clip, {&quad, 1}, texture, *blend, std::min<std::uint16_t>(alpha, 255));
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
    TRY(GsFindBlendFunc(blendIndex, blend));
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
    TRY(blend->SetRenderStates(device, std::min<std::uint16_t>(alpha, 255)));
    TRY(GsBlendFunc::SetStageStatesNoTexture(device, 0));
    GsSetQuadStates(*device);
    return DrawQuads<SGsColorVertex>(*device, {&quad, 1});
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
    const D3DCOLOR color = GsGetBlendFunc(GsBlendNormal)->PackColor(White, alpha);
    const GsQuad<SGsSpriteVertex2> quad =
        GsAddMapCoordinates(MakeImageQuad(shape, color), color, mapArea, map->GetEdge());
    return GsDrawMappedQuads(*device, clip, {&quad, 1}, image->GetTexture(), map->GetTexture());
}

HRESULT GsDrawQuads(IDirect3DDevice9& device, const std::optional<RECT>& clip,
                    std::span<const GsQuad<SGsSpriteVertex>> quads, const TexturePointer& texture,
                    const GsBlendFunc& blend, std::uint32_t alphaReference) {
    device.SetFVF(SGsSpriteVertex::Format);
    TRY(blend.SetRenderStates(&device, alphaReference));
    if (texture) {
        TRY(GsBlendFunc::SetStageStates(&device, 0));
    } else {
        TRY(GsBlendFunc::SetStageStatesNoTexture(&device, 0));
    }
    GsSetQuadStates(device);
    TRY(GsSetClip(device, clip));
    device.SetTexture(0, texture);
    const HRESULT hr = DrawQuads(device, quads);
    device.SetTexture(0, nullptr);
    return hr;
}

HRESULT GsDrawMappedQuads(IDirect3DDevice9& device, const std::optional<RECT>& clip,
                          std::span<const GsQuad<SGsSpriteVertex2>> quads, const TexturePointer& image,
                          const TexturePointer& map) {
    device.SetFVF(SGsSpriteVertex2::Format);
    TRY(GsGetBlendFunc(GsBlendNormal)->SetRenderStates(&device, 0));
    TRY(GsBlendFunc::SetStageStates(&device, 0));
    TRY(GsSetTwoTextureStageStates(&device));
    GsSetQuadStates(device);
    TRY(GsSetClip(device, clip));
    device.SetTexture(0, image);
    device.SetTexture(1, map);
    const HRESULT hr = DrawQuads(device, quads);
    device.SetTexture(0, nullptr);
    device.SetTexture(1, nullptr);
    return hr;
}

GsQuad<SGsSpriteVertex2> GsAddMapCoordinates(const GsQuad<SGsSpriteVertex>& quad, D3DCOLOR color,
                                             const SGsRectF& mapArea, std::uint32_t mapEdge) {
    constexpr float insideTheTexel = 0.25f;

    const float edge = static_cast<float>(mapEdge);
    const float stepX = mapArea.Width() / (edge * GameWindow::ClientWidth);
    const float stepY = mapArea.Height() / (edge * GameWindow::ClientHeight);
    const float startX = (mapArea.left + insideTheTexel) / edge;
    const float startY = (mapArea.top + insideTheTexel) / edge;
    GsQuad<SGsSpriteVertex2> mapped;
    std::ranges::transform(quad, mapped.begin(), [&](const SGsSpriteVertex& corner) {
        const auto& [x, y, z, rhw, diffuse, u, v] = corner;
        return SGsSpriteVertex2{x, y, z, rhw, color, u, v, startX + x * stepX, startY + y * stepY};
    });
    return mapped;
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
