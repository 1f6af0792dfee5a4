#include "AdvPart.h"

#include "Game.h"
#include "MainWindow.h"
#include "StartPart.h"
#include "advobject/AdvObjectManager.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "soundcontrol/SndManager.h"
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

STaskResult CTWork_Adventure::Step(CTaskInfo& root) {
    if (!m_toTitle) {
        return TaskResult_Yield;
    }
    TheGame->OnAdventureEnd();
    return EndPart(root, TheGameParts.title);
}

STaskResult AdvPartEntry(CTaskInfo& root) {
    return StartPart<CTWork_Adventure>(root, GamePart::Adventure);
}
