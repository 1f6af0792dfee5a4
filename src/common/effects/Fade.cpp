#include "Fade.h"

#include <algorithm>

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"

namespace {

constexpr std::uint32_t LongestFade = 30000;  // ms

class CTWork_Fade final : public ITaskWork {
public:
    HRESULT Start(const SFade& fade) {
        m_fade = fade;
        m_fade.duration = std::clamp(fade.duration, 1u, LongestFade);
        m_elapsed = fade.duration == 0 ? 1 : 0;
        m_paused = false;
        return S_OK;
    }

    STaskResult Step(CTaskInfo& /*task*/) {
        if (!m_paused) {
            m_elapsed = std::min(m_elapsed + TheFrameTimer.GetElapsed(), m_fade.duration);
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        if (const CScene scene; scene) {
            MayFail(GsFillRect(TheGraphics, std::nullopt, {}, m_fade.color, GetAlpha(), m_fade.blend));
        }
        return TaskResult_Yield;
    }

    bool IsRunning() const { return m_elapsed < m_fade.duration; }
    void SetPause(bool pause) { m_paused = pause; }

private:
    std::uint16_t GetAlpha() const {
        const auto part = static_cast<std::int32_t>(m_elapsed * 4096 / m_fade.duration);
        return static_cast<std::uint16_t>(m_fade.reveal ? 255 + (part * -255 >> 12) : part * 255 >> 12);
    }

    SFade m_fade;
    std::uint32_t m_elapsed = 0;
    bool m_paused = false;
};

}  // namespace

HRESULT FadeStart(const SEffectPlace& place, const SFade& fade) {
    if (fade.blend >= GsBlendCount) {
        return LogFail(E_INVALIDARG);
    }
    return EffectStart<CTWork_Fade>(place, fade);
}

HRESULT FadeCoverBlack(TaskSlot& slot, CTaskInfo* parent) {
    constexpr std::uint32_t NearlyLast = 0xFFFFFFF0;
    return FadeStart({slot, parent, 0, NearlyLast}, {});
}

bool FadeIsRunning(const CTaskInfo* task) {
    CTWork_Fade* fade = nullptr;
    return Succeeded(GetWork(task, fade)) && fade->IsRunning();
}

HRESULT FadeSetPause(CTaskInfo* task, bool pause) {
    if (!task) {
        return S_FALSE;
    }
    CTWork_Fade* fade = nullptr;
    TRY(GetWork(task, fade));
    fade->SetPause(pause);
    return S_OK;
}
