#include "MaskFade.h"

#include <algorithm>

#include "DungeonTables.h"
#include "DungeonTime.h"
#include "VGSSVTexture.h"
#include "app/Log.h"
#include "app/StringUtility.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"

namespace {

constexpr std::uint32_t LongestFade = 30000;  // ms
constexpr std::int32_t MaskCount = 77;

class CTWork_MaskFade final : public ITaskWork {
public:
    HRESULT Start(const SMaskFade& fade) {
        if (fade.mask < 1 || fade.mask > MaskCount) {
            return LogFail(E_INVALIDARG);
        }
        m_fade = fade;
        m_fade.duration = std::clamp(fade.duration, 1u, LongestFade);
        m_elapsed = fade.duration == 0 ? 1 : 0;
        m_paused = false;
        m_mask.Release();
        MayFail(m_mask.Load(DungeonArchive, u"efmask.wag", FormatString(u"EFMSK_%02d.png", fade.mask)));
        MayFail(m_mask.UpdateTexture());
        return S_OK;
    }

    STaskResult Step(CTaskInfo& /*task*/) {
        if (!m_paused) {
            m_elapsed = std::min(m_elapsed + GetDungeonTime().step, m_fade.duration);
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        const int alpha = GetAlpha();
        if (const CScene scene; scene && alpha != 0) {
            if (!m_mask.GetVTexture()) {
                Fill(alpha);
                return TaskResult_Yield;
            }
            // The mask appears first, then the plain colour over it; they vanish the other way round.
            DrawMask(std::min(2 * alpha, 255));
            Fill(std::max(2 * alpha - 256, 0));
        }
        return TaskResult_Yield;
    }

    bool IsRunning() const { return m_elapsed < m_fade.duration; }
    void SetPause(bool pause) { m_paused = pause; }

private:
    int GetAlpha() const {
        const auto part = static_cast<int>(m_elapsed * 4096 / m_fade.duration);
        return m_fade.reveal ? 255 + (part * -255 >> 12) : part * 255 >> 12;
    }
    void DrawMask(int alpha) const {
        constexpr RECT Shown{1, 1, 80, 60};
        constexpr SGsTransform WholeScreen{.scaleX = 800.0f / Shown.Width(), .scaleY = 600.0f / Shown.Height()};
        MayFail(GsDrawTexture(TheGraphics, std::nullopt, 0, 0, m_mask.GetVTexture(), Shown, WholeScreen, m_fade.color,
                              static_cast<std::uint16_t>(alpha), m_fade.color == Black ? GsBlendMulti : GsBlendAdd));
    }
    void Fill(int alpha) const {
        if (alpha != 0) {
            MayFail(GsFillRect(TheGraphics, std::nullopt, {}, m_fade.color, static_cast<std::uint16_t>(alpha)));
        }
    }

    SMaskFade m_fade;
    std::uint32_t m_elapsed = 0;
    bool m_paused = false;
    CVGSSVTexture m_mask;
};

}  // namespace

HRESULT MaskFadeStart(const SEffectPlace& place, const SMaskFade& fade) {
    return EffectStart<CTWork_MaskFade>(place, fade);
}

bool MaskFadeIsRunning(const CTaskInfo* task) {
    CTWork_MaskFade* fade = nullptr;
    return Succeeded(GetWork(task, fade)) && fade->IsRunning();
}

HRESULT MaskFadeSetPause(CTaskInfo* task, bool pause) {
    if (!task) {
        return S_FALSE;
    }
    CTWork_MaskFade* fade = nullptr;
    TRY(GetWork(task, fade));
    fade->SetPause(pause);
    return S_OK;
}
