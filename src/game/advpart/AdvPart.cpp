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
#include "textcontrol/AdvTextInfoPack.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/AdvWindow.h"

namespace {
constexpr std::uint32_t StagePages = 4;  ///< For the pictures that are there at the same time.
}

CTWork_Adventure::~CTWork_Adventure() {
    TheAppState.adventureRunning = false;
    TaskDeactivateDetach(m_scenario);
    TaskKill(m_window);  // it shows a page of the game state
    TheObjectManager.DeleteAll();
    TheSndManager.DeleteAllObjects();
}

HRESULT CTWork_Adventure::Start(CTaskInfo& root) {
    TRY(AdvObject::InitImageBuffer(StagePages));
    TRY(CreateMessageWindow(root));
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

/// It looks as the game state says, or as its skin does.
HRESULT CTWork_Adventure::CreateMessageWindow(CTaskInfo& root) {
    constexpr std::u16string_view StandardSkin = u"Normal";
    const CAdvTextInfoPack& page = *CurrentGameState().Find(TextInfoSavePart);
    TRY(AdvWindowCreate(m_window, &root,
                        {.movePriority = 10,
                         .drawPriority = 0x6002738,
                         .control = &GsUIF::TheUIControl,
                         .itemId = 200,
                         .pack = &page,
                         .faceEdge = 256}));
    const bool hasSkin = !page.GetSkinName().empty();
    TRY(AdvWindowSetSkinByName(m_window, hasSkin ? std::u16string_view(page.GetSkinName()) : StandardSkin));
    return AdvWindowSetPlacement(m_window, page.windowPosition, page.windowSize);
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
