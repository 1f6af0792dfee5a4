#include "Vibrate.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "EffectBlock.h"
#include "ScreenCopies.h"
#include "app/FrameTimer.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "directgraphics/ScreenCopy.h"
#include "user/PadVibration.h"
#include "window/GameWindow.h"

namespace {

constexpr SaveTag BlockTag = MakeTag("VIBB");
constexpr std::int64_t One = 0x10000;

struct PatternPoint {
    std::int64_t x, y;
};
constexpr std::array<PatternPoint, 7> Pattern{{{-One, One / 2},
                                               {One, One * 3 / 4},
                                               {0, One / 2},
                                               {One / 4, 0},
                                               {-One / 2, -One / 2},
                                               {One / 4, -One / 4},
                                               {0, 0}}};

/// From fixed-point with 16 fractional bits.
float ToFloat(std::int64_t value) {
    return static_cast<float>(value) / One;
}

class CTaskWork_VibrateB final : public ITaskWork {
public:
    HRESULT Start(const SVibrateParam& param, bool honoursSetting);
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

    void Stop() {
        m_param.sustain = 0;
        m_param.cycles = 1;
    }

private:
    bool MayDecay() const;
    bool Decay(std::int64_t time);
    void Advance(std::int64_t time);
    std::int32_t GetOffset(std::int64_t from, std::int64_t to, std::int32_t amplitude) const;

    SVibrateParam m_param;
    bool m_honoursSetting = false;
    bool m_decays = false;
    std::uint32_t m_elapsed = 0;
    std::size_t m_step = 0;  ///< The point of the pattern that the picture moves to.
    std::int64_t m_phase = 0;
    PatternPoint m_from{};
    CPadVibration m_rumble;
};

HRESULT CTaskWork_VibrateB::Start(const SVibrateParam& param, bool honoursSetting) {
    constexpr std::uint32_t LongestSustain = 0xFFFFF;
    constexpr std::uint16_t RumbleStrength = 0x7FFF;

    m_param = param;
    m_param.sustain = param.cycles < 0 ? 0 : std::min(param.sustain, LongestSustain);
    if (m_param.sustain == 0) {
        m_param.cycles = SVibrateParam::Endless;
    }
    m_honoursSetting = honoursSetting;
    m_decays = false;
    m_elapsed = 0;
    m_step = 0;
    m_phase = 0;
    m_from = {};
    MayFail(ThePadVibManager.Register(m_rumble));  // fails when it is registered already: the vibration begins anew
    return m_rumble.Set(0, RumbleStrength, CPadVibration::Forever);
}

STaskResult CTaskWork_VibrateB::Step(CTaskInfo& task) {
    const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
    const std::int64_t seconds = elapsed * One / 1000;
    if (m_decays) {
        if (!Decay(seconds)) {
            task.Deactivate();
        }
    } else {
        m_elapsed = std::min(m_elapsed + elapsed, m_param.sustain);
        m_decays = MayDecay();
    }
    Advance(seconds);
    return TaskResult_Yield;
}

/// Without speed there are no steps to wait for.
bool CTaskWork_VibrateB::MayDecay() const {
    const bool stepsAreDone = m_param.cycles == 0 || (m_param.speed <= 0 && m_param.cycles != SVibrateParam::Endless);
    return m_elapsed == m_param.sustain && stepsAreDone;
}

/// Each amount goes towards 0. False when all are there.
bool CTaskWork_VibrateB::Decay(std::int64_t time) {
    const auto fall = [time](std::int32_t& amount, std::int32_t rate) {
        const std::int64_t step = rate * time >> 16;
        if (step < 0 || std::abs(std::int64_t{amount}) <= step) {
            amount = 0;
        } else {
            amount -= static_cast<std::int32_t>(amount > 0 ? step : -step);
        }
    };
    fall(m_param.amplitudeX, m_param.decayX);
    fall(m_param.amplitudeY, m_param.decayY);
    fall(m_param.zoomX, m_param.zoomXDecay);
    fall(m_param.zoomY, m_param.zoomYDecay);
    fall(m_param.rotation, m_param.rotationDecay);
    return m_param.amplitudeX != 0 || m_param.amplitudeY != 0 || m_param.zoomX != 0 || m_param.zoomY != 0 ||
           m_param.rotation != 0;
}

void CTaskWork_VibrateB::Advance(std::int64_t time) {
    m_phase += std::max(m_param.speed, 0) * time >> 16;
    if (m_phase < One) {
        return;
    }
    m_phase = 0;
    if (m_param.cycles > 0) {
        --m_param.cycles;
    }
    m_from = Pattern[m_step];
    m_step = (m_step + 1) % Pattern.size();
}

std::int32_t CTaskWork_VibrateB::GetOffset(std::int64_t from, std::int64_t to, std::int32_t amplitude) const {
    return static_cast<std::int32_t>((from + ((to - from) * m_phase >> 16)) * amplitude >> 32);
}

/// Zoom and rotation grow in one step and shrink in the next. In the middle of each the rotation changes sides.
STaskResult CTaskWork_VibrateB::Draw(CTaskInfo& /*task*/) {
    if (!IsEffectShown(m_honoursSetting)) {
        return TaskResult_Yield;
    }
    const CScene scene;
    if (!scene || Failed(CopyScreen())) {
        return TaskResult_Yield;
    }
    constexpr std::int32_t CentreX = GameWindow::ClientWidth / 2;
    constexpr std::int32_t CentreY = GameWindow::ClientHeight / 2;
    const std::int64_t ramp = m_step % 2 == 0 ? m_phase : One - m_phase;
    const std::int64_t angle = m_param.rotation * ramp >> 16;
    const SGsTransform transform{.pivotX = CentreX,
                                 .pivotY = CentreY,
                                 .scaleX = ToFloat(One + (m_param.zoomX * ramp >> 16)),
                                 .scaleY = ToFloat(One + (m_param.zoomY * ramp >> 16)),
                                 .rotation = ToFloat(m_phase < One / 2 ? -angle : angle)};
    const PatternPoint& to = Pattern[m_step];
    MayFail(TheGraphics.SetConfiguredSampling(0));
    MayFail(GsDrawTexture(TheGraphics, std::nullopt, CentreX + GetOffset(m_from.x, to.x, m_param.amplitudeX),
                          CentreY + GetOffset(m_from.y, to.y, m_param.amplitudeY), TheScreenCopyTexture.get(),
                          GameWindow::ClientRect, transform));
    return TaskResult_Yield;
}

}  // namespace

HRESULT VibrateStart(const SEffectPlace& place, const SVibrateParam& param, bool honoursSetting) {
    return EffectStart<CTaskWork_VibrateB>(place, param, honoursSetting);
}

HRESULT VibrateStop(CTaskInfo* task) {
    CTaskWork_VibrateB* vibration = nullptr;
    TRY(GetWork(task, vibration));
    vibration->Stop();
    return S_OK;
}

HRESULT VibrateSave(File& file, const SVibrateParam& param) {
    return WriteEffectBlock(file, BlockTag, param);
}

HRESULT VibrateLoad(File& file, SVibrateParam& param) {
    return ReadEffectBlock(file, BlockTag, param);
}
