#include "EsoQuad.h"

#include "app/Log.h"

void CEsoQuad::Set(const SGsRectF& corners, const SGsRectF& texture) {
    const D3DCOLOR white = D3DCOLOR::From(White, 255);
    m_vertices = {{{corners.left, corners.top, 0, white, texture.left, texture.top},
                   {corners.left, corners.bottom, 0, white, texture.left, texture.bottom},
                   {corners.right, corners.top, 0, white, texture.right, texture.top},
                   {corners.right, corners.bottom, 0, white, texture.right, texture.bottom}}};
}

void CEsoQuad::SetCorners(float x0, float y0, float x1, float y1) {
    Set({x0, y0, x1, y1}, {0, 0, 1, 1});
}

void CEsoQuad::SetSize(float width, float height, float textureEdge, bool exact) {
    const SGsRectF pixels =
        exact ? SGsRectF{0, 0, width + 0.5f, height + 1} : SGsRectF{0.5f, 0.5f, width - 0.5f, height - 0.5f};
    SetRectUV({-width / 2, height / 2, width / 2, -height / 2}, pixels, textureEdge);
}

void CEsoQuad::SetRect(const SGsRectF& pixels, float textureEdge) {
    const float x = pixels.Width() / 2, y = pixels.Height() / 2;
    SetRectUV({-x, y, x, -y}, pixels, textureEdge);
}

void CEsoQuad::SetRectUV(const SGsRectF& corners, const SGsRectF& pixels, float textureEdge) {
    Set(corners, pixels.Scaled(1 / textureEdge));
}

void CEsoQuad::SetColor(D3DCOLOR color) {
    for (SEsoVertex& vertex : m_vertices) {
        vertex.diffuse = color;
    }
}

void CEsoQuad::Draw(IDirect3DDevice9& device) const {
    static constexpr std::uint16_t Indexes[] = {0, 1, 2, 2, 1, 3};
    device.SetFVF(SEsoVertex::Format);
    LogHr(device.DrawIndexedPrimitiveUP(D3DPT_TRIANGLELIST, static_cast<std::uint32_t>(m_vertices.size()), 2, Indexes,
                                        m_vertices.data(), sizeof(SEsoVertex)));
}
