#include "Flash.h"

#include <algorithm>
#include <array>

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"

namespace {

class CTaskWork_Flash final : public ITaskWork {
public:
    HRESULT Start(const SFlash& flash);
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

private:
    enum class PhaseKind : std::uint8_t { Rise, Hold, Fall };
    struct Phase {
        PhaseKind kind;
        std::uint32_t duration;
        bool wasShown = false;
    };

    void AddPhase(PhaseKind kind, std::uint32_t duration) { m_phases[m_phaseCount++] = {kind, duration}; }
    /// False after the last repetition.
    bool LeavePhase();
    std::uint32_t GetAlpha(const Phase& phase, std::uint32_t elapsed) const;

    SFlash m_flash;
    std::array<Phase, 3> m_phases{};
    std::size_t m_phaseCount = 0;
    std::size_t m_phase = 0;
    std::uint32_t m_elapsed = 0;  ///< In the phase.
    std::uint32_t m_repetitionsDone = 0;
    std::uint32_t m_alpha = 0;
};

HRESULT CTaskWork_Flash::Start(const SFlash& flash) {
    if (flash.repetitions == 0) {
        return LogFail(E_INVALIDARG);
    }
    *this = {};
    m_flash = flash;
    if (flash.rise != 0) {
        AddPhase(PhaseKind::Rise, flash.rise);
    }
    if (flash.hold != 0 || flash.rise == 0) {
        AddPhase(PhaseKind::Hold, flash.hold);
    }
    if (flash.fall != 0) {
        AddPhase(PhaseKind::Fall, flash.fall);
    }
    return S_OK;
}

/// A phase is left only after a frame has shown it. The frame that leaves it still shows its end, if the flash goes on.
STaskResult CTaskWork_Flash::Step(CTaskInfo& task) {
    Phase& phase = m_phases[m_phase];
    m_elapsed = std::min(m_elapsed + TheFrameTimer.GetElapsed(), phase.duration);
    m_alpha = GetAlpha(phase, m_elapsed);
    if (m_elapsed == phase.duration && phase.wasShown && !LeavePhase()) {
        task.Deactivate();
    }
    phase.wasShown = true;
    return TaskResult_Yield;
}

bool CTaskWork_Flash::LeavePhase() {
    m_elapsed = 0;
    if (++m_phase < m_phaseCount) {
        return true;
    }
    m_phase = 0;
    for (Phase& phase : m_phases) {
        phase.wasShown = false;
    }
    return ++m_repetitionsDone < m_flash.repetitions;
}

std::uint32_t CTaskWork_Flash::GetAlpha(const Phase& phase, std::uint32_t elapsed) const {
    if (phase.kind == PhaseKind::Hold) {
        return m_flash.maxAlpha;
    }
    const auto part = static_cast<std::uint32_t>(std::uint64_t{elapsed} * m_flash.maxAlpha / phase.duration);
    return phase.kind == PhaseKind::Rise ? part : m_flash.maxAlpha - part;
}

STaskResult CTaskWork_Flash::Draw(CTaskInfo& /*task*/) {
    if (const CScene scene; scene) {
        const auto alpha = static_cast<std::uint16_t>(std::min(m_alpha, 255u));
        MayFail(GsFillRect(TheGraphics, std::nullopt, {}, m_flash.color, alpha, m_flash.blend));
    }
    return TaskResult_Yield;
}

}  // namespace

HRESULT FlashStart(const SEffectPlace& place, const SFlash& flash) {
    return EffectStart<CTaskWork_Flash>(place, flash);
}
