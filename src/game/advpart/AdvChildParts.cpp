// Parts of the game that the story opens. It goes on when they have ended. Meanwhile its interpreter stands still for a
// shop, runs the dungeon's scripts, or goes on beside the field map.
#include "AdvWork.h"
#include "Dungeon.h"
#include "DungeonSaveData.h"
#include "FieldMap.h"
#include "Shop.h"
#include "advobject/AdvObjectManager.h"
#include "app/FrameTimer.h"
#include "app/Log.h"
#include "app/SysMemLog.h"
#include "partylist/StdPartyInfo.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioFlow.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/AdvWindow.h"

namespace {

constexpr std::uint32_t ShopPriority = 0x6002737;

std::u16string FileOrCurrent(std::u16string_view file) {
    return file.empty() ? CurrentGameState().GetSceneParam().GetScenarioName() : std::u16string(file);
}

}  // namespace

/// Nothing of the story can be seen behind the part that opens.
HRESULT CTWork_Adventure::ClearForPart() {
    DisableSystemTray();
    HideWaitIcon();
    TRY(HideWindow(true));
    ClearSkipAuto();
    TRY(ClearStage());
    return NewStage();
}

/// The story builds its stage anew.
HRESULT CTWork_Adventure::ReturnFromPart() {
    TRY(NewStage());
    EnableSystemTray();
    return S_OK;
}

/// A part has ended the game. The save in the slot follows, or without one the title.
HRESULT CTWork_Adventure::EndPlay(std::int32_t slot) {
    if (slot != SSaveDataWindowParam::Closed) {
        return EndToLoadSlot(slot);
    }
    ReturnToTitle();
    return S_OK;
}

HRESULT CTWork_Adventure::UncoverPart() {
    DisableSystemTray();
    TRY(EndTheater());
    TheObjectManager.DeleteAllObjects();
    return S_OK;
}

// Shops.

void CTWork_Adventure::StartShop(std::uint32_t mode) {
    KeepGame();
    m_isBusy = true;
    m_shopMode = mode;
    m_task->SetStep(WorkProc<&CTWork_Adventure::StepShop>);
}

STaskResult CTWork_Adventure::StepShop(CTaskInfo& task) {
    TheFrameTimer.Skip();
    PauseScript();
    ClearSkipAuto();
    SetSkipState(false);
    HideWaitIcon();
    task.SetStep(WorkProc<&CTWork_Adventure::StepShopRunning>);
    const HRESULT hr = OpenShop(Slot(AdvTask::Shop), task, 0, ShopPriority, m_shopMode);
    return Failed(hr) ? TaskFail(LogHr(hr)) : TaskResult_Yield;
}

STaskResult CTWork_Adventure::StepShopRunning(CTaskInfo& task) {
    if (TaskIsActive(GetTask(AdvTask::Shop))) {
        return TaskResult_Yield;
    }
    TheFrameTimer.Skip();
    if (!record.dungeonActive) {
        EnableSystemTray();
    }
    return GoOn(task);
}

// The dungeon.

void CTWork_Adventure::StartDungeon(std::u16string_view file, std::u16string_view label) {
    record.dungeonFile = FileOrCurrent(file);
    record.dungeonLabel = label;
    record.dungeonActive = true;
    record.firstEventCall = 0;
    record.fieldMapActive = false;  // the party leaves it without a choice
    TaskKill(GetTask(AdvTask::FieldMap));
    SystemTrayEnableInput(GetTask(AdvTask::Tray), true);   // the map had keys of its own
    CurrentGameState().Find(DungeonSavePart)->EndVisit();  // an update or a script may have led out of one
    m_task->SetStep(WorkProc<&CTWork_Adventure::StepDungeon>);
}

STaskResult CTWork_Adventure::StepDungeon(CTaskInfo& task) {
    HRESULT hr = ClearForPart();
    SysMemLog();
    hr = Succeeded(hr) ? ForgetEventCalls() : hr;  // a save may come from the middle of an event
    hr = Succeeded(hr) ? LogHr(DungeonTaskCreate(task, *GetScenarioTask(), Slot(AdvTask::Dungeon))) : hr;
    task.SetStep(WorkProc<&CTWork_Adventure::StepDungeonRunning>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

HRESULT CTWork_Adventure::ForgetEventCalls() {
    if (record.firstEventCall == 0) {
        record.firstEventCall = static_cast<std::uint16_t>(CurrentGameState().GetSceneParam().GetSceneCount() + 1);
    }
    return ScenarioForgetCalls(GetScenarioTask(), record.firstEventCall - 1u);
}

STaskResult CTWork_Adventure::StepDungeonRunning(CTaskInfo& task) {
    if (TaskIsActive(GetTask(AdvTask::Dungeon))) {
        return TaskResult_Yield;
    }
    record.dungeonActive = false;
    if (Failed(ScenarioJump(GetScenarioTask(), record.dungeonFile, record.dungeonLabel))) {
        return StepLostLabel(task);
    }
    const HRESULT hr = LeaveDungeon();
    return Failed(hr) ? TaskFail(hr) : GoOn(task);
}

/// The message window may be gone: in the dungeon it is there only while somebody speaks.
HRESULT CTWork_Adventure::LeaveDungeon() {
    ClearSkipAuto();  // lines in the dungeon go on by themselves; the story's wait for the player
    autoWaitOff = false;
    if (!GetWindow()) {
        TRY(CreateMessageWindow());
        TRY(CreateWaitIcon());
    }
    TRY(ReturnFromPart());
    return ScenarioDispatchCurrent(GetScenarioTask());
}

int CTWork_Adventure::OnDungeonRequest(const DungeonParentRequest& request) {
    HRESULT hr = S_OK;
    switch (request.code) {
        case DungeonParentRequest::TalkOpen:
            hr = OpenTalk();
            break;
        case DungeonParentRequest::TalkClose:
            TaskKill(GetWindow());
            TaskKill(GetTask(AdvTask::WaitIcon));
            break;
        case DungeonParentRequest::TalkClear:
            hr = ClearTalk();
            break;
        case DungeonParentRequest::ScriptStoppedQuery:
            return eventDone ? 1 : 0;
        case DungeonParentRequest::ChoicesQuery:
            return TaskIsActive(GetTask(AdvTask::Choices)) ? 1 : 0;
        case DungeonParentRequest::ScriptStoppedReset:
            eventDone = false;
            break;
        case DungeonParentRequest::BattleSceneClear:
            hr = ClearStage();
            ReleaseUi();
            break;
        case DungeonParentRequest::BattleSceneRestore:
            hr = CreateUi();
            SystemTrayEnableInput(GetTask(AdvTask::Tray), true);  // no script was paused, whose end would do it
            break;
        case DungeonParentRequest::ScriptHurry:
            autoWaitOff = true;
            break;
        case DungeonParentRequest::EndPlay:
            hr = EndPlay(SSaveDataWindowParam::Closed);
            break;
        case DungeonParentRequest::EndPlayWith:
            hr = EndPlay(request.slot);
            break;
        default:
            break;
    }
    return static_cast<int>(LogHr(hr));
}

HRESULT CTWork_Adventure::OpenTalk() {
    TRY(CreateMessageWindow());
    TRY(ShowWindow(false));
    return CreateWaitIcon();
}

HRESULT CTWork_Adventure::ClearTalk() {
    ClearWindowText();
    TRY(AdvWindowStopVoices(GetWindow()));
    return GetWindow() ? AdvWindowSetFace(GetWindow(), 0) : S_OK;
}

// The field map.

void CTWork_Adventure::StartFieldMap() {
    record.fieldMapActive = true;
    m_task->SetStep(WorkProc<&CTWork_Adventure::StepFieldMap>);
}

STaskResult CTWork_Adventure::StepFieldMap(CTaskInfo& task) {
    PauseScript();
    HRESULT hr = ClearForPart();  // also ends the theater, which nobody could save
    const std::uint32_t availability = GetActionAvailability();
    const std::uint32_t flags = ((availability & TrayAvailability::Save) != 0 ? 0 : FieldMapFlag::NoSave) |
                                ((availability & TrayAvailability::QuickSave) != 0 ? 0 : FieldMapFlag::NoQuickSave);
    hr = Succeeded(hr) ? LogHr(FieldMapTaskCreate(Slot(AdvTask::FieldMap), task, byMouse, flags)) : hr;
    task.SetStep(WorkProc<&CTWork_Adventure::StepFieldMapOpening>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

/// Scripts run beside the map as soon as it can be seen.
STaskResult CTWork_Adventure::StepFieldMapOpening(CTaskInfo& task) {
    CTaskInfo* const map = GetTask(AdvTask::FieldMap);
    if (!TaskIsActive(map) || FieldMapIsFinished(map)) {
        GetScenarioTask()->Set(TaskFlag::Paused, !TaskIsActive(map));
        task.SetStep(WorkProc<&CTWork_Adventure::StepFieldMapRunning>);
    }
    return TaskResult_Yield;
}

STaskResult CTWork_Adventure::StepFieldMapRunning(CTaskInfo& task) {
    if (TaskIsActive(GetTask(AdvTask::FieldMap))) {
        return TaskResult_Yield;
    }
    record.fieldMapActive = false;
    const HRESULT hr = ReturnFromPart();
    return Failed(hr) ? TaskFail(hr) : GoOn(task);
}

HRESULT CTWork_Adventure::SetFieldMapReturn(std::u16string_view file, std::u16string_view label) {
    if (!record.fieldMapActive || !TaskIsActive(GetTask(AdvTask::FieldMap))) {
        return LogFail(E_PENDING);
    }
    record.fieldMapFile = FileOrCurrent(file);
    record.fieldMapLabel = label;
    KeepGame();  // a shop or a battle that a script has begun on the map is over
    return FieldMapSetInputEnable(GetTask(AdvTask::FieldMap), true);
}

void CTWork_Adventure::CloseFieldMap() {
    PauseScript();
    GetTask(AdvTask::FieldMap)->Deactivate();
}

HRESULT CTWork_Adventure::OnFieldMapRequest(const FieldMapParentRequest& request) {
    switch (request.code) {
        case FieldMapParentRequest::EventChosen:
            return LogHr(GoToPlace(request));
        case FieldMapParentRequest::EndPlayWith:
            return EndPlay(request.slot);
        case FieldMapParentRequest::EndPlay:
            return EndPlay(SSaveDataWindowParam::Closed);
        default:
            return S_OK;
    }
}

/// The place's scene begins when the map has gone.
HRESULT CTWork_Adventure::GoToPlace(const FieldMapParentRequest& request) {
    CurrentGameState().GetSceneParam().SetSaveTitle(request.title);
    if (Failed(ScenarioJump(GetScenarioTask(), request.file, request.label))) {
        m_task->SetStep(WorkProc<&CTWork_Adventure::StepLostLabel>);
        return S_OK;
    }
    TRY(ScenarioDispatchCurrent(GetScenarioTask()));
    GetScenarioTask()->Set(TaskFlag::Paused);
    return S_OK;
}
