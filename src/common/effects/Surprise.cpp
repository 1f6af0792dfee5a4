#include "Surprise.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "ScreenCopies.h"
#include "app/FrameTimer.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "directgraphics/ScreenCopy.h"
#include "window/GameWindow.h"

namespace {

class CTaskWork_Surprise final : public ITaskWork {
public:
    HRESULT Start(const SSurprise& surprise) {
        m_surprise = surprise;
        m_surprise.duration = std::clamp(surprise.duration, 1u, 32767u);
        m_surprise.copyAlpha = std::min(surprise.copyAlpha, 255u);
        m_surprise.overlayAlpha = std::min(surprise.overlayAlpha, 255u);
        m_elapsed = 0;
        m_begun = false;
        return S_OK;
    }

    /// Its time begins with the second frame.
    STaskResult Step(CTaskInfo& task) {
        if (std::exchange(m_begun, true)) {
            m_elapsed += TheFrameTimer.GetElapsed();
        }
        if (m_elapsed >= m_surprise.duration) {
            task.Deactivate();
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        if (const CScene scene; scene && Succeeded(CopyScreen())) {
            const float part = static_cast<float>(m_elapsed) / static_cast<float>(m_surprise.duration);
            const float swelling = std::sin(part * std::numbers::pi_v<float>);
            DrawCopies(swelling);
            DrawOverlay(swelling);
        }
        return TaskResult_Yield;
    }

private:
    void DrawCopies(float swelling) const {
        constexpr std::int32_t CentreX = GameWindow::ClientWidth / 2;
        constexpr std::int32_t CentreY = GameWindow::ClientHeight / 2;

        MayFail(TheGraphics.SetConfiguredSampling(0));
        const std::uint32_t copies = std::min(m_surprise.extraCopies, 16u) + 1;
        for (std::uint32_t copy = 1; copy <= copies; ++copy) {
            const float larger = static_cast<float>(copy) * swelling;
            const std::uint32_t alpha = m_surprise.copyAlpha - m_surprise.copyAlpha * copy / copies;
            MayFail(GsDrawTexture(TheGraphics, std::nullopt, CentreX, CentreY, TheScreenCopyTexture.get(),
                                  GameWindow::ClientRect,
                                  {.pivotX = CentreX,
                                   .pivotY = CentreY,
                                   .scaleX = 1 + m_surprise.zoomStepX * larger,
                                   .scaleY = 1 + m_surprise.zoomStepY * larger},
                                  White, static_cast<std::uint16_t>(alpha), m_surprise.copyBlend));
        }
    }

    void DrawOverlay(float swelling) const {
        if (m_surprise.overlayAlpha == 0) {
            return;
        }
        const auto level = static_cast<std::uint32_t>(swelling * static_cast<float>(m_surprise.copyAlpha));
        MayFail(GsFillRect(TheGraphics, std::nullopt, {}, m_surprise.overlayColor,
                           static_cast<std::uint16_t>(m_surprise.overlayAlpha * level / 255), m_surprise.overlayBlend));
    }

    SSurprise m_surprise;
    std::uint32_t m_elapsed = 0;
    bool m_begun = false;
};

}  // namespace

HRESULT SurpriseStart(const SEffectPlace& place, const SSurprise& surprise) {
    return EffectStart<CTaskWork_Surprise>(place, surprise);
}
