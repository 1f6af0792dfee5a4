// Into a battle and back. The screen belongs to the battle meanwhile, and what the cockpit plays is gone.
#include "Battle.h"
#include "DungeonAreas.h"
#include "DungeonData.h"
#include "DungeonEncounters.h"
#include "DungeonQuests.h"
#include "DungeonVariables.h"
#include "DungeonWork.h"
#include "Fade.h"
#include "app/Log.h"
#include "directgraphics/Scene.h"
#include "partylist/StdPartyInfo.h"
#include "soundcontrol/SoundControl.h"

HRESULT CTWork_Dungeon::BeginBattle() {
    TRY(SetupBattle(m_dungeon, m_battle));
    if (m_dungeon.record.bt != 0 || m_dungeon.encounter.isQuest || m_cockpit.IsWarning()) {
        GoTo<&CTWork_Dungeon::TMv_BattleMaskFade>();
    } else {
        m_cockpit.StartWarningPulse();
        GoTo<&CTWork_Dungeon::TMv_BattleWarning>();
    }
    return S_OK;
}

STaskResult CTWork_Dungeon::TMv_BattleWarning(CTaskInfo& /*task*/) {
    constexpr std::uint32_t Duration = 1000;
    UpdateFaces();
    if (m_cockpit.GetWarningTime() >= Duration) {
        GoTo<&CTWork_Dungeon::TMv_BattleMaskFade>();
    }
    return TaskResult_Yield;
}

STaskResult CTWork_Dungeon::TMv_BattleMaskFade(CTaskInfo& /*task*/) {
    UpdateFaces();
    GoTo<&CTWork_Dungeon::TMv_BattleFadeOut>();
    return Done(Cover(FadeMask::Battle, Black));
}

STaskResult CTWork_Dungeon::TMv_BattleFadeOut(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (MaskFadeIsRunning(m_maskFade)) {
        return TaskResult_Yield;
    }
    GoTo<&CTWork_Dungeon::TMv_BattleCreate>();
    return Done(CoverAtOnce(Black));
}

STaskResult CTWork_Dungeon::TMv_BattleCreate(CTaskInfo& /*task*/) {
    if (FadeIsRunning(m_fade) || !HasScriptStopped()) {
        return TaskResult_Yield;
    }
    GoTo<&CTWork_Dungeon::TMv_BattleWait>();
    return Done(CreateBattle());
}

HRESULT CTWork_Dungeon::CreateBattle() {
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {  // as the last talk has left it
        TRY(m_battle.SetMember(0, slot, TheStdParty.GetMember(static_cast<std::size_t>(slot))));
    }
    TaskDeactivateDetach(m_maskFade);
    m_cockpit.Hide();
    CTestESOPlay::StopAllSounds();
    m_cockpit.ReleaseEsoPlayers();
    Ask(DungeonParentRequest::BattleSceneClear);
    ReleaseViewScenes();
    return LogHr(TMake_Battle(m_task, m_battleTask, m_battle));
}

// And back.

bool CTWork_Dungeon::IsBeaten() const {
    const std::int32_t tutorial = DungeonGetVariable(DungeonVariable::Tutorial);
    return m_battle.result == BattleResult::Defeat && (tutorial == 0 || tutorial == DungeonVariable::FightsCount);
}

STaskResult CTWork_Dungeon::TMv_BattleWait(CTaskInfo& /*task*/) {
    if (BattleIsRunning(m_battleTask)) {
        return TaskResult_Yield;
    }
    HRESULT hr = TakePartyBack();
    hr = Succeeded(hr) ? FadeFrom(Black) : hr;
    if (Succeeded(hr)) {
        hr = IsBeaten() ? BeginAllDead() : ReturnFromBattle();
    }
    return Done(hr);
}

HRESULT CTWork_Dungeon::TakePartyBack() {
    Ask(DungeonParentRequest::BattleSceneRestore);
    m_isTalkOpen = true;
    TheStdParty.Clear();
    for (std::size_t place = 0; place < CStdPartyInfo::PlaceCount; ++place) {
        TRY(TheStdParty.SetMember(place, m_battle.sides[0].members.at(place)));
    }
    m_dungeon.record.CountBattle();
    // The enemies, which would otherwise stay in every save.
    return LogHr(BattleReleaseSideMembers(m_battle, 1));
}

/// Guardians leave the stairs behind them. An enemy is gone after any end of its battle.
void CTWork_Dungeon::SettleObjectHere() {
    m_isSymbolGone = false;
    SMazeObject* const object = GetObjectHere();
    if (object && object->kind != MazeObjectKind::Stairs) {
        RemoveObjectHere();
    } else if (object && m_battle.result == BattleResult::Victory) {
        object->party = nullptr;
    }
}

HRESULT CTWork_Dungeon::ReturnFromBattle() {
    m_cockpit.StopWarningPulse();
    if (m_dungeon.encounter.isQuest && m_dungeon.record.bt == 0) {
        m_cockpit.StartWarningPulse();  // the bonus battle is still to come
    }
    SettleObjectHere();
    m_cockpit.RebuildEsoParts();
    m_cockpit.Show();
    m_view.ResetCamera(m_dungeon.floor.facing);
    TRY(LoadViewScenes());
    UpdateView();
    GoTo<&CTWork_Dungeon::TMv_BattleReturn>();
    return S_OK;
}

STaskResult CTWork_Dungeon::TMv_BattleReturn(CTaskInfo& /*task*/) {
    UpdateFaces();
    m_cockpit.LightButtons();
    return FadeIsRunning(m_fade) ? TaskResult_Yield : Done(EndBattle());
}

HRESULT CTWork_Dungeon::EndBattle() {
    constexpr std::int32_t All = 100;
    SDungeonStaging& staging = m_dungeon.staging;
    const bool isWon = m_battle.result == BattleResult::Victory;
    LogPrint(Here(), LogType::Information, u"back from a battle : %d", m_battle.result);
    TaskDeactivateDetach(m_fade);
    if (m_battle.result == BattleResult::Defeat) {
        HealParty(All);
    }
    PlayMusic();
    if (std::exchange(m_dungeon.encounter.isMissionGuardian, false) && isWon) {
        RecordFloorReached(m_dungeon.record.place, m_dungeon.record.floor);
        DungeonSetVariable(DungeonVariable::MissionEndNo, DungeonGetMissionExecNo());
        QuestCheckStart<&CTWork_Dungeon::TMv_ReturnScriptWait>();
        return S_OK;
    }
    ClearStaging();
    if (m_dungeon.encounter.isQuest) {
        m_cockpit.StartShutter(PickShutter(CockpitShutter::Rise3));
        QuestCheckStart<&CTWork_Dungeon::TMv_Main>();
        return S_OK;
    }
    if (isWon) {
        BTStep(m_dungeon);
        if (const std::int32_t chosen = ChooseVictoryStaging(); chosen >= 0) {
            SoundStopBgmExcept(0, 0);
            StartStaging(chosen);
            staging.followsVictory = true;
            m_cockpit.SetHintRow(chosen);
            GoTo<&CTWork_Dungeon::TMv_Main>();
            return S_OK;
        }
    }
    GoOnWithoutStaging();
    return S_OK;
}

/// -1 for none. The view then shows at once that an omen has ended, or which one follows a bonus battle.
std::int32_t CTWork_Dungeon::ChooseVictoryStaging() {
    const CDungeonSaveData& record = m_dungeon.record;
    const SDungeonTables& tables = m_dungeon.tables;
    const std::int32_t omen = m_dungeon.encounter.omen;
    const bool wasBonus = m_dungeon.encounter.bt == 0;
    if (!wasBonus) {
        if (omen == 0 && record.areaMode != 0) {
            SetAreaMode(0);
            return -1;
        }
        return omen != record.areaMode || omen == 0 ? ChooseZentyouEnsyutu(tables.omenStagings, omen, m_dungeon.draws)
                                                    : -1;
    }
    const std::int32_t chosen = Choose1BRenEnsyutu(tables.seriesStagings, record.setting, record.bt, m_dungeon.draws);
    if (chosen < 0 && record.bt != 0) {
        SetAreaMode(omen);
    }
    return chosen;
}

void CTWork_Dungeon::GoOnWithoutStaging() {
    constexpr int HyperChance = 10;
    SDungeonEncounter& encounter = m_dungeon.encounter;
    m_cockpit.StartShutter(PickShutter(CockpitShutter::Rise3));
    if (!encounter.isBoss && m_dungeon.record.bt == 0 && m_dungeon.draws() % Percent < HyperChance) {
        encounter.isHyper = true;
        GoTo<&CTWork_Dungeon::TMv_Main>();
    } else {
        GoOnAfterBattle();
    }
}

/// Behind a guardian lie the stairs. The quests' script runs first, so that the guardian's defeat counts even if the
/// party goes home from there.
void CTWork_Dungeon::GoOnAfterBattle() {
    if (std::exchange(m_dungeon.encounter.isBoss, false) && m_battle.result == BattleResult::Victory) {
        ReachStairs();
        QuestCheckStart<&CTWork_Dungeon::TMv_Stairs>();
    } else {
        QuestCheckStart<&CTWork_Dungeon::TMv_Main>();
    }
}

// The party was beaten.

HRESULT CTWork_Dungeon::BeginAllDead() {
    LogPrint(Here(), LogType::Information, u"the party was beaten");
    TRY(AllDead(m_cockpit));
    m_task.SetDrawProc(WorkProc<&CTWork_Dungeon::DrawAllDead>);
    GoTo<&CTWork_Dungeon::TMv_AllDeadMessage>();
    return S_OK;
}

STaskResult CTWork_Dungeon::DrawAllDead(CTaskInfo& /*task*/) {
    if (const CScene scene; scene) {
        LogHr(m_cockpit.DrawDefeat());
    }
    return TaskResult_Yield;
}

STaskResult CTWork_Dungeon::TMv_AllDeadMessage(CTaskInfo& /*task*/) {
    if (FadeIsRunning(m_fade)) {
        return TaskResult_Yield;
    }
    TaskDeactivateDetach(m_fade);
    GoTo<&CTWork_Dungeon::TMv_AllDeadWait>();
    return Done(Tell(u"將會回到地上。\n尚未鑑定的道具將會全部遺失。"));
}

STaskResult CTWork_Dungeon::TMv_AllDeadWait(CTaskInfo& /*task*/) {
    if (!m_dialog) {
        ReturnToSurface();
    }
    return TaskResult_Yield;
}
