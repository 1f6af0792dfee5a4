#include "SystemCommonFunctions.h"

#include "Fade.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveDeque.h"
#include "savecontrol/SaveThumbnail.h"
#include "savedatawindow/SaveDataWindow.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/StaticSe.h"
#include "tasksystem/TaskUtility.h"
#include "userinterface/InputLayer.h"
#include "windowcontrol/Dialogs.h"

namespace {

constexpr std::uint32_t FadeTime = 200;  // ms
constexpr std::uint32_t FadePriority = 0xFFFFFFF0;
constexpr std::uint32_t QuestionMovePriority = 10;
constexpr std::int32_t Yes = 1;

class CTWork_SystemCommonFunctions final : public ITaskWork {
public:
    explicit CTWork_SystemCommonFunctions(bool* byMouse) : m_byMouse(byMouse) {}
    ~CTWork_SystemCommonFunctions() override {
        TaskKill(m_dialog);
        TaskKill(m_fade);
    }

    bool TakeInput() { return m_layer.Push(); }
    static TaskProc FirstStep(SystemFunction function);

private:
    STaskResult StepCapture(CTaskInfo& task);
    STaskResult StepQuickSave(CTaskInfo& task);
    STaskResult StepAskQuickLoad(CTaskInfo& task);
    STaskResult StepQuickLoad(CTaskInfo& task);
    STaskResult StepAskReturn(CTaskInfo& task);
    STaskResult StepReturn(CTaskInfo& task);
    STaskResult StepFade(CTaskInfo& task);
    STaskResult StepEnd(CTaskInfo& task) { return End(task, SystemFunctionCode::Over); }

    STaskResult End(CTaskInfo& task, std::int32_t code, std::uint32_t slot = 0);

    bool* const m_byMouse;
    std::int32_t m_answer = 0;
    GsUIF::CInputLayer m_layer;
    TaskSlot m_dialog;
    TaskSlot m_fade;
};

using Work = CTWork_SystemCommonFunctions;

TaskProc Work::FirstStep(SystemFunction function) {
    switch (function) {
        case SystemFunction::QuickSave:
            return WorkProc<&Work::StepCapture>;
        case SystemFunction::QuickLoad:
            return WorkProc<&Work::StepAskQuickLoad>;
        case SystemFunction::ReturnToTitle:
            return WorkProc<&Work::StepAskReturn>;
        default:
            return WorkProc<&Work::StepEnd>;
    }
}

STaskResult Work::End(CTaskInfo& task, std::int32_t code, std::uint32_t slot) {
    m_layer.Pop();
    task.SetStep(TaskIdleProc);
    SSystemFunctionEvent event;
    event.code = code;
    event.slot = slot;
    task.NotifyParent(event);
    return TaskResult_Yield;
}

// Quick save: the picture for it is that of the frame drawn next.

STaskResult Work::StepCapture(CTaskInfo& task) {
    MayFail(LogHr(SaveDataCaptureScreen()));
    task.SetStep(WorkProc<&Work::StepQuickSave>);
    return TaskResult_Yield;
}

STaskResult Work::StepQuickSave(CTaskInfo& task) {
    if (TaskIsRootPending()) {
        return TaskResult_Yield;
    }
    MayFail(LogHr(SaveDataMakeThumbnail()));
    if (QuickSaveExecute()) {
        MayFail(SaveDataWindowQuickSaveNotice(m_byMouse));
    }
    return StepEnd(task);
}

// Quick load.

STaskResult Work::StepAskQuickLoad(CTaskInfo& task) {
    if (TaskIsRootPending()) {
        return TaskResult_Yield;
    }
    const HRESULT hr = QueryDialogInterCreate({.text = u"將要進行快速讀取。是否決定要這麼做？",
                                               .labels = {u"是", u"取消"},
                                               .defaultButton = 2,
                                               .canCancel = true,
                                               .confirm = Confirm::QuickLoad,
                                               .silent = true},
                                              m_answer, m_byMouse);
    if (hr == S_FALSE) {
        m_answer = Yes;
    }
    task.SetStep(WorkProc<&Work::StepQuickLoad>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

/// Not before the question, which holds the game, was answered.
STaskResult Work::StepQuickLoad(CTaskInfo& task) {
    const std::uint32_t slot = m_answer == Yes ? AutoSaveGetNewestQuickSlot() : 0;
    if (slot == 0) {
        return StepEnd(task);
    }
    PlaySystemSe(SystemSe::Load);
    return End(task, SystemFunctionCode::LoadSlot, slot);
}

// The way back to the title.

STaskResult Work::StepAskReturn(CTaskInfo& task) {
    const HRESULT hr = QueryDialogEsCreate(m_dialog, &task,
                                           {.text = u"是否決定要返回遊戲選單？",
                                            .labels = {u"是", u"取消"},
                                            .defaultButton = 2,
                                            .canCancel = true,
                                            .confirm = Confirm::ReturnToTitle,
                                            .movePriority = QuestionMovePriority,
                                            .drawPriority = task.GetDrawPriority() + 1,
                                            .silent = true},
                                           m_answer, m_byMouse);
    if (hr == S_FALSE) {
        m_answer = Yes;
    }
    task.SetStep(WorkProc<&Work::StepReturn>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult Work::StepReturn(CTaskInfo& task) {
    if (TaskIsActive(m_dialog)) {
        return TaskResult_Yield;
    }
    if (m_answer != Yes) {
        return StepEnd(task);
    }
    task.SetStep(WorkProc<&Work::StepFade>);
    const HRESULT hr = FadeStart({m_fade, &task, 0, FadePriority}, {.duration = FadeTime});
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

/// An impatient player gets the black screen at once.
STaskResult Work::StepFade(CTaskInfo& task) {
    if (FadeIsRunning(m_fade) && ScenarioIsAnyInput()) {
        MayFail(FadeCoverBlack(m_fade, &task));
    }
    return FadeIsRunning(m_fade) ? TaskResult_Yield : End(task, SystemFunctionCode::ReturnToTitle);
}

}  // namespace

HRESULT SystemCommonFunctionsCreate(TaskSlot& slot, CTaskInfo* parent, const SSystemFunction& function, bool* byMouse) {
    TaskKill(slot);
    CTaskInfo* const task = TaskCreate(&slot, u"SystemFunction");
    auto* const work = TaskAttachWork<CTWork_SystemCommonFunctions>(task, TaskReleaseWorkProc, byMouse);
    if (!work || !work->TakeInput()) {
        TaskDestroy(task);
        return LogFail(E_FAIL);
    }
    task->SetMovePriority(function.movePriority);
    task->SetDrawPriority(function.drawPriority);
    task->SetStep(CTWork_SystemCommonFunctions::FirstStep(function.function));
    return TaskAttach(parent, task) ? S_OK : LogFail(E_FAIL);
}
