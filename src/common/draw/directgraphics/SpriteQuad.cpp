#include "directgraphics/SpriteQuad.h"

#include <cmath>

#include "app/Log.h"
#include "app/SinDeg.h"
#include "directgraphics/Texture.h"

namespace {

constexpr std::uint32_t AlphaMask = 0xFF000000;

/// Texture coordinates that put each texel's middle on its pixel.
SGsRectF TexelsToCoordinates(const RECT& source, std::uint32_t edge) {
    return SGsRectF(source).Moved(0.5f, 0.5f).Scaled(1 / static_cast<float>(edge));
}

constexpr SGsRectF WholeTexture{0, 0, 1, 1};

std::int32_t ScaledHalf(std::int32_t size, float scale) {
    return static_cast<std::int32_t>(static_cast<float>(size >> 1) * std::abs(scale));
}

}  // namespace

void CSpriteQuad::Init(IDirect3DDevice9* device) {
    m_device = device;
    if (!device) {
        return;
    }
    device->SetRenderState(D3DRS_SHADEMODE, D3DSHADE_GOURAUD);
    device->SetRenderState(D3DRS_CULLMODE, D3DCULL_NONE);
    device->SetRenderState(D3DRS_FOGENABLE, false);
    device->SetRenderState(D3DRS_ZWRITEENABLE, true);
    device->SetRenderState(D3DRS_ZENABLE, true);
    device->SetRenderState(D3DRS_ZFUNC, D3DCMP_LESSEQUAL);
    device->SetTextureStageState(0, D3DTSS_COLOROP, D3DTOP_MODULATE);
    device->SetTextureStageState(0, D3DTSS_COLORARG1, D3DTA_TEXTURE);
    device->SetTextureStageState(0, D3DTSS_COLORARG2, D3DTA_DIFFUSE);
    device->SetTextureStageState(0, D3DTSS_ALPHAOP, D3DTOP_MODULATE);
    device->SetTextureStageState(0, D3DTSS_ALPHAARG1, D3DTA_TEXTURE);
    device->SetTextureStageState(0, D3DTSS_ALPHAARG2, D3DTA_DIFFUSE);
    SetAlphaBlend();
}

void CSpriteQuad::SetAlphaBlend() {
    SetBlend(D3DBLEND_INVSRCALPHA, 1);
}

void CSpriteQuad::SetAdditiveBlend() {
    SetBlend(D3DBLEND_ONE, 16);
}

void CSpriteQuad::SetBlend(std::uint32_t destination, std::uint32_t alphaReference) {
    if (!m_device) {
        return;
    }
    m_device->SetRenderState(D3DRS_SRCBLEND, D3DBLEND_SRCALPHA);
    m_device->SetRenderState(D3DRS_DESTBLEND, destination);
    m_device->SetRenderState(D3DRS_ALPHABLENDENABLE, true);
    m_device->SetRenderState(D3DRS_ALPHATESTENABLE, true);
    m_device->SetRenderState(D3DRS_ALPHAFUNC, D3DCMP_GREATEREQUAL);
    m_device->SetRenderState(D3DRS_ALPHAREF, alphaReference);
}

void CSpriteQuad::SetAlpha(std::uint8_t alpha) {
    for (D3DCOLOR& color : m_colors) {
        color.value = (color.value & ~AlphaMask) | std::uint32_t{alpha} << 24;
    }
}

void CSpriteQuad::SetColor(D3DCOLOR newColor) {
    for (D3DCOLOR& color : m_colors) {
        color.value = (color.value & AlphaMask) | (newColor.value & ~AlphaMask);
    }
}

HRESULT CSpriteQuad::Draw(std::int32_t x, std::int32_t y, const CTexture* texture, const RECT& source, float scaleX,
                          float scaleY, int angle) {
    return DrawVertices(MakeVertices({x, y, 0, 0, source.Width(), source.Height(), scaleX, scaleY, angle}), texture,
                        texture ? TexelsToCoordinates(source, texture->GetEdge()) : WholeTexture);
}

HRESULT CSpriteQuad::DrawCentered(std::int32_t x, std::int32_t y, const CTexture* texture, const RECT& source,
                                  float scaleX, float scaleY, int angle) {
    return DrawVertices(MakeVertices({x, y, ScaledHalf(source.Width(), scaleX), ScaledHalf(source.Height(), scaleY),
                                      source.Width(), source.Height(), scaleX, scaleY, angle}),
                        texture, texture ? TexelsToCoordinates(source, texture->GetEdge()) : WholeTexture);
}

HRESULT CSpriteQuad::DrawRect(const RECT& area, const CTexture* texture, const std::optional<RECT>& source,
                              float scaleX, float scaleY, int angle) {
    const RECT size{0, 0, area.Width(), area.Height()};
    if (!texture) {
        return Draw(area.left, area.top, nullptr, size);
    }
    return DrawVertices(MakeVertices({area.left, area.top, 0, 0, size.right, size.bottom, scaleX, scaleY, angle}),
                        texture, source ? TexelsToCoordinates(*source, texture->GetEdge()) : WholeTexture);
}

CSpriteQuad::Vertices CSpriteQuad::MakeVertices(const Place& place) const {
    const float left = static_cast<float>(-place.pivotX);
    const float top = static_cast<float>(-place.pivotY);
    const float right = left + std::abs(place.scaleX) * static_cast<float>(place.width);
    const float bottom = top + std::abs(place.scaleY) * static_cast<float>(place.height);
    const bool mirrorX = place.scaleX < 0;
    const bool mirrorY = place.scaleY < 0;
    const float cosine = place.angle > 0 ? static_cast<float>(SinDeg(place.angle + 90)) : 1;
    const float sine = place.angle > 0 ? static_cast<float>(SinDeg(place.angle)) : 0;

    Vertices vertices{};
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        const bool isRight = i == TopRight || i == BottomRight;
        const bool isBottom = i == BottomLeft || i == BottomRight;
        const float x = isRight != mirrorX ? right : left;
        const float y = isBottom != mirrorY ? bottom : top;
        vertices[i].x = x * cosine - y * sine + static_cast<float>(place.x);
        vertices[i].y = x * sine + y * cosine + static_cast<float>(place.y);
        vertices[i].rhw = 1;
        vertices[i].diffuse = m_colors[i];
    }
    return vertices;
}

HRESULT CSpriteQuad::DrawVertices(Vertices vertices, const CTexture* texture, const SGsRectF& coordinates) {
    constexpr float beyond = 0.00005f;  // without it, rounding could lose the last texel
    constexpr std::uint16_t triangles[] = {BottomLeft, TopRight, TopLeft, BottomRight, TopRight, BottomLeft};

    if (!m_device) {
        return E_FAIL;
    }
    for (std::size_t i = 0; i < vertices.size(); ++i) {
        vertices[i].u = i == TopRight || i == BottomRight ? coordinates.right + beyond : coordinates.left;
        vertices[i].v = i == BottomLeft || i == BottomRight ? coordinates.bottom + beyond : coordinates.top;
    }
    m_device->SetTexture(0, texture ? texture->GetTexture() : nullptr);
    m_device->SetFVF(SGsSpriteVertex::Format);
    return m_device->DrawIndexedPrimitiveUP(D3DPT_TRIANGLELIST, CornerCount, 2, triangles, vertices.data(),
                                            sizeof(SGsSpriteVertex));
}
