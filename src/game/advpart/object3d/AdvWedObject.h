// The story's 3D background: what its camera looks at, an animation, and the colour that lies over the screen while the
// animation has one. That colour only comes from saves; camera and animation run, but nothing draws what they show.
#pragma once

#include <cstdint>
#include <string_view>

#include "EffectTask.h"
#include "WedObjectParams.h"
#include "object3d/Object3DSubAnimation.h"

class CTWork_AdvWedObject final : public ITaskWork {
public:
    HRESULT Start(const SWedObjectParams& saved);
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

    /// `anim\NAME` in "o3d.arc". It stands at its start until it is played.
    HRESULT LoadAnimation(std::u16string_view name, bool loops);
    /// Fails without an animation.
    HRESULT Play();
    /// It stays at its last frame. One that loops never ends.
    bool IsPlaying() const { return m_isPlaying; }
    bool IsLoop() const { return m_animation.IsLoop(); }
    void SkipToEnd();
    void ClearAnimation();

    SWedObjectParams params;

private:
    CObject3DSubAnimation m_animation;
    bool m_isPlaying = false;
};

/// Hidden at first. Without saved parameters all are 0.
HRESULT AdvWedObjectCreate(const SEffectPlace& place, const SWedObjectParams& saved = {});
/// Scripts may ask for a background that they never made: E_NOT_INITIALISED.
HRESULT AdvWedObjectGetWork(const CTaskInfo* task, CTWork_AdvWedObject*& work);
