#include "AdvPart.h"

#include "AdvSaveData.h"
#include "Game.h"
#include "MainWindow.h"
#include "StartPart.h"
#include "advobject/AdvObjectManager.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundStack.h"
#include "tasksystem/TaskPriorities.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/AdvWindow.h"
#include "windowcontrol/SystemTray.h"
#include "windowcontrol/SystemTrayPicture.h"
#include "windowcontrol/WaitIcon.h"

namespace {
constexpr std::uint32_t StagePages = 4;  ///< For the pictures that are there at the same time.
}

CTWork_Adventure::~CTWork_Adventure() {
    TheAppState.adventureRunning = false;
    TaskDeactivateDetach(m_scenario);
    // These use each other and the game state: none outlives the story.
    for (CTaskInfo* const panel : {choices.Get(), m_waitIcon.Get(), window.Get(), tray.Get()}) {
        TaskKill(panel);
    }
    TheObjectManager.DeleteAll();
    TheSndManager.DeleteAllObjects();
}

HRESULT CTWork_Adventure::Start(CTaskInfo& root) {
    TRY(AdvObject::InitImageBuffer(StagePages));
    TRY(CreatePanels(root));
    CLocalSavePrivateData& game = CurrentGameState();
    TRY(ScenarioTaskCreate({.slot = &m_scenario,
                            .parent = &root,
                            .globalVariables = &GlobalVariables(),
                            .localVariables = &game.GetVariables(),
                            .commands = &GetScriptCommandTable(),
                            .owner = this}));
    TheAppState.adventureRunning = true;
    root.SetMessageHandler(WorkProc<&CTWork_Adventure::OnMessage>);
    if (game.Find(AdventureSavePart)->restoreMode != AdvRestoreMode::NewGame) {
        TRY(RestoreState());
    }
    const CLocalSceneParam& scene = game.GetSceneParam();
    return ScenarioStartFileAtOffset(m_scenario, scene.GetScenarioName(), scene.GetCursor());
}

HRESULT CTWork_Adventure::CreatePanels(CTaskInfo& root) {
    constexpr std::uint32_t Usable = 0x107;  // automatic reading, skipping, backlog, hiding the windows
    TRY(SystemTrayLoadArt());
    TRY(SystemTrayCreate(
        tray, &root,
        {.movePriority = MovePriority::SystemButtons, .drawPriority = DrawPriority::SystemButtons, .itemId = 1000}));
    TRY(SystemTrayAddBlocker(tray, &root));
    TRY(SystemTraySetBlockerHidden(tray, &root, Usable));
    TaskHide(tray);
    TRY(WaitIconCreate(m_waitIcon, &root, MovePriority::WaitIcon, DrawPriority::WaitIcon));
    return CreateMessageWindow(root);
}

void CTWork_Adventure::ShowWaitIcon(WaitIconState state) {
    SWaitIconImage image;
    std::shared_ptr<const CVTexture> texture;
    POINT position;
    HRESULT hr = AdvWindowGetSkinImage(window, AdvWindowIsShown(window), state, image, texture);
    hr = Failed(hr) ? hr : WaitIconFindPosition(image, window, position);
    hr = Failed(hr) ? hr : WaitIconSetImage(m_waitIcon, image, std::move(texture), position);
    TaskSetVisible(m_waitIcon, Succeeded(hr));
}

void CTWork_Adventure::HideWaitIcon() {
    TaskHide(m_waitIcon);
}

/// It looks as the game state says, or as its skin does.
HRESULT CTWork_Adventure::CreateMessageWindow(CTaskInfo& root) {
    constexpr std::u16string_view StandardSkin = u"Normal";
    const CAdvTextInfoPack& page = *CurrentGameState().Find(TextInfoSavePart);
    TRY(AdvWindowCreate(window, &root,
                        {.movePriority = MovePriority::Screen,
                         .drawPriority = DrawPriority::MessageWindow,
                         .control = &GsUIF::TheUIControl,
                         .itemId = 200,
                         .pack = &page,
                         .faceEdge = 256}));
    const bool hasSkin = !page.GetSkinName().empty();
    TRY(AdvWindowSetSkinByName(window, hasSkin ? std::u16string_view(page.GetSkinName()) : StandardSkin));
    return AdvWindowSetPlacement(window, page.windowPosition, page.windowSize);
}

/// Where the script stands is in the game state already, and the stage comes back with its pictures.
HRESULT CTWork_Adventure::RestoreState() {
    CLocalSavePrivateData& game = CurrentGameState();
    CTWork_Scenario* script = nullptr;
    TRY(GetWork(m_scenario, script));
    TRY(CParamAccess3::CopyParamStackSafe(script->access.stack, *game.Find(ParamStackSavePart)));
    TRY(TheSoundStack.CopyFrom(*game.Find(SoundStackSavePart)));
    TRY(TheSndManager.LoadState(*game.Find(SoundsSavePart)));
    TheSndManager.ResumeAll();
    return S_OK;
}

HRESULT CTWork_Adventure::StoreState() const {
    CLocalSavePrivateData& game = CurrentGameState();
    CTWork_Scenario* script = nullptr;
    TRY(GetWork(m_scenario, script));
    TRY(CParamAccess3::CopyParamStackSafe(*game.Find(ParamStackSavePart), script->access.stack));
    TRY(game.Find(SoundStackSavePart)->CopyFrom(TheSoundStack));
    *game.Find(SoundsSavePart) = TheSndManager.SaveState();
    *game.Find(ObjectsSavePart) = TheObjectManager.SaveState();
    game.Find(AdventureSavePart)->restoreMode = AdvRestoreMode::Continue;
    return S_OK;
}

int CTWork_Adventure::OnMessage(CTaskInfo& /*root*/, int message, std::intptr_t /*param*/) {
    return message == TaskMsg_SaveRequest ? static_cast<int>(StoreState()) : 0;
}

void CTWork_Adventure::OpenSaveWindow() {
    const bool saves = TheInput.IsButtonPushed(Button::Save);
    if ((!saves && !TheInput.IsButtonPushed(Button::Load)) || TaskIsQuitDialogActive() || TaskIsRootPending()) {
        return;
    }
    m_saveWindow = {
        .mode = saves ? SaveWindowMode::Save : SaveWindowMode::Load, .captureScreen = true, .leaveInBlack = true};
    if (Failed(LogHr(SaveDataWindowOpen(*m_saveWindow)))) {
        m_saveWindow.reset();
    }
}

/// The player may have chosen another game.
STaskResult CTWork_Adventure::FollowSaveWindow(CTaskInfo& root) {
    const SSaveDataWindowParam outcome = *std::exchange(m_saveWindow, std::nullopt);
    if (outcome.mode == SaveWindowMode::ReturnToMenu) {
        m_toTitle = true;
    } else if (outcome.resultSlot != SSaveDataWindowParam::Closed) {
        TheRestoreSlot = static_cast<std::uint32_t>(outcome.resultSlot);
        return EndPart(root, TheGameParts.newGame);
    }
    return TaskResult_Yield;
}

STaskResult CTWork_Adventure::Step(CTaskInfo& root) {
    if (m_saveWindow) {
        return FollowSaveWindow(root);
    }
    if (!m_toTitle) {
        OpenSaveWindow();
        return TaskResult_Yield;
    }
    TheGame->OnAdventureEnd();
    return EndPart(root, TheGameParts.title);
}

STaskResult AdvPartEntry(CTaskInfo& root) {
    return StartPart<CTWork_Adventure>(root, GamePart::Adventure);
}
