// Draws one quad after the other with colours of its own, for displays that blink, fade and turn. Its owner binds it to
// the device before each pass of drawing. Main thread.
#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "base/Geometry.h"
#include "direct3d/Direct3D.h"
#include "directgraphics/SpriteVertex.h"

class CTexture;

class CSpriteQuad {
public:
    enum Corner : std::uint8_t { TopLeft, TopRight, BottomLeft, BottomRight, CornerCount };

    /// Sets every state that the quads need, with normal blending.
    void Init(IDirect3DDevice9* device);
    void Release() { m_device = nullptr; }

    void SetAlphaBlend();
    void SetAdditiveBlend();

    // Colours stay until they are changed.
    void SetAlpha(std::uint8_t alpha);  ///< Of all four corners.
    void SetColor(D3DCOLOR color);      ///< Of all four corners, which keep their alpha.
    void SetCornerColor(Corner corner, D3DCOLOR color) { m_colors[corner] = color; }
    D3DCOLOR GetCornerColor(Corner corner) const { return m_colors[corner]; }

    // Without a texture a quad has only its colours. A negative scale mirrors inside the same area. The angle counts in
    // degrees clockwise; a negative one turns nothing.
    /// The source's top-left corner lies on the position, and the quad turns about it.
    HRESULT Draw(std::int32_t x, std::int32_t y, const CTexture* texture, const RECT& source, float scaleX = 1,
                 float scaleY = 1, int angle = 0);
    /// The same with the source's middle.
    HRESULT DrawCentered(std::int32_t x, std::int32_t y, const CTexture* texture, const RECT& source, float scaleX = 1,
                         float scaleY = 1, int angle = 0);
    /// The source, or the whole texture, stretched over an area. Without a texture neither scale nor angle count.
    HRESULT DrawRect(const RECT& area, const CTexture* texture, const std::optional<RECT>& source, float scaleX = 1,
                     float scaleY = 1, int angle = 0);

private:
    using Vertices = std::array<SGsSpriteVertex, CornerCount>;
    struct Place {
        std::int32_t x, y;
        std::int32_t pivotX, pivotY;
        std::int32_t width, height;
        float scaleX, scaleY;
        int angle;
    };

    Vertices MakeVertices(const Place& place) const;
    HRESULT DrawVertices(Vertices vertices, const CTexture* texture, const SGsRectF& coordinates);
    void SetBlend(std::uint32_t destination, std::uint32_t alphaReference);

    IDirect3DDevice9* m_device = nullptr;
    std::array<D3DCOLOR, CornerCount> m_colors{OpaqueWhite, OpaqueWhite, OpaqueWhite, OpaqueWhite};

    static constexpr D3DCOLOR OpaqueWhite{0xFFFFFFFF};
};
