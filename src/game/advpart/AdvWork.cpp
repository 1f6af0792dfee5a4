#include "AdvWork.h"

#include "AdvPart.h"
#include "Dungeon.h"
#include "DungeonQuests.h"
#include "Fade.h"
#include "FieldMap.h"
#include "FieldMapDefData.h"
#include "FocusLine.h"
#include "GameTables.h"
#include "MainWindow.h"
#include "MsgBox.h"
#include "Shake.h"
#include "Shop.h"
#include "Smooth.h"
#include "Vibrate.h"
#include "WaitScreen.h"
#include "advobject/AdvObjectManager.h"
#include "app/Log.h"
#include "menu/PopupMenu.h"
#include "partylist/StdPartyInfo.h"
#include "partylist/StdPartySaveData.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioFlow.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundStack.h"
#include "soundcontrol/StaticSe.h"
#include "soundcontrol/VoiceFade.h"
#include "tasksystem/TaskPriorities.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/AdvWindow.h"
#include "windowcontrol/DestWindow.h"
#include "windowcontrol/SystemTrayPicture.h"

namespace {

constexpr std::uint32_t FadeInTime = 1000;
constexpr std::u16string_view CheatVariable = u"nCheat";

/// Not when the recovery point has gone, too: the restart then tells that the save has become useless.
void TellOfUpdate() {
    const CLocalSceneParam& point = CurrentGameState().GetSceneParam();
    if (Succeeded(ScenarioLabelExists(point.GetScenarioName(), point.GetLabelName()))) {
        MsgBox(MB_ICONINFORMATION, u"腳本檔案已經更新。\n\n為了套用修正的內容，遊戲將回到復原點。");
    }
}

/// The player's input reaches the story's own items only while the story runs.
void EnableItems(bool enable) {
    if (GsUIF::CItem* const root = GsUIF::TheUIControl.GetRootItem()) {
        root->Enable(enable);
    }
}

}  // namespace

// Its tasks use each other, the game state and this work: none outlives the story.
CTWork_Adventure::~CTWork_Adventure() {
    for (TaskSlot& slot : m_tasks) {
        TaskKill(slot);
    }
    TheObjectManager.DeleteAll();
    TheSndManager.DeleteAllObjects();
    VoiceFadeUnregister(0);  // a line that was still to come would keep the music low
    ScenarioSetInputTaken(false);
    EnableItems(true);
}

HRESULT CTWork_Adventure::SetupScenario(CTaskInfo& task, const SAdvStartParam* start) {
    m_task = &task;
    EnableItems(false);
    task.SetMessageHandler(WorkProc<&CTWork_Adventure::OnMessage>);
    TRY(LogHr(ScenarioTaskCreate({.slot = &Slot(AdvTask::Scenario),
                                  .parent = &task,
                                  .globalVariables = &GlobalVariables(),
                                  .localVariables = &CurrentGameState().GetVariables(),
                                  .commands = &GetScriptCommandTable(),
                                  .owner = this})));
    GetScenarioTask()->Set(TaskFlag::Paused);
    MayFail(ThePadVibManager.Register(m_vibration));

    task.SetStep(WorkProc<&CTWork_Adventure::StepBuildScreen>);
    if (const HRESULT hr = start ? StartScenario(*start) : ResumeScenario(); Failed(hr)) {
        task.SetStep(WorkProc<&CTWork_Adventure::StepGiveUp>);
        return !start && IsFromSave() ? S_OK : hr;
    }
    m_isTrayEnabled = true;
    std::int32_t* const cheat = TheAppState.cheat ? ScenarioFindVariable(CheatVariable) : nullptr;
    if (cheat) {
        *cheat = 1;
    }
    return S_OK;
}

// Where the script starts.

HRESULT CTWork_Adventure::StartScenario(const SAdvStartParam& start) {
    m_isRecollection = true;
    record.restoreMode = AdvRestoreMode::Continue;
    TRY(SetWindowSkin(StandardSkin));
    const HRESULT hr = ScenarioStartFileAtLabel(GetScenarioTask(), start.file, start.label);
    if (Failed(hr)) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"ファイル開くの失敗 : %s(%s)", start.file, start.label);
    }
    return hr;
}

HRESULT CTWork_Adventure::ResumeScenario() {
    CLocalSavePrivateData& game = CurrentGameState();
    CLocalSceneParam& scene = game.GetSceneParam();
    record = *game.Find(AdventureSavePart);
    LocalSaveCurrentHeader().flags &= static_cast<std::uint8_t>(~SLocalSaveHeader::GameClearFlag);

    const AdvRestoreMode mode = std::exchange(record.restoreMode, AdvRestoreMode::Continue);
    if (mode == AdvRestoreMode::NewGame) {
        TRY(TheLocalSaveData().NewGame());
        TRY(SetWindowSkin(StandardSkin));
    }
    if (mode == AdvRestoreMode::NewGame || mode == AdvRestoreMode::Label) {
        TRY(ClearStage());
    } else {
        TRY(BeginFadeIn());
    }
    TRY(RestoreParamStack());
    const bool canRecover =
        mode == AdvRestoreMode::Continue && !scene.GetLabelName().empty() && TheLocalSaveData().HasRecoveryPoint(1);
    if (mode == AdvRestoreMode::RecoveryPoint || mode == AdvRestoreMode::Label) {
        TRY(StartAtLabel());
    } else if (const HRESULT hr =
                   ScenarioStartFileAtOffset(GetScenarioTask(), scene.GetScenarioName(), scene.GetCursor());
               Failed(hr) && !canRecover) {  // a script that is gone has changed, too
        return LogPrintHr(hr, Here(), LogType::Error, u"ファイル開くの失敗 : %s(0x%08x)", scene.GetScenarioName(),
                          scene.GetCursor());
    }

    if (canRecover &&
        (ScenarioCompareFileDigest(GetScenarioTask(), scene.GetFileDigest()) || !ScenarioReturnLabelsExist())) {
        TaskDeactivateDetach(GetScenarioTask());
        m_task->SetStep(WorkProc<&CTWork_Adventure::StepRestart>);
        TRY(TheLocalSaveData().RestoreRecoveryPoint1());
        TellOfUpdate();
        return S_OK;
    }
    scene.SetFileDigest(*ScenarioGetFileDigest(GetScenarioTask()));
    return S_OK;
}

HRESULT CTWork_Adventure::StartAtLabel() {
    const CLocalSceneParam& scene = CurrentGameState().GetSceneParam();
    const std::u16string file = scene.GetScenarioName(), label = scene.GetLabelName();
    LogPrint(Here(), LogType::Information, u"repair : file=%s, name=\"%s\"", file, label);
    const HRESULT hr = ScenarioStartFileAtLabel(GetScenarioTask(), file, label);
    return Succeeded(hr) ? hr : LogPrintHr(hr, Here(), LogType::Error, u"ファイル開くの失敗 : %s(%s)", file, label);
}

HRESULT CTWork_Adventure::RestoreParamStack() {
    CTWork_Scenario* script = nullptr;
    TRY(GetWork(GetScenarioTask(), script));
    return CParamAccess3::CopyParamStackSafe(script->access.stack, *CurrentGameState().Find(ParamStackSavePart));
}

/// Black until the screen is ready.
HRESULT CTWork_Adventure::BeginFadeIn() {
    TRY(LogHr(FadeStart({Slot(AdvTask::Fade), m_task, 0, FadePriority}, {.duration = FadeInTime, .reveal = true})));
    return FadeSetPause(GetTask(AdvTask::Fade), true);
}

/// Anything but a new game.
bool CTWork_Adventure::IsFromSave() {
    return CurrentGameState().Find(AdventureSavePart)->restoreMode != AdvRestoreMode::NewGame;
}

/// The story or its data no longer have what the save leads to.
STaskResult CTWork_Adventure::StepGiveUp(CTaskInfo& task) {
    LocalSaveReportUnusable();
    return End(task, SAdvPartResult::ReturnToTitle);
}

/// The same, but found out by a running game: what the player has got meanwhile stays.
STaskResult CTWork_Adventure::StepLostLabel(CTaskInfo& task) {
    if (Failed(RevertToRecoveryPoint1State())) {
        return StepGiveUp(task);
    }
    TellOfUpdate();
    return TaskResult_Yield;
}

// The screen comes back as it was saved.

STaskResult CTWork_Adventure::StepBuildScreen(CTaskInfo& task) {
    const HRESULT hr = RestoreGame();
    task.SetStep(WorkProc<&CTWork_Adventure::StepFadeIn>);
    if (Failed(hr) && !m_isRecollection && IsFromSave()) {
        return StepGiveUp(task);
    }
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

HRESULT CTWork_Adventure::RestoreGame() {
    CLocalSavePrivateData& game = CurrentGameState();
    TRY(SystemTrayLoadArt());
    TRY(CreateSystemTray());
    TRY(TheSoundStack.CopyFrom(*game.Find(SoundStackSavePart)));
    TRY(TheSndManager.LoadState(*game.Find(SoundsSavePart)));
    TRY(CreateWaitIcon());
    TRY(CreateMessageWindow());
    SystemTrayRestartHideTimer(GetTask(AdvTask::Tray));
    FieldMapRestoreDefinition();
    TRY(LogHr(LoadAdvPartyTables(LocalSaveGetDifficulty())));
    TheStdParty.SetFromSaveData(*game.Find(PartySavePart));
    if (!record.fieldMapActive && !record.dungeonActive) {
        TRY(RestoreText());
        TRY(AdvObject::InitImageBuffer(StoryPages));
        TRY(RestoreEffects());
    }
    TheSndManager.ResumeAll();
    return S_OK;
}

HRESULT CTWork_Adventure::RestoreText() {
    CAdvTextInfoPack& page = *CurrentGameState().Find(TextInfoSavePart);
    if (page.text.GetRecords().empty()) {
        return S_OK;
    }
    page.UpdateCursor();
    TRY(AdvWindowRefreshText(GetWindow()));
    return ShowWindow(true);
}

HRESULT CTWork_Adventure::RestoreEffects() {
    const auto place = [this](AdvTask task, const auto& effect) {
        return SEffectPlace{Slot(task), m_task, MovePriority::Screen, effect.drawPriority};
    };
    if (const auto& saved = record.vibration; saved.active) {
        TRY(LogHr(VibrateStart(place(AdvTask::Vibrate, saved), saved.param, true)));
    }
    if (const auto& saved = record.shake; saved.active) {
        TRY(LogHr(ShakeStart(place(AdvTask::Shake, saved), saved.param, true)));
    }
    if (const auto& saved = record.focusLines; saved.active) {
        TRY(LogHr(FocusLineStart(place(AdvTask::FocusLine, saved), 0, saved.param, true)));
    }
    if (const auto& saved = record.smooth; saved.active) {
        TRY(LogHr(SmoothStart(place(AdvTask::Smooth, saved), saved.param)));
    }
    return record.object3D.active ? Restore3DObject() : S_OK;
}

STaskResult CTWork_Adventure::StepFadeIn(CTaskInfo& task) {
    if (!WaitScreenGivesWay()) {
        return TaskResult_Yield;
    }
    CTaskInfo* const fade = GetTask(AdvTask::Fade);
    MayFail(FadeSetPause(fade, false));
    if (FadeIsRunning(fade)) {
        return TaskResult_Yield;
    }
    TaskDeactivateDetach(fade);
    EnableItems(true);
    if (record.fieldMapActive) {
        m_isBusy = false;
        return StepFieldMap(task);
    }
    if (record.dungeonActive) {
        ResumeScript();
        return StepDungeon(task);
    }
    return GoOn(task);
}

STaskResult CTWork_Adventure::StepRun(CTaskInfo& /*task*/) {
    SystemTrayTakeInput(GetTask(AdvTask::Tray));
    const HRESULT hr = UpdateWaitIcon();
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

// What others tell the adventure.

int CTWork_Adventure::OnMessage(CTaskInfo& /*task*/, int message, std::intptr_t param) {
    switch (message) {
        case TaskMsg_SaveRequest:
            return static_cast<int>(OnSaveRequest());
        case TaskMsg_GameChanged:
            KeepGame();
            return 0;
        case TaskMsg_SettingsChanged:
            if (GetWindow()) {
                MayFail(LogHr(AdvWindowRestyle(GetWindow())));
            }
            return 0;
        case TaskMsg_ChildEvent:
            return OnChildEvent(*TaskMsgRecord<STaskEvent>(param));
        default:
            return 0;
    }
}

HRESULT CTWork_Adventure::OnSaveRequest() {
    CLocalSavePrivateData& game = CurrentGameState();
    CTWork_Scenario* script = nullptr;
    TRY(LogHr(GetWork(GetScenarioTask(), script)));
    TRY(LogHr(CParamAccess3::CopyParamStackSafe(*game.Find(ParamStackSavePart), script->access.stack)));
    Remember3DObject();
    DungeonQuestStoreDefeatCounts();
    *game.Find(AdventureSavePart) = record;
    game.Find(PartySavePart)->SetFromPartyInfo(TheStdParty);
    *game.Find(ObjectsSavePart) = TheObjectManager.SaveState();
    *game.Find(SoundsSavePart) = TheSndManager.SaveState();
    return LogHr(game.Find(SoundStackSavePart)->CopyFrom(TheSoundStack));
}

int CTWork_Adventure::OnChildEvent(STaskEvent& event) {
    const auto isFrom = [this, &event](AdvTask task) { return event.sender == GetTask(task); };
    if (!event.sender) {
        return 0;
    }
    if (isFrom(AdvTask::Tray)) {
        return OnTrayNotify(static_cast<SPanelEvent&>(event));
    }
    if (isFrom(AdvTask::Scenario)) {
        MsgBox(MB_ICONSTOP, u"故事在這裡停不下來，將返回遊戲選單。\n\n%s",
               static_cast<SScriptNeverWaits&>(event).place);
        ReturnToTitle();
    } else if (isFrom(AdvTask::Choices) && event.code == TrayCode::WhereTo) {
        static_cast<SPanelEvent&>(event).target = SystemTrayGetEdgeButton(GetTask(AdvTask::Tray), false);
    } else if (isFrom(AdvTask::Menu)) {
        ChooseFromMenu(static_cast<GsMenu::SPopupMenuEvent&>(event).result);
    } else if (isFrom(AdvTask::Dungeon)) {
        return OnDungeonRequest(static_cast<DungeonParentRequest&>(event));
    } else if (isFrom(AdvTask::FieldMap)) {
        return static_cast<int>(OnFieldMapRequest(static_cast<FieldMapParentRequest&>(event)));
    } else if (isFrom(AdvTask::Shop)) {
        MayFail(CoverBlack());  // its menu has ended in black
        return static_cast<int>(EndPlay(event.code == ShopParentRequest::EndPlayWith
                                            ? static_cast<ShopParentRequest&>(event).slot
                                            : SSaveDataWindowParam::Closed));
    }
    return 0;
}

int CTWork_Adventure::OnTrayNotify(SPanelEvent& event) {
    switch (event.code) {
        case TrayCode::Auto:
            SetAutoMode(!IsAutoMode());
            SetSkipMode(false);
            MayFail(SystemTraySetAutoWait(event.sender, IsAutoMode() ? static_cast<std::uint32_t>(CalcAutoWait()) : 0));
            break;
        case TrayCode::Skip:
            SetSkipMode(!IsSkipMode());
            SetAutoMode(false);
            break;
        case TrayCode::StatusMenu:
        case TrayCode::StatusMenu + 1:
            Want(event.code);
            return 0;
        case TrayCode::AutoWaits:
            return 0;
        case TrayCode::WhereTo:
            event.target = DestGetEdgeButton(GetTask(AdvTask::Choices), true);
            return 0;
        case TrayCode::Pin:
            break;
        default:
            Want(event.code);
            break;
    }
    PlaySystemSe(SystemSe::Decide);
    return 0;
}
