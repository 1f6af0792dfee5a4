// What the player does with the system buttons while the story waits: menus and screens that open over it.
#include "AdvWork.h"
#include "BackLog.h"
#include "ConfigMode.h"
#include "MainWindow.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "partylist/StdPartyInfo.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveDeque.h"
#include "savecontrol/SaveThumbnail.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "skillinfo/ItemData.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/DestWindow.h"
#include "windowcontrol/Dialogs.h"

/// "Continue" in the title then leads to the command that runs now, which begins again.
void CTWork_Adventure::KeepGame() const {
    if (CanSaveNow()) {
        LocalSaveKeepGame();
    }
}

/// Keeps the game once the story has waited for the player for a few frames. Text that passes by never waits so long.
void CTWork_Adventure::KeepAtRest() {
    constexpr std::uint32_t PictureFrame = 10, SaveFrame = PictureFrame + 1;
    ++m_restFrames;
    if (m_restFrames == PictureFrame && CanSaveNow()) {
        MayFail(LogHr(SaveDataCaptureScreen()));
    } else if (m_restFrames == SaveFrame) {
        KeepGame();
    }
}

void CTWork_Adventure::Want(std::int32_t action) {
    m_wanted = action;
    m_wantedAt = TheFrameTimer.GetFrameStart();
}

/// Whoever asks for a menu while text is written or figures fade in gets it afterwards. After a longer wait nobody
/// expects it any more.
bool CTWork_Adventure::IsActionWanted() const {
    constexpr std::uint32_t Patience = 1500;  // ms
    return m_wanted != TrayCode::None && TheFrameTimer.GetFrameStart() - m_wantedAt < Patience;
}

HRESULT CTWork_Adventure::CheckSystemInput(bool& taken, bool keepModes) {
    KeepAtRest();
    CTaskInfo* const tray = GetTask(AdvTask::Tray);
    std::int32_t code = TrayCode::None;
    TRY(LogHr(SystemTrayPollButton(tray, code, keepModes || record.dungeonActive)));
    if (IsActionWanted()) {
        code = std::exchange(m_wanted, TrayCode::None);
    }
    taken = true;
    if (code == TrayCode::None) {
        const bool waits = SystemTrayIsAutoWaiting(tray) || SoundIsVoicePlaying(0);
        const bool isHeld = waits && (IsAutoMode() || record.dungeonActive);
        if (autoWaitOff) {
            MayFail(SystemTraySetAutoWait(tray, 0));
        }
        taken = isHeld && !autoWaitOff && (record.dungeonActive || !ScenarioIsPageAdvanceInput());
        return S_OK;
    }

    struct Action {
        std::int32_t code;
        std::uint32_t needed;  ///< TrayAvailability
        TaskProc firstStep;
    };
    constexpr Action Actions[] = {
        {TrayCode::HideWindows, 0, WorkProc<&CTWork_Adventure::StepHideWindows>},
        {TrayCode::Save, TrayAvailability::Save, WorkProc<&CTWork_Adventure::StepSave>},
        {TrayCode::Load, TrayAvailability::Load, WorkProc<&CTWork_Adventure::StepLoad>},
        {TrayCode::QuickSave, TrayAvailability::QuickSave, WorkProc<&CTWork_Adventure::StepCaptureForQuickSave>},
        {TrayCode::QuickLoad, TrayAvailability::QuickLoad, WorkProc<&CTWork_Adventure::StepQuickLoadQuery>},
        {TrayCode::Backlog, 0, WorkProc<&CTWork_Adventure::StepBackLog>},
        {TrayCode::StatusMenu, 0, WorkProc<&CTWork_Adventure::StepStatusMenu>},
        {TrayCode::Settings, 0, WorkProc<&CTWork_Adventure::StepSettings>},
    };
    const bool isByMouse = TrayCode::IsByMouse(code);
    for (const Action& action : Actions) {
        if (code - (isByMouse ? 1 : 0) == action.code) {
            byMouse = isByMouse;
            if ((GetActionAvailability() & action.needed) == action.needed) {
                BeginAction(action.firstStep);
            } else {
                ScenarioCancelAutoSkip();
            }
        }
    }
    return S_OK;
}

void CTWork_Adventure::PauseScript() {
    GetScenarioTask()->Set(TaskFlag::Paused);
    if (CTaskInfo* const tray = GetTask(AdvTask::Tray)) {
        SystemTrayEnableInput(tray, false);
    }
    if (CTaskInfo* const choices = GetTask(AdvTask::Choices)) {
        MayFail(DestEnableInput(choices, false));
    }
}

void CTWork_Adventure::ResumeScript() {
    m_isBusy = false;
    GetScenarioTask()->Set(TaskFlag::Paused, false);
    if (CTaskInfo* const tray = GetTask(AdvTask::Tray)) {
        SystemTrayEnableInput(tray, !record.fieldMapActive);  // the map has keys of its own
    }
    if (CTaskInfo* const choices = GetTask(AdvTask::Choices)) {
        MayFail(DestEnableInput(choices, true));
    }
}

/// Back to what was interrupted: the story, the dungeon or the map. It runs in this frame already.
STaskResult CTWork_Adventure::GoOn(CTaskInfo& task) {
    EndRest();  // what has just closed may have changed the game
    ResumeScript();
    const TaskProc running = record.dungeonActive    ? WorkProc<&CTWork_Adventure::StepDungeonRunning>
                             : record.fieldMapActive ? WorkProc<&CTWork_Adventure::StepFieldMapRunning>
                                                     : WorkProc<&CTWork_Adventure::StepRun>;
    task.SetStep(running);
    return running(task);
}

void CTWork_Adventure::BeginAction(TaskProc firstStep) {
    m_task->SetStep(firstStep);
    PauseScript();
    ScenarioCancelAutoSkip();
}

// The stage without its panels.

STaskResult CTWork_Adventure::StepHideWindows(CTaskInfo& task) {
    MayFail(SetUiVisible(false));
    task.SetStep(WorkProc<&CTWork_Adventure::StepWindowsHidden>);
    return TaskResult_Yield;
}

STaskResult CTWork_Adventure::StepWindowsHidden(CTaskInfo& task) {
    constexpr std::uint64_t Back =
        Button::MouseLeft | Button::MouseRight | Button::Confirm | Button::Cancel | Button::ToggleWindows;
    if (TaskIsQuitDialogActive() || !TheInput.IsButtonPushed(Back)) {
        return TaskResult_Yield;
    }
    MayFail(SetUiVisible(true));
    task.SetStep(WorkProc<&CTWork_Adventure::StepGoOn>);  // so that this input turns no page
    return TaskResult_Yield;
}

// Screens that hold the game: the next step runs when they have closed.

STaskResult CTWork_Adventure::OpenScreen(CTaskInfo& task, HRESULT (CTWork_Adventure::*open)(), TaskProc afterwards) {
    if (TaskIsRootPending()) {
        return TaskResult_Yield;
    }
    TheFrameTimer.Skip();
    const HRESULT hr = (this->*open)();
    task.SetStep(afterwards);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult CTWork_Adventure::StepSettings(CTaskInfo& task) {
    return OpenScreen(task, &CTWork_Adventure::OpenSettings, WorkProc<&CTWork_Adventure::StepGoOn>);
}
STaskResult CTWork_Adventure::StepBackLog(CTaskInfo& task) {
    return OpenScreen(task, &CTWork_Adventure::OpenBackLog, WorkProc<&CTWork_Adventure::StepGoOn>);
}
HRESULT CTWork_Adventure::OpenSettings() {
    return ConfigModeStart();
}
HRESULT CTWork_Adventure::OpenBackLog() {
    return BackLogOpen(byMouse);
}

STaskResult CTWork_Adventure::StepSave(CTaskInfo& task) {
    m_saveWindow.mode = SaveWindowMode::Save;
    return StepSaveWindow(task);
}
STaskResult CTWork_Adventure::StepLoad(CTaskInfo& task) {
    m_saveWindow.mode = SaveWindowMode::Load;
    return StepSaveWindow(task);
}
STaskResult CTWork_Adventure::StepSaveWindow(CTaskInfo& task) {
    return OpenScreen(task, &CTWork_Adventure::OpenSaveWindow, WorkProc<&CTWork_Adventure::StepSaveWindowClosed>);
}

HRESULT CTWork_Adventure::OpenSaveWindow() {
    const std::uint32_t availability = GetActionAvailability();
    m_saveWindow = {.mode = m_saveWindow.mode,
                    .noSave = (availability & TrayAvailability::Save) == 0,
                    .noLoad = (availability & TrayAvailability::Load) == 0,
                    .captureScreen = true,
                    .leaveInBlack = true,
                    .openedByMouse = byMouse};
    return SaveDataWindowOpen(m_saveWindow);
}

STaskResult CTWork_Adventure::StepSaveWindowClosed(CTaskInfo& task) {
    TheFrameTimer.Skip();
    if (m_saveWindow.mode == SaveWindowMode::ReturnToMenu) {
        MayFail(CoverBlack());
        return StepToTitle(task);
    }
    if (m_saveWindow.mode == SaveWindowMode::Load && m_saveWindow.resultSlot != SSaveDataWindowParam::Closed) {
        MayFail(CoverBlack());
        m_slotToLoad = static_cast<std::uint32_t>(m_saveWindow.resultSlot);
        return StepLoadSlot(task);
    }
    return GoOn(task);
}

// Quick saving: the picture is that of the frame drawn next.

STaskResult CTWork_Adventure::StepCaptureForQuickSave(CTaskInfo& task) {
    MayFail(LogHr(SaveDataCaptureScreen()));
    task.SetStep(WorkProc<&CTWork_Adventure::StepQuickSave>);
    return TaskResult_Yield;
}

STaskResult CTWork_Adventure::StepQuickSave(CTaskInfo& task) {
    return OpenScreen(task, &CTWork_Adventure::SaveQuickly, WorkProc<&CTWork_Adventure::StepGoOn>);
}

HRESULT CTWork_Adventure::SaveQuickly() {
    MayFail(LogHr(SaveDataMakeThumbnail()));
    return QuickSaveExecute() ? SaveDataWindowQuickSaveNotice(&byMouse) : S_OK;
}

// Quick loading.

STaskResult CTWork_Adventure::StepQuickLoadQuery(CTaskInfo& task) {
    return OpenScreen(task, &CTWork_Adventure::AskQuickLoad, WorkProc<&CTWork_Adventure::StepQuickLoadAnswer>);
}

HRESULT CTWork_Adventure::AskQuickLoad() {
    const HRESULT hr = SaveDataWindowQuickLoadQuery(m_answer, &byMouse);
    m_answer = hr == S_FALSE ? AnswerYes : m_answer;
    return hr;
}

STaskResult CTWork_Adventure::StepQuickLoadAnswer(CTaskInfo& task) {
    m_slotToLoad = m_answer == AnswerYes ? AutoSaveGetNewestQuickSlot() : 0;
    if (m_slotToLoad == 0) {
        return GoOn(task);
    }
    PlaySystemSe(SystemSe::Load);
    return StepLoadSlot(task);
}

// The status menu, as a whole or with nothing but the storage.

void CTWork_Adventure::BeginStatusMenu() {
    KeepGame();
    m_isBusy = true;
    BeginAction(WorkProc<&CTWork_Adventure::StepStatusMenu>);
}
void CTWork_Adventure::BeginItemStorage() {
    KeepGame();
    m_isBusy = true;
    BeginAction(WorkProc<&CTWork_Adventure::StepItemStorage>);
}

STaskResult CTWork_Adventure::StepStatusMenu(CTaskInfo& task) {
    return OpenScreen(task, &CTWork_Adventure::OpenWholeStatusMenu, WorkProc<&CTWork_Adventure::StepStatusMenuClosed>);
}
STaskResult CTWork_Adventure::StepItemStorage(CTaskInfo& task) {
    return OpenScreen(task, &CTWork_Adventure::OpenStorage, WorkProc<&CTWork_Adventure::StepStatusMenuClosed>);
}

HRESULT CTWork_Adventure::OpenWholeStatusMenu() {
    using namespace StatusMenuFlag;
    const std::int32_t* const inTraining = ScenarioFindVariable(u"nInTraning");
    const std::uint32_t availability = GetActionAvailability();
    std::uint32_t flags = MayHandleItems;
    flags |= inTraining && *inTraining == 0 ? MayChangeSkills : 0;
    flags |= CanSaveNow() ? MaySave | CaptureForSave : 0;
    flags |= (availability & TrayAvailability::Load) != 0 ? MayLoad : 0;
    return OpenMenu(flags, {});
}

HRESULT CTWork_Adventure::OpenStorage() {
    using namespace StatusMenuFlag;
    return OpenMenu(MayHandleItems | CheckCapacity | StoragePage | OnePage, u"是否決定要結束道具倉庫畫面？");
}

HRESULT CTWork_Adventure::OpenMenu(std::uint32_t flags, std::u16string_view closingQuestion) {
    return OpenStatusMenu(&Slot(AdvTask::StatusMenu), m_task,
                          {.result = &m_statusMenuResult,
                           .members = TheStdParty.Members(),
                           .caption = closingQuestion,
                           .flags = flags,
                           .mode = UsePlace::Story,
                           .byMouse = &byMouse});
}

STaskResult CTWork_Adventure::StepStatusMenuClosed(CTaskInfo& task) {
    TheFrameTimer.Skip();
    switch (m_statusMenuResult.code) {
        case SStatusMenuResult::LoadSlot:
            MayFail(CoverBlack());
            m_slotToLoad = static_cast<std::uint32_t>(m_statusMenuResult.value);
            return StepLoadSlot(task);
        case SStatusMenuResult::ReturnToTitle:
            MayFail(CoverBlack());
            return StepToTitle(task);
        default:
            return GoOn(task);
    }
}

// A pop-up menu with the same commands, and some settings that change at once.

void CTWork_Adventure::ChooseFromMenu(std::int32_t item) {
    enum : std::int32_t {
        Save = 1,
        Load,
        Music = 6,
        Effects,
        Voices,
        SystemSounds,
        Settings,
        Title,
        FullScreen,
        Hide,
        Log
    };
    TaskProc next = WorkProc<&CTWork_Adventure::StepGoOn>;
    switch (item) {
        case Save:
            next = WorkProc<&CTWork_Adventure::StepSave>;
            break;
        case Load:
            next = WorkProc<&CTWork_Adventure::StepLoad>;
            break;
        case Music:
            TheSystemInf.SetBgmEnabled(!TheSystemInf.IsBgmEnabled());
            TheSndManager.ReplayPlaying();
            break;
        case Effects:
            TheSystemInf.SetSeEnabled(!TheSystemInf.IsSeEnabled());
            TheSndManager.ReplayPlaying();
            break;
        case Voices:
            TheSystemInf.SetVoiceEnabled(!TheSystemInf.IsVoiceEnabled());
            break;
        case SystemSounds:
            TheSystemInf.SetSystemSeEnabled(!TheSystemInf.IsSystemSeEnabled());
            break;
        case Settings:
            next = WorkProc<&CTWork_Adventure::StepSettings>;
            break;
        case Title:
            next = WorkProc<&CTWork_Adventure::StepTitleQuery>;
            break;
        case FullScreen:
            PostToMainWindow(MainWindowMessage::ToggleScreenMode);
            break;
        case Hide:
            next = WorkProc<&CTWork_Adventure::StepHideWindows>;
            break;
        case Log:
            next = WorkProc<&CTWork_Adventure::StepBackLog>;
            break;
        default:
            break;
    }
    BeginAction(next);
}

STaskResult CTWork_Adventure::StepTitleQuery(CTaskInfo& task) {
    return OpenScreen(task, &CTWork_Adventure::AskTitle, WorkProc<&CTWork_Adventure::StepTitleQueryAnswer>);
}

HRESULT CTWork_Adventure::AskTitle() {
    m_answer = 0;
    const HRESULT hr = QueryDialogInterCreate(
        YesOrCancel({.text = m_isRecollection ? u"是否決定要返回到場景選擇？" : u"是否決定要返回遊戲選單？",
                     .confirm = m_isRecollection ? Confirm::ReturnToScenes : Confirm::ReturnToTitle,
                     .silent = true}),
        m_answer, &byMouse);
    m_answer = hr == S_FALSE ? AnswerYes : m_answer;
    return hr;
}

STaskResult CTWork_Adventure::StepTitleQueryAnswer(CTaskInfo& task) {
    return m_answer == AnswerYes ? StepToTitle(task) : GoOn(task);
}
