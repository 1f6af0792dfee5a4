#include "Smooth.h"

#include <algorithm>

#include "EffectBlock.h"
#include "ScreenCopies.h"
#include "directgraphics/Scene.h"
#include "directgraphics/ScreenCopy.h"
#include "systemoption/SystemInf.h"
#include "window/GameWindow.h"

namespace {

constexpr SaveTag BlockTag = MakeTag("SMTH");

class CTaskWork_Smooth final : public ITaskWork {
public:
    HRESULT Start(const SSmoothParam& param) {
        m_param = param;
        return m_smooth.Init(param.steps);
    }
    STaskResult Step(CTaskInfo& /*task*/) { return TaskResult_Yield; }
    STaskResult Draw(CTaskInfo& /*task*/) {
        if (const CScene scene; scene) {
            MayFail(m_smooth.Draw(m_param.offset, m_param.strength));
        }
        return TaskResult_Yield;
    }

private:
    SSmoothParam m_param;
    CSmooth m_smooth;
};

}  // namespace

HRESULT CSmooth::Init(std::uint32_t steps) {
    if (steps == 0 || steps > MaxSteps) {
        return LogFail(E_INVALIDARG);
    }
    m_steps = 0;
    TRY(LogHr(m_copies.Allocate(2 * steps)));
    m_steps = steps;
    return S_OK;
}

HRESULT CSmooth::Draw(std::int32_t offset, std::uint32_t strength) {
    if (m_steps == 0) {
        return LogFail(E_NOT_INITIALISED);
    }
    const std::uint32_t alpha = std::min(strength & 0xFFFF, 255u);
    if (offset == 0 || alpha == 0 || !TheSystemInf.IsGradualEffectEnabled()) {
        return S_OK;
    }
    // Further away no copy touches the screen.
    const std::int32_t distance = std::clamp(offset, -GameWindow::ClientWidth, +GameWindow::ClientWidth);
    TheGraphics.SetFullViewport();
    TheGraphics.ApplyDefaultStates();
    TRY(LogHr(TheGraphics.SetConfiguredSampling(0)));
    TRY(CopyScreen());
    TRY(DrawPass(distance, 0, alpha));
    TRY(CopyScreen());
    return DrawPass(0, distance, alpha);
}

HRESULT CSmooth::DrawPass(std::int32_t x, std::int32_t y, std::uint32_t strength) {
    constexpr float Falloff = 0.24f;

    m_copies.Clear();
    m_copies.SetTexture(TheScreenCopyTexture.get());
    const auto places = static_cast<float>(2 * m_steps + 2);
    for (std::uint32_t place = 1; place <= 2 * m_steps; ++place) {
        const auto step = static_cast<std::int32_t>((place + 1) / 2);
        const std::int32_t side = place % 2 != 0 ? step : -step;
        const std::uint16_t alpha = GetCopyAlpha(strength, static_cast<float>(place) / places, Falloff);
        TRY(m_copies.AddSimple(side * x, side * y, GameWindow::ClientRect, alpha));
    }
    return m_copies.FlushTo(TheGraphics);
}

HRESULT SmoothStart(const SEffectPlace& place, const SSmoothParam& param) {
    return EffectStart<CTaskWork_Smooth>(place, param);
}

HRESULT SmoothSave(File& file, const SSmoothParam& param) {
    return WriteEffectBlock(file, BlockTag, param);
}

HRESULT SmoothLoad(File& file, SSmoothParam& param) {
    return ReadEffectBlock(file, BlockTag, param);
}
