#include "AdvPart.h"

#include "AdvWork.h"
#include "BackLog.h"
#include "ExitErrorReport.h"
#include "Game.h"
#include "GameParts.h"
#include "MainWindow.h"
#include "savecontrol/LocalSave.h"
#include "tasksystem/TaskPriorities.h"

SPendingStart ThePendingStart;

namespace {

/// Follows the adventure until the next part is known.
class CTWork_AdvPart final : public ITaskWork {
public:
    ~CTWork_AdvPart() override {
        BackLogReleaseTexture();
        TaskDeactivateDetach(m_adventure);
    }

    HRESULT Start(CTaskInfo& root) {
        root.SetMessageHandler(WorkProc<&CTWork_AdvPart::OnChildResult>);
        return AdvPartStartAdventureTask(m_adventure, root, MovePriority::Scripts);
    }

    int OnChildResult(CTaskInfo& root, int message, std::intptr_t param) {
        const auto* const event = message == TaskMsg_ChildEvent ? TaskMsgRecord<const STaskEvent>(param) : nullptr;
        if (!event || event->sender != m_adventure.Get()) {
            return 0;
        }
        switch (event->code) {
            case SAdvPartResult::LoadSlot:
                TheRestoreSlot = static_cast<const SAdvPartResult*>(event)->slot;
                m_next = TheGameParts.newGame;
                break;
            case SAdvPartResult::Restart:
                TheRestoreSlot = 0;
                m_next = AdvPartEntry;
                break;
            case SAdvPartResult::ReturnToTitle:
                m_next = TheGameParts.title;
                break;
            default:
                return 0;
        }
        root.SetStep(WorkProc<&CTWork_AdvPart::StepExit>);
        return 0;
    }

private:
    STaskResult StepExit(CTaskInfo& root) {
        TheAppState.adventureRunning = false;
        const HRESULT hr = m_next == AdvPartEntry ? PrepareRestart() : ReleaseGame();
        return Failed(hr) ? TaskFail(hr) : EndPart(root, m_next);
    }

    static HRESULT PrepareRestart() {
        TRY(TheGame->RestoreSaveData(0));
        return TheGame->ClearRestoreInfo();
    }

    static HRESULT ReleaseGame() {
        LocalSaveReleaseData();
        TheGame->OnAdventureEnd();
        return S_OK;
    }

    TaskSlot m_adventure;
    TaskProc m_next = nullptr;
};

}  // namespace

STaskResult AdvPartEntry(CTaskInfo& root) {
    CTWork_AdvPart* const work = BeginPart<CTWork_AdvPart>(root, GamePart::Adventure);
    if (!work) {
        return TaskResult_Error;
    }
    if (const HRESULT hr = work->Start(root); Failed(hr)) {
        return TaskFail(hr);
    }
    TheAppState.adventureRunning = true;
    root.SetStep(TaskIdleProc);
    return TaskResult_Yield;
}

HRESULT AdvPartStartAdventureTask(TaskSlot& slot, CTaskInfo& parent, std::uint32_t movePriority,
                                  const SAdvStartParam* start) {
    CTaskInfo* const task = TaskCreate(&slot, u"adventure");
    CTWork_Adventure* const work = TaskAttachWork<CTWork_Adventure>(task);
    if (!work) {
        TaskDestroy(task);
        return LogFail(E_FAIL);
    }
    task->SetStep(TaskIdleProc);
    task->SetMovePriority(movePriority);
    if (!TaskAttach(&parent, task)) {
        return LogFail(E_FAIL);
    }
    const HRESULT hr = work->SetupScenario(*task, start);
    if (Failed(hr)) {
        TaskDeactivate(task);
    }
    return LogHr(hr);
}
