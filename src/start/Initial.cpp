#include "Initial.h"

#include "AdvPart.h"
#include "ExitErrorReport.h"
#include "Game.h"
#include "GameParts.h"
#include "LogoPart.h"
#include "QuitConfirmation.h"
#include "WaitScreen.h"
#include "advobject/AdvObjectManager.h"
#include "app/FrameTimer.h"
#include "app/ThreadWorker.h"
#include "backlogcontrol/TextHistory.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/ScreenCopy.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundStack.h"
#include "tasksystem/TaskControler.h"
#include "windowcontrol/ControlGuide.h"
#include "windowcontrol/DialogArt.h"
#include "windowcontrol/SkinDatabase.h"

namespace {

constexpr std::uint32_t ShortestStart = 1000;  // ms that the wait screen is there at least
constexpr std::uint32_t JobBudget = 1000;      // ms after which the job thread gets normal priority

/// What takes long: the game's own data.
class CThreadJob_Initial : public IThreadJob {
public:
    HRESULT Run(IThreadJobHandlerInterface& handler) override {
        if (handler.IsCancelRequested()) {
            return E_CANCELLED;
        }
        TRY(MessageDialogInitialize());
        const HRESULT hr = TheGame->InitOnJobThread(handler);
        return Failed(hr) && hr != E_CANCELLED ? LogHr(hr) : hr;
    }
    std::u16string GetInfo() const override { return u"start-up"; }
};

class CTWork_Initial : public ITaskWork {
public:
    /// Waits for the job if it still runs.
    ~CTWork_Initial() override { MayFail(JobRemove(m_job)); }

    HRESULT Start() {
        m_startTime = TheFrameTimer.GetTotalRaw();
        TRY(GsCreateScreenCopyTexture(TheGraphics));
        TRY(WaitScreenCreate());
        TRY(WaitScreenShow());
        return TheGame->InitOnMainThread();
    }

    STaskResult StepLoadSkins(CTaskInfo& root) {
        const HRESULT hr = WindowSkinInitStart(m_job);
        root.SetStep(WorkProc<&CTWork_Initial::StepPollSkins>);
        return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
    }

    STaskResult StepPollSkins(CTaskInfo& root) { return PollJob(root, WorkProc<&CTWork_Initial::StepStartJob>); }

    STaskResult StepStartJob(CTaskInfo& root) {
        const HRESULT hr = JobAdd(&m_job, std::make_unique<CThreadJob_Initial>(), JobBudget);
        root.SetStep(WorkProc<&CTWork_Initial::StepPollJob>);
        return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
    }

    STaskResult StepPollJob(CTaskInfo& root) { return PollJob(root, WorkProc<&CTWork_Initial::StepPrepareDialogs>); }

    STaskResult StepPrepareDialogs(CTaskInfo& root) {
        HRESULT hr = MessageDialogUploadArt();
        if (Succeeded(hr)) {
            hr = TheControlGuide.Load();
        }
        TheTaskController->SetQuitCallback(QuitConfirmationCreate);
        root.SetStep(WorkProc<&CTWork_Initial::StepResetGame>);
        return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
    }

    STaskResult StepResetGame(CTaskInfo& root) {
        root.SetStep(WorkProc<&CTWork_Initial::StepWait>);
        const HRESULT hr = TheGame->ResetSaveData();
        return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
    }

    STaskResult StepWait(CTaskInfo& root) {
        const bool waited = TheFrameTimer.GetTotalRaw() - m_startTime > ShortestStart;
        return waited ? EndPart(root, LogoPartEntry) : TaskResult_Yield;
    }

private:
    STaskResult PollJob(CTaskInfo& root, TaskProc next) {
        const HRESULT hr = m_job == 0 ? S_OK : JobPoll(m_job);
        if (Failed(hr)) {
            return TaskFail(hr);
        }
        if (hr == S_OK) {
            m_job = 0;
            root.SetStep(next);
        }
        return TaskResult_Yield;
    }

    JobId m_job = 0;  ///< 0 while none runs.
    std::uint32_t m_startTime = 0;
};

/// Nothing of an earlier game may reach into the new one.
HRESULT ClearGame() {
    const HRESULT hr = TheGame->SetupSaveData();
    ClearSkipAuto();
    SetSkipState(false);
    LocalSaveResetState();
    TextHistoryClear();
    TheObjectManager.DeleteAllObjects();
    TheObjectManager.DeletePresetSets();
    TheSndManager.DeleteAllObjects();
    TheSoundStack.ClearSlots();
    return Failed(hr) ? hr : TheGame->ResetSaveData();
}

STaskResult InitialStartAdventureProc(CTaskInfo& root) {
    const HRESULT hr = TheGame->ClearRestoreInfo();
    root.SetStep(AdvPartEntry);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult InitialSaveDataNewProc(CTaskInfo& root) {
    LocalSaveKeepEarlierGame();
    const HRESULT hr = TheLocalSaveData().NewGame();
    root.SetStep(InitialStartAdventureProc);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult InitialSaveDataRestoreProc(CTaskInfo& root) {
    const std::uint32_t slot = std::exchange(TheRestoreSlot, 0);
    HRESULT hr = LocalSaveLoadSlot(slot);
    if (Succeeded(hr)) {
        hr = TheGame->RestoreSaveData(static_cast<int>(slot));
    }
    if (Failed(hr)) {
        LogHrError(Here(), hr);
        LocalSaveReportUnusable();
        MayFail(TheGame->ClearRestoreInfo());  // the next game that is loaded begins where it was saved
        LocalSaveReleaseData();
        TheGame->OnAdventureEnd();
        root.SetStep(TheGameParts.title);
        return TaskResult_Yield;
    }
    root.SetStep(TaskStepNext, InitialStartAdventureProc);
    return TaskResult_Yield;
}

}  // namespace

STaskResult InitialFirstProc(CTaskInfo& root) {
    CTWork_Initial* const work = BeginPart<CTWork_Initial>(root, GamePart::Initial);
    if (!work) {
        return TaskResult_Error;
    }
    const HRESULT hr = work->Start();
    root.SetStep(WorkProc<&CTWork_Initial::StepLoadSkins>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult InitialRestartProc(CTaskInfo& root) {
    TaskSetCurrentPart(GamePart::Initial);
    const HRESULT hr = ClearGame();
    root.SetStep(TheRestoreSlot != 0 ? InitialSaveDataRestoreProc : InitialSaveDataNewProc);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}
