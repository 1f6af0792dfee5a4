#include "battlecommon/BattleHud.h"

#include "app/FrameTimer.h"
#include "app/Log.h"

void CWork_BattleHud::Show(CTaskInfo& task, bool show, bool animate) {
    if (!animate) {
        m_hiding = false;
        fade.Set(0, 1, 1);  // also one that is about to fade out
        TaskSetVisible(&task, show);
        return;
    }
    const bool isShown = task.Has(TaskFlag::Visible) && !m_hiding;
    if (isShown == show) {
        return;
    }
    m_hiding = !show;
    if (show) {
        task.Show();
    }
    SetFade(FadeTime, show ? 0.0f : 1.0f, show ? 1.0f : 0.0f);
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
