// The ends of an adventure: another game, the title, or another try from a recovery point.
#include "AdvPart.h"
#include "AdvWork.h"
#include "Fade.h"
#include "advobject/AdvObjectManager.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "charinfo/CharInfo.h"
#include "partylist/StdPartyInfo.h"
#include "partylist/StdPartySaveData.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "soundcontrol/SndSnapshot.h"
#include "soundcontrol/SoundStack.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "userinterface/UIFControl.h"

namespace {

constexpr std::uint32_t FadeOutTime = 200;

}  // namespace

HRESULT CTWork_Adventure::CoverBlack() {
    return LogHr(FadeCoverBlack(Slot(AdvTask::Cover), m_task));
}

/// Unless all is black already.
HRESULT CTWork_Adventure::FadeOut() {
    if (TaskIsActive(GetTask(AdvTask::Cover))) {
        return S_OK;
    }
    const bool isSlow = TheSystemInf.IsScreenAnimationEnabled() && !TheInput.IsButtonDown(Button::FastForward);
    return LogHr(FadeStart({Slot(AdvTask::Fade), m_task, 0, FadePriority}, {.duration = isSlow ? FadeOutTime : 0}));
}

STaskResult CTWork_Adventure::End(CTaskInfo& task, std::int32_t kind, std::uint32_t slot) {
    task.SetStep(TaskIdleProc);
    SAdvPartResult result;
    result.code = kind;
    result.slot = slot;
    task.NotifyParent(result);
    return TaskResult_Yield;
}

HRESULT CTWork_Adventure::EndToLoadSlot(std::int32_t slot) {
    if (slot == SSaveDataWindowParam::Closed) {
        return LogFail(E_INVALIDARG);
    }
    m_slotToLoad = static_cast<std::uint32_t>(slot);
    m_task->SetStep(WorkProc<&CTWork_Adventure::StepLoadSlot>);
    return S_OK;
}

STaskResult CTWork_Adventure::StepLoadSlot(CTaskInfo& task) {
    PauseScript();
    const HRESULT hr = FadeOut();
    task.SetStep(WorkProc<&CTWork_Adventure::StepLoadSlotAfterFade>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult CTWork_Adventure::StepLoadSlotAfterFade(CTaskInfo& task) {
    if (FadeIsRunning(GetTask(AdvTask::Fade)) && !ScenarioIsAdvanceInput()) {
        return TaskResult_Yield;
    }
    ReleaseUi();
    return End(task, SAdvPartResult::LoadSlot, m_slotToLoad);
}

void CTWork_Adventure::ReturnToTitle() {
    m_isBusy = true;
    m_task->SetStep(WorkProc<&CTWork_Adventure::StepToTitle>);
}

STaskResult CTWork_Adventure::StepToTitle(CTaskInfo& task) {
    PauseScript();
    GsUIF::TheUIControl.GetRootItem()->Enable(false);
    const HRESULT hr = FadeOut();
    task.SetStep(WorkProc<&CTWork_Adventure::StepTitleAfterFade>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult CTWork_Adventure::StepTitleAfterFade(CTaskInfo& task) {
    constexpr std::uint64_t Impatient = Button::MouseLeft | Button::MouseRight | Button::Confirm | Button::Cancel;
    const bool isImpatient = TheInput.IsButtonDown(Button::FastForward) || TheInput.IsButtonPushed(Impatient);
    if (FadeIsRunning(GetTask(AdvTask::Fade)) && !isImpatient) {
        return TaskResult_Yield;
    }
    ReleaseUi();
    LogHr(CurrentGameState().ResetPart(SavePart::Objects));
    return End(task, SAdvPartResult::ReturnToTitle);
}

// Recovery points.

STaskResult CTWork_Adventure::StepRestart(CTaskInfo& task) {
    ClearSkipAuto();  // as for every game that begins; lines in the dungeon go on by themselves
    return End(task, SAdvPartResult::Restart);
}

/// Dungeon and map go, too: the script may have led out of them, and they can't run without it.
void CTWork_Adventure::Restart() {
    for (const AdvTask task : {AdvTask::Dungeon, AdvTask::FieldMap, AdvTask::Scenario}) {
        TaskDeactivate(GetTask(task));
    }
    m_task->SetStep(WorkProc<&CTWork_Adventure::StepRestart>);
}

HRESULT CTWork_Adventure::RetryFromRecoveryPoint3() {
    if (!TheLocalSaveData().HasRecoveryPoint(3)) {
        return E_NOT_FOUND;
    }
    TRY(LogHr(TheLocalSaveData().RestoreRecoveryPoint3()));
    TheStdParty.SetFromSaveData(*CurrentGameState().Find(PartySavePart));
    for (CCharInfo* const member : TheStdParty.Members()) {
        if (member) {
            member->HealByPercent(100);
            member->RecoverSkillCharges(100);
        }
    }
    Restart();
    return S_OK;
}

HRESULT CTWork_Adventure::RevertToRecoveryPoint1State() {
    if (!TheLocalSaveData().HasRecoveryPoint(1)) {
        return E_NOT_FOUND;
    }
    TRY(LogHr(TheTaskController->BroadcastSave()));
    const CLocalSavePrivateData& point = TheLocalSaveData().GetPrivateDataSet().GetRecoveryPoint(1);
    for (const SavePart part : {SavePart::SceneParam, SavePart::TextInfo, SavePart::ParamStack, SavePart::Objects,
                                SavePart::Sounds, SavePart::SoundStack, SavePart::Adventure, SavePart::FieldMap}) {
        TRY(LogHr(CurrentGameState().CopyPart(part, point)));
    }
    Restart();
    return S_OK;
}
