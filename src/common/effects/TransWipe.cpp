#include <cmath>

#include "TransitionWork.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/QuadStates.h"
#include "window/GameWindow.h"

namespace {

/// A straight front crosses the screen. Behind it stands the new scene; before it the old one grows opaque.
class CTWork_Trans_Wipe final : public CTWork_TransitionBase {
public:
    HRESULT Start(std::uint32_t duration, float angle, float edge) {
        constexpr float HalfWidth = GameWindow::ClientWidth / 2;
        constexpr float HalfHeight = GameWindow::ClientHeight / 2;

        m_direction = {std::cos(angle), std::sin(angle)};
        const D3DVECTOR across{-m_direction.y, m_direction.x};
        const D3DVECTOR size{std::abs(m_direction.x), std::abs(m_direction.y)};
        // Half of the screen's extent along the way of the front, and across it.
        const float reach = HalfWidth * size.x + HalfHeight * size.y;
        const float breadth = HalfWidth * size.y + HalfHeight * size.x;
        m_start = D3DVECTOR{HalfWidth, HalfHeight} + m_direction * (-reach - edge) + across * -breadth;
        m_span = across * (2 * breadth);
        m_length = 2 * reach + edge;
        m_edge = edge;
        return CTWork_TransitionBase::Start(duration);
    }

private:
    void DrawPicture() override {
        const float front = m_length * GetPart();
        const float opaque = front + m_edge;
        const std::array<GsQuad<SGsSpriteVertex>, 2> quads{MakeBand(front, 0, opaque),
                                                           MakeBand(opaque, 255, std::max(m_length, opaque))};
        MayFail(GsDrawQuads(*TheGraphics.GetDevice(), std::nullopt, quads, GetOldScreen().GetTexture(),
                            *GsGetBlendFunc(GsBlendNormal), 0));
    }

    /// A strip of the old screen between two distances from the start. From `alpha` it grows opaque.
    GsQuad<SGsSpriteVertex> MakeBand(float from, std::uint8_t alpha, float to) const {
        const D3DVECTOR near = m_start + m_direction * from;
        const D3DVECTOR far = m_start + m_direction * to;
        const SGsSpriteVertex nearEnd = MakeVertex(near + m_span, alpha);
        const SGsSpriteVertex farStart = MakeVertex(far, 255);
        return {MakeVertex(near, alpha), farStart, nearEnd, farStart, MakeVertex(far + m_span, 255), nearEnd};
    }

    SGsSpriteVertex MakeVertex(const D3DVECTOR& place, std::uint8_t alpha) const {
        const auto edge = static_cast<float>(GetOldScreen().GetEdge());
        return {.x = place.x + GsPixelShift,
                .y = place.y + GsPixelShift,
                .z = 0,
                .rhw = 1,
                .diffuse = D3DCOLOR::From(White, alpha),
                .u = place.x / edge,
                .v = place.y / edge};
    }

    float m_edge = 0;
    float m_length = 0;
    D3DVECTOR m_start, m_direction, m_span;
};

}  // namespace

HRESULT TransWipeStart(const STransition& transition, float angle, std::uint32_t edgeWidth) {
    constexpr std::uint32_t WidestEdge = 1000;
    return TransitionStart<CTWork_Trans_Wipe>(transition, 1, angle,
                                              static_cast<float>(std::min(edgeWidth, WidestEdge)));
}
