// Quads in screen pixels: their vertices, and where a picture is placed.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "base/Geometry.h"
#include "direct3d/Direct3DTypes.h"

struct SGsRectF {
    float left = 0, top = 0, right = 0, bottom = 0;

    constexpr SGsRectF() = default;
    constexpr SGsRectF(float l, float t, float r, float b) : left(l), top(t), right(r), bottom(b) {}
    constexpr SGsRectF(const RECT& rect)
        : SGsRectF(static_cast<float>(rect.left), static_cast<float>(rect.top), static_cast<float>(rect.right),
                   static_cast<float>(rect.bottom)) {}
    constexpr float Width() const { return right - left; }
    constexpr float Height() const { return bottom - top; }
    constexpr SGsRectF Moved(float x, float y) const { return {left + x, top + y, right + x, bottom + y}; }
    constexpr SGsRectF Scaled(float factor) const {
        return {left * factor, top * factor, right * factor, bottom * factor};
    }
};

/// The pivot, measured from the source's corner, lies on the given position; scale and rotation go about it. Radians,
/// clockwise on the screen; a negative scale mirrors.
struct SGsTransform {
    float pivotX = 0;
    float pivotY = 0;
    float scaleX = 1;
    float scaleY = 1;
    float rotation = 0;
};

struct SGsSpriteVertex {
    static constexpr std::uint32_t Format = D3DFVF_XYZRHW | D3DFVF_DIFFUSE | D3DFVF_TEX1;
    float x, y, z, rhw;
    D3DCOLOR diffuse;
    float u, v;
};
static_assert(sizeof(SGsSpriteVertex) == 28);

/// With coordinates for a second texture.
struct SGsSpriteVertex2 {
    static constexpr std::uint32_t Format = D3DFVF_XYZRHW | D3DFVF_DIFFUSE | D3DFVF_TEX2;
    float x, y, z, rhw;
    D3DCOLOR diffuse;
    float u, v;
    float u2, v2;
};
static_assert(sizeof(SGsSpriteVertex2) == 36);

struct SGsColorVertex {
    static constexpr std::uint32_t Format = D3DFVF_XYZRHW | D3DFVF_DIFFUSE;
    float x, y, z, rhw;
    D3DCOLOR diffuse;
};
static_assert(sizeof(SGsColorVertex) == 20);

/// Two triangles: top left, top right, bottom left; top right, bottom right, bottom left.
inline constexpr std::size_t VerticesPerQuad = 6;
template <typename Vertex>
using GsQuad = std::array<Vertex, VerticesPerQuad>;

/// The texture rectangle is in parts of the texture, 0 to 1.
template <typename Vertex>
constexpr GsQuad<Vertex> GsMakeQuad(const SGsRectF& corners, const SGsRectF& texture, D3DCOLOR color, float z = 0) {
    const auto vertex = [&](bool right, bool bottom) {
        Vertex made{};
        made.x = right ? corners.right : corners.left;
        made.y = bottom ? corners.bottom : corners.top;
        made.z = z;
        made.rhw = 1;
        made.diffuse = color;
        if constexpr (requires { made.u; }) {
            made.u = right ? texture.right : texture.left;
            made.v = bottom ? texture.bottom : texture.top;
        }
        return made;
    };
    const Vertex topRight = vertex(true, false);
    const Vertex bottomLeft = vertex(false, true);
    return {vertex(false, false), topRight, bottomLeft, topRight, vertex(true, true), bottomLeft};
}

/// Where a source, in texels, lies on the screen: unscaled, with its pivot on (x, y). `snap` rounds down to pixels.
SGsRectF GsPlaceSource(float x, float y, const SGsRectF& source, const SGsTransform& transform, bool snap);

/// False for a scale so near to zero that nothing would be seen.
bool GsIsNonZeroScale(float value);

/// Scales and then turns a quad about its pivot.
void GsRotateScaleQuad(std::span<SGsSpriteVertex, VerticesPerQuad> quad, const SGsTransform& transform);
void GsRotateScaleQuad(std::span<SGsColorVertex, VerticesPerQuad> quad, const SGsTransform& transform);
