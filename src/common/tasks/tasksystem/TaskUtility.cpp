#include "tasksystem/TaskUtility.h"

#include "MainWindow.h"
#include "app/Log.h"
#include "tasksystem/TaskControler.h"

namespace {

GamePart currentPart = GamePart::None;

/// The scheduler for a call on the main thread; null, and a line in the log, for any other.
CTaskController* Controller(std::source_location where = std::source_location::current()) {
    if (TheTaskController && IsMainThread()) {
        return TheTaskController.get();
    }
    LogFail(E_WRONG_STATE, where);
    return nullptr;
}

}  // namespace

CTaskInfo* TaskCreate(TaskSlot* slot, std::u16string_view name) {
    if (!IsMainThread()) {
        LogFail(E_WRONG_STATE);
        return nullptr;
    }
    CTaskInfo* task = slot ? slot->Get() : nullptr;
    if (!task) {
        task = new CTaskInfo;  // the scheduler or TaskDestroy deletes it
        if (slot) {
            task->BindSlot(*slot);
        }
    }
    task->SetName(name);
    return task;
}

bool TaskAttach(CTaskInfo* parent, CTaskInfo* task) {
    CTaskController* const controller = Controller();
    return controller && controller->AttachTask(parent, task);
}

HRESULT TaskStart(CTaskInfo* parent, CTaskInfo* task, HRESULT setup, std::source_location where) {
    if (Failed(setup)) {
        TaskDestroy(task, where);
        return LogHr(setup, where);
    }
    return TaskAttach(parent, task) ? S_OK : LogFail(E_FAIL, where);
}

void TaskDestroy(CTaskInfo* task, std::source_location where) {
    if (!task) {
        return;
    }
    if (!IsMainThread()) {
        LogFail(E_WRONG_STATE);
        return;
    }
    if (task->BelongsToScheduler()) {
        TaskKill(task);
        return;
    }
    CTaskController::ReleaseBelow(*task, true);
    task->RunRelease();
    if (task->GetWork()) {
        LogPrint(Here(where), LogType::Error, u"ワークメモリが開放されていないようです。");
    }
    delete task;
}

STaskResult TaskReleaseWorkProc(CTaskInfo& task) {
    task.ResetHandlers();  // what ends together with the work still sends messages
    task.ClearWork();
    return TaskResult_Yield;
}

STaskResult TaskIdleProc(CTaskInfo& /*task*/) {
    return TaskResult_Yield;
}

STaskResult TaskStepNext(CTaskInfo& task) {
    task.SetStep(nullptr);
    return TaskResult_Yield;
}

bool TaskIsActive(const CTaskInfo* task) {
    return task && task->Has(TaskFlag::Active);
}

void TaskShow(CTaskInfo* task) {
    if (task) {
        task->Show();
    }
}

void TaskHide(CTaskInfo* task) {
    if (task) {
        task->Hide();
    }
}

void TaskSetActive(CTaskInfo* task, bool active) {
    if (task && active) {
        task->Activate();
    } else {
        TaskDeactivate(task);
    }
}

void TaskSetVisible(CTaskInfo* task, bool visible) {
    visible ? TaskShow(task) : TaskHide(task);
}

void TaskDeactivate(CTaskInfo* task) {
    if (task) {
        task->Deactivate();
    }
}

void TaskDeactivateDetach(CTaskInfo* task) {
    if (task) {
        task->Deactivate();
        task->DetachHandle();
    }
}

void TaskKill(CTaskInfo* task) {
    if (!task) {
        return;
    }
    TaskDeactivateDetach(task);
    task->RunRelease();
    task->SetReleaseCallback(TaskIdleProc);
    task->ResetHandlers();
    task->SetStep(TaskIdleProc);
}

bool TaskReleaseWork(CTaskInfo* task) {
    if (!task) {
        return true;
    }
    task->RunRelease();
    task->SetReleaseCallback(TaskIdleProc);
    if (task->GetWork()) {
        LogFail(E_FAIL);
        return false;
    }
    return true;
}

bool TaskSetDrawPriority(CTaskInfo* task, std::uint32_t priority) {
    CTaskController* const controller = Controller();
    return controller && controller->SetDrawPriority(task, priority);
}

CTaskInfo* TaskPushRoot(CTaskInfo* task) {
    CTaskController* const controller = Controller();
    return controller ? controller->SetPendingRoot(task) : nullptr;
}

bool TaskIsRootPending() {
    return TheTaskController && (TheTaskController->GetPendingRoot() || TheTaskController->GetFrameFlag());
}

bool TaskIsQuitDialogActive() {
    return TheTaskController && TheTaskController->IsQuitDialogActive();
}

int TaskGetDrawPass() {
    return TheTaskController ? TheTaskController->GetDrawPass() : 0;
}

HRESULT TaskAddCaptureTexture(CTexture* texture) {
    CTaskController* const controller = Controller();
    return controller ? controller->AddCaptureTexture(texture) : E_WRONG_STATE;
}

HRESULT TaskRemoveCaptureTexture(CTexture* texture) {
    CTaskController* const controller = Controller();
    if (!controller) {
        return E_WRONG_STATE;
    }
    return controller->RemoveCaptureTexture(texture) ? S_OK : S_FALSE;
}

CEsMosaicArea* TaskGetScreenArea() {
    CTaskController* const controller = Controller();
    return controller ? &controller->GetScreenArea() : nullptr;
}

void TaskSetFrameFlag(bool flag) {
    if (TheTaskController) {
        TheTaskController->SetFrameFlag(flag);
    }
}

void TaskSetCurrentPart(GamePart part) {
    currentPart = part;
}

GamePart TaskGetCurrentPart() {
    return currentPart;
}
