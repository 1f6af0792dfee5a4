#include "Shake.h"

#include <algorithm>
#include <cmath>

#include "EffectBlock.h"
#include "ScreenCopies.h"
#include "animationcontrol/ShakeWave.h"
#include "app/FrameTimer.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "directgraphics/ScreenCopy.h"
#include "window/GameWindow.h"

namespace {

constexpr SaveTag BlockTag = MakeTag("SHAK");

class CTaskWork_Shake final : public ITaskWork {
public:
    HRESULT Start(const SShakeParam& param, bool honoursSetting) {
        if (param.wave > static_cast<std::uint32_t>(CShakeWave::Form::Sine)) {
            return LogFail(E_INVALIDARG);
        }
        m_param = param;
        m_honoursSetting = honoursSetting;
        m_wave.Start(CShakeWave::Form{param.wave}, param.period);
        return S_OK;
    }

    STaskResult Step(CTaskInfo& task) {
        m_wave.Advance(TheFrameTimer.GetElapsed());
        if (m_param.swings == 0) {
            m_wave.ForgetWholeWaves();
        } else if (m_wave.GetHalfWaves() >= m_param.swings) {
            task.Deactivate();
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        if (!IsEffectShown(m_honoursSetting)) {
            return TaskResult_Yield;
        }
        if (const CScene scene; scene && Succeeded(CopyScreen())) {
            MayFail(TheGraphics.SetConfiguredSampling(0));
            MayFail(GsDrawTexture(TheGraphics, std::nullopt, GetOffset(m_param.amplitudeX),
                                  GetOffset(m_param.amplitudeY), TheScreenCopyTexture.get(), GameWindow::ClientRect));
        }
        return TaskResult_Yield;
    }

    void EndWithin(std::uint32_t swings) {
        m_param.swings = swings != 0 ? swings : m_wave.GetHalfWaves() + 1;
        m_param.decay = swings != 0;
    }

private:
    std::int32_t GetOffset(std::int32_t amplitude) const {
        constexpr double OutOfSight = 0x10000;
        return static_cast<std::int32_t>(
            std::clamp(m_wave.GetDisplacement() * GetStrength() * amplitude, -OutOfSight, OutOfSight));
    }

    float GetStrength() const {
        if (!m_param.decay || m_param.swings == 0) {
            return 1;
        }
        return 1 - std::sqrt(static_cast<float>(m_wave.GetHalfWaves()) / static_cast<float>(m_param.swings));
    }

    SShakeParam m_param;
    bool m_honoursSetting = false;
    CShakeWave m_wave;
};

}  // namespace

HRESULT ShakeStart(const SEffectPlace& place, const SShakeParam& param, bool honoursSetting) {
    return EffectStart<CTaskWork_Shake>(place, param, honoursSetting);
}

HRESULT ShakeSetAmount(CTaskInfo* task, std::uint32_t swings) {
    CTaskWork_Shake* shake = nullptr;
    TRY(GetWork(task, shake));
    shake->EndWithin(swings);
    return S_OK;
}

HRESULT ShakeSave(File& file, const SShakeParam& param) {
    return WriteEffectBlock(file, BlockTag, param);
}

HRESULT ShakeLoad(File& file, SShakeParam& param) {
    return ReadEffectBlock(file, BlockTag, param);
}
