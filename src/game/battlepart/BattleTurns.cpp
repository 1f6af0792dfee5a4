// Turns and their phases. In a phase one side acts; the player commands it before, or the computer has chosen.
#include <algorithm>

#include "BattleBG.h"
#include "BattleDrawActPoint.h"
#include "BattleDrawApproval.h"
#include "BattleDrawCockpit.h"
#include "BattleDrawPhaseState.h"
#include "BattleDrawSong.h"
#include "BattleFlow.h"
#include "BattleInfoDraw.h"
#include "BattleMenu.h"
#include "BattlePartyEso.h"
#include "BattleTurnOrder.h"
#include "app/InputPlus.h"
#include "app/Log.h"

namespace {

constexpr std::uint32_t Cover = 500;  // ms

bool SideHasFighter(const CBattleCtrl& ctrl, std::int32_t side) {
    for (const CBattleChar* const character : ctrl.GetPlaces(side)) {
        const CBattleChar* const fighter = character && ctrl.HasPartner(side) ? character->partner : character;
        if (fighter && !fighter->IsDown()) {
            return true;
        }
    }
    return false;
}

/// What it will do, from what was chosen for it; nothing when it is down, for then the choice is an old one.
void TakeChosenAction(CBattleChar& character) {
    const bool isIdle = character.Has(BattleCharFlag::NoAction) || character.IsDown();
    const bool goesOn = character.IsBackyard() && character.chosen.specialSkill < 0 && !character.useItem;
    character.currentSkill = isIdle                ? nullptr
                             : character.useItem   ? character.GetActionSkill()
                             : character.IsFront() ? character.GetSelectedSkill()
                                                   : character.GetSelectedSpecialSkill();
    if (isIdle || !goesOn) {
        character.ClearContinuedSkill();
    }
    character.UpdateTarget();
}

}  // namespace

BattleVerdict BattleVictoryCheck(const CBattleCtrl& ctrl, std::int32_t mode) {
    constexpr std::int32_t lastModeWithDraws = 1;
    const bool own = SideHasFighter(ctrl, 0), enemy = SideHasFighter(ctrl, 1);
    if (own) {
        return enemy ? BattleVerdict::GoesOn : BattleVerdict::Victory;
    }
    return enemy || mode > lastModeWithDraws ? BattleVerdict::Defeat : BattleVerdict::Draw;
}

SBattlePhase BattleNextPhase(BattleInitiative initiative, std::int32_t side) {
    const bool playerFirst = initiative == BattleInitiative::Player || initiative == BattleInitiative::PlayerAlone;
    const std::int32_t first = playerFirst ? 0 : 1;
    if (side < 0) {
        return {first, initiative};
    }
    if (initiative == BattleInitiative::PlayerAlone || initiative == BattleInitiative::EnemyAlone) {
        return {-1, playerFirst ? BattleInitiative::Player : BattleInitiative::Enemy};
    }
    return {side == first ? OtherSide(first) : -1, initiative};
}

HRESULT CBattleFlow::StartTurn() {
    CBattleCtrl& ctrl = Ctrl();
    ctrl.StartTurnAp(0);
    ctrl.StartTurnAp(1);
    m_hasActed = m_hasChosen = {};
    ctrl.Set(BattleFlag::AudienceShift, ctrl.CalcAudienceShift(Param().audience.shares, ctrl.audienceShift));
    return GoOn(&CBattleFlow::ChoosePhase);
}

HRESULT CBattleFlow::ChoosePhase() {
    CBattleCtrl& ctrl = Ctrl();
    CBattleParam& param = Param();
    switch (BattleVictoryCheck(ctrl, param.mode)) {
        case BattleVerdict::Victory:
            return GoOn(&CBattleFlow::Win);
        case BattleVerdict::Defeat:
            return GoOn(&CBattleFlow::Lose);
        case BattleVerdict::Draw:
            return GoOn(&CBattleFlow::Draw);
        case BattleVerdict::GoesOn:
            break;
    }
    const std::int32_t before = ctrl.currentSide;
    const SBattlePhase phase = BattleNextPhase(param.initiative, before);
    TRY(param.SetInitiative(static_cast<std::int32_t>(phase.initiative)));
    if (phase.side >= 0 && ++param.phaseCount > param.phaseLimit) {
        return GoOnLater(&CBattleFlow::Draw);
    }
    ctrl.timing = BattleTiming::PhaseStart;
    ctrl.currentSide = phase.side;
    if (before >= 0 && before != phase.side) {
        ctrl.Set(BattleFlag::SideChanged);
    }
    return GoOnLater(phase.side >= 0 ? &CBattleFlow::StartPhase : &CBattleFlow::EndTurn);
}

HRESULT CBattleFlow::EndTurn() {
    CBattleCtrl& ctrl = Ctrl();
    ctrl.timing = BattleTiming::TurnEnd;
    if (ctrl.FindNextActor()) {
        return GoOn(&CBattleFlow::StartAction);
    }
    ++Param().turnCount;
    ctrl.EndTurn();
    TRY(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneFront, Cover, PlaneState::Covered));
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::StartTurn);
}

HRESULT CBattleFlow::StartPhase() {
    CBattleCtrl& ctrl = Ctrl();
    LogPrint(Here(), LogType::Information, u"Battle : turn %d, side %d", Param().turnCount + 1, ctrl.currentSide);
    const auto& sides = Param().sides;
    const auto ai = std::ranges::find_if(sides, [](const SBattleSide& side) { return side.aiScript != 0; });
    ctrl.aiSide = ai != sides.end() ? static_cast<std::int32_t>(ai - sides.begin()) : ctrl.aiSide;
    if (sides.at(static_cast<std::size_t>(ctrl.currentSide)).aiScript != 0) {
        ctrl.aiSide = ctrl.currentSide;
        return ChooseForAi(&CBattleFlow::BeginActions);
    }
    TCtrlChild_BattleBG_ResetCamera();
    if (TCtrlChild_BattlePlaneFilter_GetState(BattleSlot::PlaneFront) == PlaneState::Covered) {
        return GoOn(&CBattleFlow::PrepareCommands);
    }
    TRY(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneFront, Cover, PlaneState::Covered));
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::PrepareCommands);
}

HRESULT CBattleFlow::BeginActions() {
    if (Ctrl().Has(BattleFlag::GiveUp)) {
        return GoOn(&CBattleFlow::Lose);
    }
    constexpr std::int32_t belowCockpit = 120;
    TRY(ApplyAudienceShift(belowCockpit));
    return GoOnLater(&CBattleFlow::TurnStartActions);
}

HRESULT CBattleFlow::ApplyAudienceShift(std::int32_t top) {
    CBattleCtrl& ctrl = Ctrl();
    if (!ctrl.Has(BattleFlag::AudienceShift)) {
        return S_OK;
    }
    SBattleAudience& audience = Param().audience;
    const AudienceShares before = audience.shares;
    Param().ChangeAudience(0, ctrl.audienceShift);
    TRY(TCtrlChild_BattleAudience_Animate(before, audience.shares));
    ctrl.Set(BattleFlag::AudienceShift, false);
    return TMake_BattleInfoDraw(m_task, BattleSlot::Info,
                                {.text = u"聽眾值已調整", .fontSize = 16, .milliseconds = 2500, .top = top});
}

// The player commands.

HRESULT CBattleFlow::ResetHudPlaces(bool isMenu) {
    constexpr POINT approval{49, -4}, menuAudience{189, 33}, audience{189, 69}, menuPoints{0, -38};
    TRY(TCtrlChild_BattleApproval_SetPos(approval));
    TRY(TCtrlChild_BattleAudience_SetPos(isMenu ? menuAudience : audience));
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        TRY(TCtrlChild_BattleActPoint_SetLayout(side, isMenu ? menuPoints : POINT{}, 0));
        TRY(TCtrlChild_BattleCockpit_ShowBackyard(side, !isMenu, false));
        TRY(TCtrlChild_BattleCockpit_Show(side, !isMenu, false));
    }
    return TCtrlChild_BattlePhaseState_Show(!isMenu);
}

HRESULT CBattleFlow::PrepareCommands() {
    HideMessageWindow(false);
    TRY(ResetHudPlaces(true));
    BattleFadeFillAll();
    TCtrlChild_BattleBG_ResetScroll();
    TRY(TMake_BattleDrawPartyESO(m_task, Ctrl().currentSide));
    if (const HRESULT hr = TCtrlChild_BattleBG_ChangeScene(0, false); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"背景の變更に失敗しました。 %d", 0);
    }
    return ChooseForAi(&CBattleFlow::OpenMenu);
}

HRESULT CBattleFlow::OpenMenu() {
    if (const HRESULT hr = TMake_BattleMenuTask(m_task); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"Failed TMake_BattleMenuTask.");
    }
    return BattleGetTaskSlot(BattleSlot::Menu) ? Rest() : GoOnLater(&CBattleFlow::CommandsClosed);
}

/// Whenever the menu has opened or closed, it waits for the battle's answer.
HRESULT CBattleFlow::OnMenuEvent(const SBattleEvent& event) {
    switch (event.Event()) {
        case BattleEvent::MenuOpened:
            return RunLabel(u"EM_MenuOpen", true, &CBattleFlow::MenuOpened);
        case BattleEvent::MenuClosed:
            return RunLabel(u"EM_MenuClose", false, &CBattleFlow::CloseMenu);
        case BattleEvent::CommandOpened:
            return RunLabel(u"EM_CMDMenuOpen", true, &CBattleFlow::CommandMenuOpened);
        case BattleEvent::CommandClosed:
            return RunLabel(u"EM_CMDMenuClose", false, &CBattleFlow::CommandMenuClosed);
        case BattleEvent::ActPointLayout: {
            constexpr POINT above{0, -38};
            const bool isLow = event.value != 0;
            return TCtrlChild_BattleActPoint_SetLayout(Ctrl().currentSide == 1 ? 1 : 0, isLow ? POINT{} : above,
                                                       isLow ? 1 : 0);
        }
        default:
            return S_OK;
    }
}

HRESULT CBattleFlow::MenuOpened() {
    constexpr std::int32_t belowAudience = 63;
    TRY(ApplyAudienceShift(belowAudience));
    return GoOn(&CBattleFlow::WaitForMenuKeys);
}

HRESULT CBattleFlow::WaitForMenuKeys() {
    if (TheInput.IsButtonDown(Button::MouseLeft | Button::Confirm)) {
        return S_OK;
    }
    TRY(Rest());
    return LogHr(TCtrlChild_BattleMenu_NextProcess(false));
}

HRESULT CBattleFlow::CloseMenu() {
    TRY(GoOnLater(&CBattleFlow::CommandsClosed));
    return LogHr(TCtrlChild_BattleMenu_NextProcess(true));
}

HRESULT CBattleFlow::CommandsClosed() {
    return TCtrlChild_BattleMenu_IsClosed() ? GoOn(&CBattleFlow::TakeCommands) : S_OK;
}

HRESULT CBattleFlow::CommandMenuOpened() {
    TRY(Rest());
    return LogHr(TCtrlChild_BattleMenu_CommandNextProcess(false));
}

HRESULT CBattleFlow::CommandMenuClosed() {
    TRY(Rest());
    return LogHr(TCtrlChild_BattleMenu_CommandNextProcess(true));
}

/// A side that has already acted in this turn keeps the actions that it has.
void CBattleFlow::TakeSideCommands(std::int32_t side) {
    bool sings = false;
    for (CBattleChar* const character : Ctrl().GetPlaces(side)) {
        if (!character) {
            continue;
        }
        if (!m_hasActed.at(static_cast<std::size_t>(side))) {
            TakeChosenAction(*character);
        }
        sings = sings || HasSkillFlag(character->currentSkill, SkillFlag::Song);
    }
    if (!sings && TCtrlChild_BattleSong_Exists(side)) {
        TCtrlChild_BattleSong_Switch(side, true);
    }
}

HRESULT CBattleFlow::TakeCommands() {
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        TakeSideCommands(side);
    }
    TRY(ResetHudPlaces(false));
    BattleTaskEnd(BattleGetTaskSlot(BattleSlot::PartyEso));
    return GoOnLater(&CBattleFlow::BeginActions);
}
