#include "QuitConfirmation.h"

#include <algorithm>

#include "MainWindow.h"
#include "SettingDialog.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/Dialogs.h"

namespace {

constexpr std::int32_t Dim = 128;  // while the game asks
constexpr std::int32_t Dark = 255;
constexpr std::uint32_t DimTime = 200;  // ms
constexpr std::uint32_t EndTime = 500;  // ms

class CTWork_EndConfirmation final : public ITaskWork {
public:
    explicit CTWork_EndConfirmation(int& confirmed) : m_confirmed(confirmed) {}
    ~CTWork_EndConfirmation() override { MayFail(GsUIF::TheUIControl.ReleaseOwner(m_owner)); }

    HRESULT Start() {
        SettingDialogShow(false);  // it would cover the question
        m_cursor = TheInput.GetMousePos();
        return GsUIF::TheUIControl.AcquireOwner(m_owner);
    }

    STaskResult StepAsk(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

private:
    STaskResult StepWait(CTaskInfo& task);
    STaskResult StepQuit(CTaskInfo& task);
    STaskResult StepGoOn(CTaskInfo& task);

    /// False once the time is over, and the darkness has reached `to`.
    bool Darken(std::int32_t from, std::int32_t to, std::uint32_t duration);

    int& m_confirmed;
    TaskSlot m_question;
    std::int32_t m_answer = 0;
    bool m_byMouse = false;
    POINT m_cursor;
    GsUIF::OwnerToken m_owner = 0;
    std::int32_t m_darkness = 0;
    std::uint32_t m_time = 0;  // ms
};

bool CTWork_EndConfirmation::Darken(std::int32_t from, std::int32_t to, std::uint32_t duration) {
    m_time = std::min(m_time + TheFrameTimer.GetElapsed(), duration);
    m_darkness = from + (to - from) * static_cast<std::int32_t>(m_time) / static_cast<std::int32_t>(duration);
    return m_time < duration;
}

STaskResult CTWork_EndConfirmation::StepAsk(CTaskInfo& task) {
    const HRESULT hr = QueryDialogEsCreate(m_question, &task,
                                           YesOrCancel({.text = u"是否確定要結束遊戲？",
                                                        .confirm = Confirm::Quit,
                                                        .movePriority = MovePriority::Screen,
                                                        .drawPriority = DrawPriority::QuitQuestion,
                                                        .cursorReturn = m_cursor,
                                                        .owner = m_owner}),
                                           m_answer, &m_byMouse);
    task.SetStep(WorkProc<&CTWork_EndConfirmation::StepWait>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult CTWork_EndConfirmation::StepWait(CTaskInfo& task) {
    Darken(0, Dim, DimTime);
    if (TaskIsActive(m_question)) {
        return TaskResult_Yield;
    }
    m_time = 0;
    if (m_answer == AnswerYes) {
        TheAppState.quitAccepted = true;
        task.SetStep(WorkProc<&CTWork_EndConfirmation::StepQuit>);
    } else {
        SettingDialogShow(true);
        task.SetStep(WorkProc<&CTWork_EndConfirmation::StepGoOn>);
    }
    return TaskResult_Yield;
}

STaskResult CTWork_EndConfirmation::StepQuit(CTaskInfo& task) {
    if (!Darken(Dim, Dark, EndTime)) {
        m_confirmed = 1;
        task.Deactivate();
    }
    return TaskResult_Yield;
}

STaskResult CTWork_EndConfirmation::StepGoOn(CTaskInfo& task) {
    if (!Darken(Dim, 0, DimTime)) {
        task.Deactivate();
    }
    return TaskResult_Yield;
}

STaskResult CTWork_EndConfirmation::Draw(CTaskInfo& /*task*/) {
    if (const CScene scene; scene) {
        MayFail(GsFillRect(TheGraphics, std::nullopt, {}, Black, static_cast<std::uint16_t>(m_darkness)));
    }
    return TaskResult_Yield;
}

}  // namespace

HRESULT QuitConfirmationCreate(TaskSlot& slot, int& confirmed) {
    if (!TheSystemInf.IsConfirmEnabled(Confirm::Quit)) {
        confirmed = 1;
        return S_OK;
    }
    CTaskInfo* const task = TaskCreate(&slot, u"QuitConfirmation");
    auto* const work = TaskAttachWork<CTWork_EndConfirmation>(task, TaskReleaseWorkProc, confirmed);
    task->Set(TaskFlag::Kept);  // whatever screen comes or goes meanwhile, the question stays before it
    task->SetMovePriority(1);
    task->SetDrawPriority(DrawPriority::QuitDarkness);
    task->SetStep(WorkProc<&CTWork_EndConfirmation::StepAsk>);
    task->SetDrawProc(WorkProc<&CTWork_EndConfirmation::Draw>);
    task->Show();
    return TaskStart(nullptr, task, work ? work->Start() : E_FAIL);
}
