// What the elements of the battle's display have in common: they fade in and out.
#pragma once

#include "battlecommon/BattleTask.h"

class CWork_BattleHud : public CWork_Battle {
public:
    static constexpr std::uint32_t FadeTime = 500;

    CWork_BattleHud() { fade.Set(0, 1, 1); }

    /// At once, or with `animate` by a fade. What is shown or hidden already stays so.
    void Show(CTaskInfo& task, bool show, bool animate);
    /// In each step.
    void StepFade(CTaskInfo& task);
    std::uint8_t GetAlpha() const { return static_cast<std::uint8_t>(fade.Value() * 255); }

private:
    bool m_hiding = false;
};

/// TCtrlChild_..._Show of all of them. E_INVALIDARG without a task.
HRESULT BattleHudShow(CTaskInfo* task, bool show, bool animate);
