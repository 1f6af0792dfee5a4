#include "SystemCommonFunctions.h"

#include <functional>

#include "BackLog.h"
#include "ConfigMode.h"
#include "Fade.h"
#include "app/FrameTimer.h"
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

class CTWork_SystemCommonFunctions final : public ITaskWork {
public:
    CTWork_SystemCommonFunctions(const SSystemFunction& function, bool* byMouse)
        : m_byMouse(byMouse),
          m_saveWindow{.mode = function.function == SystemFunction::Load ? SaveWindowMode::Load : SaveWindowMode::Save,
                       .noSave = function.noSave,
                       .noLoad = function.noLoad && !function.noSave,
                       .captureScreen = function.captureScreen,
                       .leaveInBlack = true,
                       .openedByMouse = IsByMouse()} {}
    ~CTWork_SystemCommonFunctions() override {
        TaskKill(m_dialog);
        TaskKill(m_fade);
    }

    bool TakeInput() { return m_layer.Push(); }
    static TaskProc FirstStep(SystemFunction function);

private:
    STaskResult StepOpenSaveWindow(CTaskInfo& task);
    STaskResult StepSaveWindowClosed(CTaskInfo& task);
    STaskResult StepOpenBackLog(CTaskInfo& task);
    STaskResult StepOpenSettings(CTaskInfo& task);
    STaskResult StepScreenClosed(CTaskInfo& task);
    STaskResult StepCapture(CTaskInfo& task);
    STaskResult StepQuickSave(CTaskInfo& task);
    STaskResult StepAskQuickLoad(CTaskInfo& task);
    STaskResult StepQuickLoad(CTaskInfo& task);
    STaskResult StepAskReturn(CTaskInfo& task);
    STaskResult StepReturn(CTaskInfo& task);
    STaskResult StepFade(CTaskInfo& task);
    STaskResult StepEnd(CTaskInfo& task) { return End(task, SystemFunctionCode::Over); }

    bool IsByMouse() const { return m_byMouse && *m_byMouse; }
    /// Calls `open` as soon as no other screen is about to open. The step `afterwards` runs when the screen has closed.
    STaskResult OpenScreen(CTaskInfo& task, const std::function<HRESULT()>& open, TaskProc afterwards);
    static void Notify(CTaskInfo& task, std::int32_t code, std::uint32_t slot = 0);
    STaskResult End(CTaskInfo& task, std::int32_t code, std::uint32_t slot = 0);

    bool* const m_byMouse;
    SSaveDataWindowParam m_saveWindow;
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
        case SystemFunction::Backlog:
            return WorkProc<&Work::StepOpenBackLog>;
        case SystemFunction::Settings:
            return WorkProc<&Work::StepOpenSettings>;
        default:
            return WorkProc<&Work::StepOpenSaveWindow>;
    }
}

void Work::Notify(CTaskInfo& task, std::int32_t code, std::uint32_t slot) {
    SSystemFunctionEvent event;
    event.code = code;
    event.slot = slot;
    task.NotifyParent(event);
}

STaskResult Work::End(CTaskInfo& task, std::int32_t code, std::uint32_t slot) {
    m_layer.Pop();
    task.SetStep(TaskIdleProc);
    Notify(task, code, slot);
    return TaskResult_Yield;
}

// Screens.

STaskResult Work::OpenScreen(CTaskInfo& task, const std::function<HRESULT()>& open, TaskProc afterwards) {
    if (TaskIsRootPending()) {
        return TaskResult_Yield;
    }
    TheFrameTimer.Skip();
    const HRESULT hr = open();
    task.SetStep(afterwards);
    Notify(task, SystemFunctionCode::ScreenOpened);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult Work::StepOpenBackLog(CTaskInfo& task) {
    return OpenScreen(
        task, [this] { return BackLogOpen(IsByMouse()); }, WorkProc<&Work::StepScreenClosed>);
}
STaskResult Work::StepOpenSettings(CTaskInfo& task) {
    return OpenScreen(task, ConfigModeStart, WorkProc<&Work::StepScreenClosed>);
}
STaskResult Work::StepScreenClosed(CTaskInfo& task) {
    TheFrameTimer.Skip();
    Notify(task, SystemFunctionCode::ScreenClosed);
    return StepEnd(task);
}

STaskResult Work::StepOpenSaveWindow(CTaskInfo& task) {
    return OpenScreen(
        task, [this] { return SaveDataWindowOpen(m_saveWindow); }, WorkProc<&Work::StepSaveWindowClosed>);
}

/// When the player leaves the running game, the save screen has ended in black, and it stays black.
STaskResult Work::StepSaveWindowClosed(CTaskInfo& task) {
    const bool toTitle = m_saveWindow.mode == SaveWindowMode::ReturnToMenu;
    const bool loads =
        m_saveWindow.mode == SaveWindowMode::Load && m_saveWindow.resultSlot != SSaveDataWindowParam::Closed;
    if (!toTitle && !loads) {
        return StepScreenClosed(task);
    }
    TheFrameTimer.Skip();
    MayFail(LogHr(FadeCoverBlack(m_fade, &task)));
    Notify(task, SystemFunctionCode::ScreenClosed);
    return toTitle ? End(task, SystemFunctionCode::ReturnToTitle)
                   : End(task, SystemFunctionCode::LoadSlot, static_cast<std::uint32_t>(m_saveWindow.resultSlot));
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
    const HRESULT hr = SaveDataWindowQuickLoadQuery(m_answer, m_byMouse);
    if (hr == S_FALSE) {
        m_answer = AnswerYes;
    }
    task.SetStep(WorkProc<&Work::StepQuickLoad>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

/// Runs when the question has been answered: until then, it holds the game.
STaskResult Work::StepQuickLoad(CTaskInfo& task) {
    const std::uint32_t slot = m_answer == AnswerYes ? AutoSaveGetNewestQuickSlot() : 0;
    if (slot == 0) {
        return StepEnd(task);
    }
    PlaySystemSe(SystemSe::Load);
    return End(task, SystemFunctionCode::LoadSlot, slot);
}

// The way back to the title.

STaskResult Work::StepAskReturn(CTaskInfo& task) {
    const HRESULT hr = QueryDialogEsCreate(m_dialog, &task,
                                           YesOrCancel({.text = u"是否決定要返回遊戲選單？",
                                                        .confirm = Confirm::ReturnToTitle,
                                                        .movePriority = QuestionMovePriority,
                                                        .drawPriority = task.GetDrawPriority() + 1,
                                                        .silent = true}),
                                           m_answer, m_byMouse);
    if (hr == S_FALSE) {
        m_answer = AnswerYes;
    }
    task.SetStep(WorkProc<&Work::StepReturn>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult Work::StepReturn(CTaskInfo& task) {
    if (TaskIsActive(m_dialog)) {
        return TaskResult_Yield;
    }
    if (m_answer != AnswerYes) {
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
    auto* const work = TaskAttachWork<CTWork_SystemCommonFunctions>(task, TaskReleaseWorkProc, function, byMouse);
    if (!work || !work->TakeInput()) {
        TaskDestroy(task);
        return LogFail(E_FAIL);
    }
    task->SetMovePriority(function.movePriority);
    task->SetDrawPriority(function.drawPriority);
    task->SetStep(CTWork_SystemCommonFunctions::FirstStep(function.function));
    return TaskAttach(parent, task) ? S_OK : LogFail(E_FAIL);
}
