#include "battlecommon/BattleHud.h"

#include "app/FrameTimer.h"
#include "app/Log.h"

void CWork_BattleHud::Show(CTaskInfo& task, bool show, bool animate) {
    if (!animate) {
        m_hiding = false;
        fade.Set(0, 1, 1);  // ends a fade that still runs
        TaskSetVisible(&task, show);
        return;
    }
    const bool isVisible = task.Has(TaskFlag::Visible);
    if ((isVisible && !m_hiding) == show) {
        return;
    }
    SetFade(FadeTime, isVisible ? fade.Value() : 0.0f, show ? 1.0f : 0.0f);
    m_hiding = !show;
    if (show) {
        task.Show();
    }
}

void CWork_BattleHud::StepFade(CTaskInfo& task) {
    if (fade.IsRunning() && !fade.StepMs(TheFrameTimer.GetElapsed()) && m_hiding) {
        m_hiding = false;
        task.Hide();
    }
}

HRESULT BattleHudShow(CTaskInfo* task, bool show, bool animate) {
    CWork_BattleHud* work = nullptr;
    TRY(LogHr(GetWork(task, work)));
    work->Show(*task, show, animate);
    return S_OK;
}
