#include "ThisGame.h"

#include "AdvPart.h"
#include "AdvSaveData.h"
#include "BloomTexture.h"
#include "DataChar.h"
#include "DungeonQuests.h"
#include "EsoOnePlay.h"
#include "GameTables.h"
#include "app/Log.h"
#include "app/SysMemLog.h"
#include "app/ThreadWorker.h"
#include "directgraphics/Graphics.h"
#include "partylist/StdPartyInfo.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "skillinfo/AbilityTrees.h"

/// 3D scenes can do without their glow.
HRESULT CThisGame::InitOnMainThread() {
    for (CBloomTexture& texture : TheBloomTextures) {
        MayFail(texture.Create(TheGraphics));
    }
    return S_OK;
}

HRESULT CThisGame::InitOnJobThread(IThreadJobHandlerInterface& handler) {
    for (HRESULT (*const load)() : {LoadDataChar, LoadAbilityTrees, DungeonQuestTablesLoad}) {
        if (handler.IsCancelRequested()) {
            return E_CANCELLED;
        }
        SysMemLog();
        TRY(load());
    }
    SysMemLog();
    return S_OK;
}

void CThisGame::Terminate() {
    for (CBloomTexture& texture : TheBloomTextures) {
        texture.Release();
    }
    EsoStaticRelease();
    ReleaseDataChar();
}

HRESULT CThisGame::SetupSaveData() {
    return LocalSaveRegisterData(TheLocalSaveData());
}

void CThisGame::ReleaseSaveData() {
    LocalSaveReleaseData();
    LogHr(TheLocalSaveData().Reset());
}

HRESULT CThisGame::ResetSaveData() {
    TheStdParty.Clear();
    return TheLocalSaveData().Initialize();
}

HRESULT CThisGame::RestoreSaveData(int /*slot*/) {
    if (!ThePendingStart.file.empty()) {
        CLocalSavePrivateData& game = CurrentGameState();
        CAdvSaveData& adventure = *game.Find(AdventureSavePart);
        adventure.Reset();  // wherever and however the game was finished
        adventure.restoreMode = AdvRestoreMode::Label;
        TRY(LogHr(game.GetSceneParam().SetScenarioName(ThePendingStart.file)));
        TRY(LogHr(game.GetSceneParam().SetLabelName(ThePendingStart.label)));
    }
    for (const auto& character : GetCharInfoList().Characters()) {
        character->Recalc();
    }
    DungeonQuestRestoreDefeatCounts();
    return S_OK;
}

HRESULT CThisGame::ClearRestoreInfo() {
    ThePendingStart = {};
    return S_OK;
}

void CThisGame::OnAdventureEnd() {
    TheStdParty.Clear();
}
