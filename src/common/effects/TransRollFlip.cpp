#include <numbers>

#include "ScreenCopies.h"
#include "TransitionWork.h"
#include "app/Log.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/QuadStates.h"
#include "directgraphics/ScreenCopy.h"
#include "window/GameWindow.h"

namespace {

constexpr float Width = GameWindow::ClientWidth;
constexpr float Height = GameWindow::ClientHeight;

struct Vertex {
    static constexpr std::uint32_t Format = D3DFVF_XYZ | D3DFVF_DIFFUSE | D3DFVF_TEX1;
    float x, y, z;
    D3DCOLOR diffuse;
    float u, v;
};

/// The whole screen as a sheet in space, its centre in the origin, where one unit is one pixel. DrawSheet's projection
/// mirrors both axes: x grows to the left, y downward.
std::array<Vertex, 6> MakeSheet(float edge) {
    const auto corner = [edge](bool right, bool bottom) {
        return Vertex{.x = right ? -Width / 2 : Width / 2,
                      .y = bottom ? Height / 2 : -Height / 2,
                      .z = 0,
                      .diffuse = D3DCOLOR::From(White, 255),
                      .u = right ? Width / edge : 0,
                      .v = bottom ? Height / edge : 0};
    };
    return {corner(false, true), corner(true, true),  corner(false, false),
            corner(true, true),  corner(true, false), corner(false, false)};
}

HRESULT DrawSheet(const CVTexture& picture, const D3DMATRIX& rotation) {
    IDirect3DDevice9& device = *TheGraphics.GetDevice();
    device.SetTransform(D3DTS_PROJECTION, D3DXMatrixPerspectiveLH(-Width / 2, -Height / 2, 500, 1500));
    device.SetTransform(D3DTS_VIEW, D3DXMatrixLookAtLH({0, 0, -1000}, {0, 0, 0}, {0, 1, 0}));
    device.SetTransform(D3DTS_WORLD, D3DXMatrixMultiply(rotation, D3DXMatrixTranslation(0.5f, -0.5f, 0)));
    device.SetFVF(Vertex::Format);
    device.SetTexture(0, picture.GetTexture());
    TRY(GsGetBlendFunc(GsBlendNormal)->SetRenderStates(&device, 0));
    TRY(GsBlendFunc::SetStageStates(&device, 0));
    GsSetQuadStates(device);
    const std::array<Vertex, 6> sheet = MakeSheet(static_cast<float>(picture.GetEdge()));
    const HRESULT hr = device.DrawPrimitiveUP(D3DPT_TRIANGLELIST, 2, sheet.data(), sizeof(Vertex));
    device.SetTexture(0, nullptr);
    return hr;
}

class CTWork_Trans_RollFlip final : public CTWork_TransitionBase {
public:
    HRESULT Start(std::uint32_t duration, std::uint32_t mode) {
        const std::uint32_t known = mode < 4 ? mode : 0;
        m_aboutVertical = known % 2 == 0;
        m_newTurnsIn = known < 2;
        return CTWork_TransitionBase::Start(duration);
    }

private:
    void DrawPicture() override {
        MayFail(TheGraphics.SetConfiguredSampling(0));
        const float angle = GetPart() * std::numbers::pi_v<float> / 2;
        if (!m_newTurnsIn) {
            DrawTurned(GetOldScreen(), angle);
        } else if (Succeeded(CopyScreen())) {
            DrawScreenPicture(GetOldScreen());
            DrawTurned(*TheScreenCopyTexture, std::numbers::pi_v<float> / 2 - angle);
        }
    }

    void DrawTurned(const CVTexture& picture, float angle) const {
        MayFail(LogHr(DrawSheet(picture, m_aboutVertical ? D3DXMatrixRotationY(angle) : D3DXMatrixRotationX(angle))));
    }

    bool m_aboutVertical = false;
    bool m_newTurnsIn = false;
};

}  // namespace

HRESULT TransRollFlipStart(const STransition& transition, std::uint32_t mode) {
    return TransitionStart<CTWork_Trans_RollFlip>(transition, 1, mode);
}
