// Battles that the story starts: the party against a group of enemies. The story's stage is gone afterwards.
#include "AdvWork.h"
#include "Battle.h"
#include "DataChar.h"
#include "app/CrtRand.h"
#include "app/FrameTimer.h"
#include "app/Log.h"
#include "partylist/EnemyParty.h"
#include "partylist/StdPartyInfo.h"
#include "scenariocontrol/ScenarioInput.h"

namespace {

PartyLevels RollLevels(const SPartyAppearance& group) {
    PartyLevels levels{};
    for (std::size_t i = 0; i < levels.size(); ++i) {
        const SLevelRange& range = group.levels.members.at(i);
        const int more = range.maxLevel - range.minLevel;
        levels.at(i) = range.minLevel + (more > 0 ? CrtRand() % more : 0);
    }
    return levels;
}

HRESULT SetupEnemies(CBattleParam& param, const SBattleStart& start) {
    const SPartyAppearance* const group = FindAdvPartyAppearance(start.enemies);
    if (!group) {
        return LogFail(E_NOT_FOUND);
    }
    PartyMembers members{};
    const HRESULT hr = CreateAdvParty(start.enemies, RollLevels(*group), members);
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        TRY(param.SetMember(1, slot, members.at(static_cast<std::size_t>(slot))));
    }
    TRY(LogHr(hr));                   // those who could be made are released with the others
    if (members == PartyMembers{}) {  // levels of 0 leave them out
        return LogFail(E_NOT_FOUND);
    }
    param.SetDropTable(&group->drops);
    param.bgm = group->music;
    return param.SetSideAi(1, false, start.enemyScript > 0 ? start.enemyScript : group->script, false);
}

}  // namespace

HRESULT CTWork_Adventure::StartBattle(const SBattleStart& start) {
    KeepGame();  // it begins anew when the game is continued
    if (const HRESULT hr = SetupBattle(start); Failed(hr)) {
        MayFail(ReleaseGuests());
        return hr;
    }
    m_isBusy = true;
    m_task->SetStep(WorkProc<&CTWork_Adventure::StepBattle>);
    return S_OK;
}

HRESULT CTWork_Adventure::SetupBattle(const SBattleStart& start) {
    constexpr std::int32_t byMode = -1;
    CBattleParam& param = m_battleParam;
    param.Clear();
    for (std::size_t place = 0; place < CStdPartyInfo::PlaceCount; ++place) {
        TRY(param.SetMember(0, static_cast<std::int32_t>(place), TheStdParty.GetMember(place)));
    }
    TRY(SetupEnemies(param, start));
    param.SetCommonScript(u"BtlCom");
    TRY(LogHr(param.SetMode(start.mode, byMode)));
    param.SetPhaseLimit(start.phaseLimit);
    TRY(LogHr(param.SetInitiative(start.initiative)));
    if (start.field < 0) {  // would be a field by its name, which scripts can't give
        return LogFail(E_INVALIDARG);
    }
    TRY(LogHr(param.SetField(start.field)));
    if (start.partner >= 0) {
        TRY(LogHr(CreateCharFromSetting(static_cast<std::uint32_t>(start.partner), false, m_partner)));
        TRY(param.SetSidePartner(0, start.partnerMode, !start.partnerMode, m_partner));
    }
    param.SetupAudience(start.audienceMin, start.audienceMax, start.audienceTotal, &start.shares);
    param.SetAudience(start.approval);
    if (start.victoryThreshold >= 0) {
        param.SetVictoryThreshold(start.victoryThreshold);
    }
    return S_OK;
}

STaskResult CTWork_Adventure::StepBattle(CTaskInfo& task) {
    TheFrameTimer.Skip();
    PauseScript();
    ClearSkipAuto();
    SetSkipState(false);
    HideWaitIcon();
    const HRESULT hr = ClearStage();
    ReleaseUi();
    task.SetStep(WorkProc<&CTWork_Adventure::StepBattleOpening>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult CTWork_Adventure::StepBattleOpening(CTaskInfo& task) {
    TheFrameTimer.Skip();
    task.SetStep(WorkProc<&CTWork_Adventure::StepBattleRunning>);
    const HRESULT hr = LogHr(TMake_Battle(task, Slot(AdvTask::Battle), m_battleParam));
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult CTWork_Adventure::StepBattleRunning(CTaskInfo& task) {
    if (BattleIsRunning(GetTask(AdvTask::Battle))) {
        return TaskResult_Yield;
    }
    TheFrameTimer.Skip();
    const HRESULT hr = LeaveBattle();
    return Failed(hr) ? TaskFail(hr) : GoOn(task);
}

/// All who were there for this battle alone.
HRESULT CTWork_Adventure::ReleaseGuests() {
    TRY(BattleReleaseSideMembers(m_battleParam, 1));
    if (m_partner) {
        DeleteFighter(std::exchange(m_partner, nullptr));
    }
    return S_OK;
}

/// The party stands as it stood in the end.
HRESULT CTWork_Adventure::LeaveBattle() {
    TheStdParty.Clear();
    for (std::size_t place = 0; place < CStdPartyInfo::PlaceCount; ++place) {
        TRY(TheStdParty.SetMember(place, m_battleParam.sides[0].members.at(place)));
    }
    TRY(ReleaseGuests());
    TRY(CreateUi());
    EnableSystemTray();
    return S_OK;
}
