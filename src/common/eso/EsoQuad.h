// The four corners of a scene object: top left, bottom left, top right, bottom right.
#pragma once

#include <array>

#include "direct3d/Direct3D.h"
#include "directgraphics/SpriteVertex.h"

struct SEsoVertex {
    static constexpr std::uint32_t Format = D3DFVF_XYZ | D3DFVF_DIFFUSE | D3DFVF_TEX1;
    float x, y, z;
    D3DCOLOR diffuse;
    float u, v;
};
static_assert(sizeof(SEsoVertex) == 24);

class CEsoQuad {
public:
    /// These corners show a whole texture.
    void SetCorners(float x0, float y0, float x1, float y1);
    /// Centred, showing the top left part of a square texture. `exact` is for objects on the screen, whose pixels are
    /// the picture's.
    void SetSize(float width, float height, float textureEdge, bool exact);
    /// Centred, as large as the part of the texture that it shows.
    void SetRect(const SGsRectF& pixels, float textureEdge);
    /// These corners show that part of the texture.
    void SetRectUV(const SGsRectF& corners, const SGsRectF& pixels, float textureEdge);

    void SetColor(D3DCOLOR color);
    void Draw(IDirect3DDevice9& device) const;

private:
    void Set(const SGsRectF& corners, const SGsRectF& texture);

    std::array<SEsoVertex, 4> m_vertices{};
};
