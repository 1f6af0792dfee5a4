#include "direct3d/Opacity.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <tuple>

#include "direct3d/DrawList.h"

namespace direct3d {

namespace {

/// How flat vertices with a colour begin.
struct FlatVertex {
    float x, y, z, rhw;
    D3DCOLOR color;
    float u, v;
};

bool IsFlat(const DeviceState& state, const VertexView& vertices, std::uint32_t coordinates) {
    constexpr std::uint32_t FlatColored = D3DFVF_XYZRHW | D3DFVF_DIFFUSE;
    constexpr std::uint32_t Colored = FlatColored | D3DFVF_NORMAL | D3DFVF_SPECULAR;
    const std::size_t size = offsetof(FlatVertex, u) + coordinates * 2 * sizeof(float);
    return (state.fvf & Colored) == FlatColored && (state.fvf & D3DFVF_TEXCOUNT_MASK) >= coordinates * D3DFVF_TEX1 &&
           vertices.stride >= size;
}

bool HaveAlpha(const VertexView& vertices, std::uint32_t alpha) {
    const std::byte* vertex = vertices.first + offsetof(FlatVertex, color);
    for (std::uint32_t index = 0; index < vertices.count; ++index, vertex += vertices.stride) {
        D3DCOLOR color;
        std::memcpy(&color, vertex, sizeof color);
        if (color.Alpha() != alpha) {
            return false;
        }
    }
    return true;
}

/// The alpha test throws away what has no opacity at all.
bool DropsTransparentPixels(const DeviceState& state) {
    const std::uint32_t function = state.Render(D3DRS_ALPHAFUNC);
    const bool isPositive = (state.Render(D3DRS_ALPHAREF) & 0xFF) != 0;
    return state.IsOn(D3DRS_ALPHATESTENABLE) &&
           (function == D3DCMP_GREATER || (function == D3DCMP_GREATEREQUAL && isPositive));
}

/// A vertex without opacity gives a pixel without opacity.
bool TakesAlphaFromVertices(const DeviceState& state) {
    const auto& [first, second] = std::tie(state.stages[0], state.stages[1]);
    const bool isFirst = first[D3DTSS_ALPHAARG1] == D3DTA_DIFFUSE;
    const bool isSecond = first[D3DTSS_ALPHAARG2] == D3DTA_DIFFUSE;
    const bool isTaken = (first[D3DTSS_ALPHAOP] == D3DTOP_MODULATE && (isFirst || isSecond)) ||
                         (first[D3DTSS_ALPHAOP] == D3DTOP_SELECTARG1 && isFirst);
    return isTaken && (second[D3DTSS_COLOROP] == D3DTOP_DISABLE || second[D3DTSS_ALPHAOP] == D3DTOP_DISABLE);
}

/// Opaque pixels replace what was there, and pass the test.
bool ReplacesWhereOpaque(const DeviceState& state) {
    const auto& [first, second] = std::tie(state.stages[0], state.stages[1]);
    return state.Render(D3DRS_SRCBLEND) == D3DBLEND_SRCALPHA && state.Render(D3DRS_DESTBLEND) == D3DBLEND_INVSRCALPHA &&
           state.Render(D3DRS_BLENDOP) == D3DBLENDOP_ADD &&
           (!state.IsOn(D3DRS_ALPHATESTENABLE) || state.Render(D3DRS_ALPHAFUNC) == D3DCMP_GREATEREQUAL) &&
           first[D3DTSS_ALPHAOP] == D3DTOP_MODULATE && first[D3DTSS_ALPHAARG1] == D3DTA_TEXTURE &&
           first[D3DTSS_ALPHAARG2] == D3DTA_DIFFUSE && first[D3DTSS_TEXCOORDINDEX] == 0 &&
           first[D3DTSS_TEXTURETRANSFORMFLAGS] == D3DTTFF_DISABLE && second[D3DTSS_COLOROP] == D3DTOP_DISABLE &&
           state.samplers[0][D3DSAMP_MIPFILTER] == D3DTEXF_NONE;
}

/// One direction of an upright picture: where it lies on the screen, and which part of the texture it shows.
struct Span {
    float begin, end;
    float firstTexel, lastTexel;

    bool HasCorner(float at, float texel) const {
        return (at == begin && texel == firstTexel) || (at == end && texel == lastTexel);
    }
    /// Pixels from `low` to before `high` read only the first `texels` texels, neighbours for smoothing included.
    bool StaysWithin(std::int32_t low, std::int32_t high, std::int32_t texels) const {
        constexpr float Rounding = 0.001f;
        const auto texelAt = [&](float pixel) {
            return firstTexel + (pixel - begin) / (end - begin) * (lastTexel - firstTexel);
        };
        const float first = texelAt(std::max(std::ceil(begin), static_cast<float>(low)));
        const float last = texelAt(std::min(std::ceil(end), static_cast<float>(high)) - 1);
        return std::min(first, last) >= 0.5f - Rounding &&
               std::max(first, last) <= static_cast<float>(texels) - 0.5f + Rounding;
    }
};

}  // namespace

bool IsInvisible(const DeviceState& state, const VertexView& vertices) {
    return IsFlat(state, vertices, 0) && HaveAlpha(vertices, 0) && DropsTransparentPixels(state) &&
           TakesAlphaFromVertices(state);
}

bool ReplacesMuch(const DeviceState& state, const VertexView& vertices, Image& picture) {
    constexpr std::uint32_t TwoTriangles = 6;
    if (vertices.count != TwoTriangles || !IsFlat(state, vertices, 1)) {
        return false;
    }
    std::array<FlatVertex, TwoTriangles> corners;
    for (std::size_t corner = 0; corner < corners.size(); ++corner) {
        std::memcpy(&corners[corner], vertices.first + corner * vertices.stride, sizeof(FlatVertex));
    }
    const auto [first, last] = std::ranges::minmax(corners, {}, [](const FlatVertex& at) { return at.x + at.y; });
    const RECT view = ViewportArea(state.viewport), texture = picture.Area(0);
    const auto width = static_cast<float>(texture.Width()), height = static_cast<float>(texture.Height());
    const Span across{first.x, last.x, first.u * width, last.u * width};
    const Span down{first.y, last.y, first.v * height, last.v * height};
    picture.Texture();  // takes over what changed
    const SIZE opaque = picture.OpaquePart();
    const bool isLarge =
        (last.x - first.x) * (last.y - first.y) * 2 >= static_cast<float>(view.Width() * view.Height());
    return isLarge && HaveAlpha(vertices, 255) && ReplacesWhereOpaque(state) &&
           std::ranges::all_of(corners,
                               [&](const FlatVertex& at) {
                                   return across.HasCorner(at.x, at.u * width) && down.HasCorner(at.y, at.v * height);
                               }) &&
           across.StaysWithin(view.left, view.right, opaque.cx) && down.StaysWithin(view.top, view.bottom, opaque.cy);
}

}  // namespace direct3d
