#include "GameParts.h"

SGameParts TheGameParts;

namespace {

/// The work is only lent: the part still needs it when its screen goes.
STaskResult GiveBackWork(CTaskInfo& screen) {
    screen.ClearWork();
    return TaskResult_Yield;
}

}  // namespace

STaskResult EndPart(CTaskInfo& root, TaskProc next) {
    root.SetStep(next);
    root.ResetHandlers();
    if (!TaskReleaseWork(&root)) {
        return TaskResult_Error;
    }
    TaskSetCurrentPart(GamePart::None);
    return TaskResult_Yield;
}

CPartScreen::~CPartScreen() {
    if (m_task) {
        m_task->ClearWork();
        TaskDeactivateDetach(m_task);
    }
}

HRESULT CPartScreen::Show(CTaskInfo& root, TaskProc draw, std::uint32_t drawPriority) {
    CTaskInfo* const task = TaskCreate(&m_task, u"screen");
    if (!task || !root.GetWork()) {
        return LogFail(E_FAIL);
    }
    task->LendWork(*root.GetWork());
    task->SetStep(TaskIdleProc);
    task->SetReleaseCallback(GiveBackWork);
    task->SetDrawProc(draw);
    task->SetDrawPriority(drawPriority);
    if (!TaskAttach(&root, task)) {
        return LogFail(E_FAIL);
    }
    TaskShow(task);
    return S_OK;
}
