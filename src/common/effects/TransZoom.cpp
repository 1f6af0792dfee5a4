#include <cmath>

#include "ScreenCopies.h"
#include "TransitionWork.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/ScreenCopy.h"
#include "window/GameWindow.h"

namespace {

constexpr std::uint32_t ModeBits = 0xFFF;
constexpr std::uint32_t SpeedBits = 0xF000;

/// The picture grows about its centre; what leaves the screen isn't drawn.
void DrawZoomed(const CVTexture& screen, float scale, std::uint16_t alpha = 255) {
    if (!GsIsNonZeroScale(scale)) {
        return;
    }
    constexpr std::int32_t CentreX = GameWindow::ClientWidth / 2;
    constexpr std::int32_t CentreY = GameWindow::ClientHeight / 2;
    const std::int32_t x = std::min(static_cast<std::int32_t>(std::ceil(CentreX / scale)), CentreX);
    const std::int32_t y = std::min(static_cast<std::int32_t>(std::ceil(CentreY / scale)), CentreY);
    const SGsTransform transform{
        .pivotX = static_cast<float>(x), .pivotY = static_cast<float>(y), .scaleX = scale, .scaleY = scale};
    MayFail(GsDrawTexture(TheGraphics, std::nullopt, CentreX, CentreY, &screen,
                          RECT{CentreX - x, CentreY - y, CentreX + x, CentreY + y}, transform, White, alpha));
}

class CTWork_Trans_Zoom final : public CTWork_TransitionBase {
public:
    HRESULT Start(std::uint32_t duration, std::uint32_t mode, float amount) {
        m_mode = mode;
        m_amount = std::clamp(amount, -50.0f, 50.0f);
        return CTWork_TransitionBase::Start(duration);
    }

private:
    void DrawPicture() override {
        MayFail(TheGraphics.SetConfiguredSampling(0));
        const float part = GetPart();
        const float left = Bend(1 - part);
        switch (m_mode & ModeBits) {
            case TransZoomOldGrows:
                DrawZoomed(GetOldScreen(), GetScale(Bend(part)), 255 - ToAlpha(Bend(part)));
                break;
            case TransZoomThrough:
                if (part <= 0.5f) {
                    DrawZoomed(GetOldScreen(), GetScale(Late(2 * part)));
                } else {
                    DrawNewScreen(GetScale(Late(2 * (1 - part))));
                }
                break;
            case TransZoomBoth:
                DrawNewScreen(GetScale(left));
                DrawZoomed(GetOldScreen(), GetScale(part), ToAlpha(left));
                break;
            default:
                DrawNewScreen(GetScale(left));
                DrawScreenPicture(GetOldScreen(), {}, ToAlpha(left));
        }
    }

    static void DrawNewScreen(float scale) {
        if (Succeeded(CopyScreen())) {
            DrawZoomed(*TheScreenCopyTexture, scale);
        }
    }

    float GetScale(float part) const { return part * m_amount + 1; }
    float Bend(float part) const {
        switch (m_mode & SpeedBits) {
            case TransZoomLate:
                return Late(part);
            case TransZoomEarly:
                return std::pow(part, 0.2f);
            default:
                return part;
        }
    }
    static std::uint16_t ToAlpha(float part) { return static_cast<std::uint16_t>(part * 255); }
    static float Late(float part) { return std::pow(part, 5.0f); }

    std::uint32_t m_mode = 0;
    float m_amount = 0;
};

}  // namespace

HRESULT TransZoomStart(const STransition& transition, std::uint32_t mode, float amount) {
    return TransitionStart<CTWork_Trans_Zoom>(transition, 10, mode, amount);
}
