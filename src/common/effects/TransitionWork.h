// What all transitions share. Each derives a work that draws its current picture.
#pragma once

#include <algorithm>
#include <memory>

#include "EffectTask.h"
#include "Transition.h"
#include "directgraphics/BlendFunc.h"
#include "directgraphics/SpriteVertex.h"
#include "directgraphics/Texture.h"

class CTWork_TransitionBase : public ITaskWork {
public:
    static constexpr std::uint32_t MovePriority = 10010;
    static constexpr std::uint32_t LongestDuration = 30000;  // ms

    HRESULT Start(std::uint32_t duration) {
        m_duration = duration;
        return S_OK;
    }
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    bool OnDeviceLost(CTaskInfo& task);

protected:
    /// Inside a scene, over the new scene.
    virtual void DrawPicture() = 0;

    std::uint32_t GetElapsed() const { return m_elapsed; }
    std::uint32_t GetDuration() const { return m_duration; }
    float GetPart() const { return static_cast<float>(m_elapsed) / static_cast<float>(m_duration); }
    const CVTexture& GetOldScreen() const { return *m_oldScreen; }

private:
    HRESULT CaptureOldScreen();

    std::unique_ptr<CVTexture> m_oldScreen;
    bool m_started = false;
    std::uint32_t m_duration = 1;
    std::uint32_t m_elapsed = 0;
};

/// Draws the old or the new screen, with its top left corner at `place`.
void DrawScreenPicture(const CVTexture& screen, POINT place = {}, std::uint16_t alpha = 255,
                       std::uint32_t blend = GsBlendNormal);

/// E_TRANSITION_RUNNING while the slot's last transition runs; one that has just ended makes room.
HRESULT PrepareTransitionSlot(const TaskSlot& slot);

/// The arguments are those that the work's Start takes after the duration.
template <typename Work, typename... Args>
HRESULT TransitionStart(const STransition& transition, std::uint32_t shortest, const Args&... args) {
    TRY(PrepareTransitionSlot(transition.slot));
    const SEffectPlace place{transition.slot, transition.parent, CTWork_TransitionBase::MovePriority,
                             transition.drawPriority};
    const std::uint32_t duration = std::clamp(transition.duration, shortest, CTWork_TransitionBase::LongestDuration);
    TRY(EffectStart<Work>(place, duration, args...));
    transition.slot->SetDeviceLostCallback(WorkProc<&CTWork_TransitionBase::OnDeviceLost>);
    return S_OK;
}
