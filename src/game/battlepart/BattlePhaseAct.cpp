// An action from the moment when its actor steps in until the next one follows. What it does to others is told by
// BattleResolve.cpp; how others interrupt it, by BattleReactions.cpp.
#include <algorithm>

#include "BattleBG.h"
#include "BattleCharScript.h"
#include "BattleCharTask.h"
#include "BattleDrawActPoint.h"
#include "BattleDrawChangePhase.h"
#include "BattleDrawCockpit.h"
#include "BattleDrawEffectString.h"
#include "BattleDrawPhaseState.h"
#include "BattleDrawSkillName.h"
#include "BattleDrawSong.h"
#include "BattleFlow.h"
#include "BattleInfoDraw.h"
#include "BattlePartyEso.h"
#include "BattleStartString.h"
#include "CharDataAccess.h"
#include "app/InputPlus.h"
#include "app/Log.h"

namespace {

constexpr std::uint32_t Fade = 500, Slide = 800, Pause = 1000;  // ms

// A skill can send its user or its target to another place.
constexpr std::int32_t ToFront = 0, ToBack = 1, Stays = -1;

std::int32_t GetPositionRequest(const CBattleChar& character) {
    return (character.data->status.effectFlags & SkillState::IgnoresMoves) != 0 ? Stays : character.data->actionValue;
}

bool IsUndone(const CBattleChar& character) {
    return character.Has(BattleCharFlag::SongStopped) ||
           (character.Has(BattleCharFlag::Cancelled) && character.Has(BattleCharFlag::BreakSeen));
}

}  // namespace

// When somebody acts.

HRESULT CBattleFlow::TurnStartActions() {
    CBattleCtrl& ctrl = Ctrl();
    const BattleInitiative initiative = Param().initiative;
    const bool playerFirst = initiative == BattleInitiative::Player || initiative == BattleInitiative::PlayerAlone;
    if (!ctrl.Has(BattleFlag::ReactionMode) && ctrl.currentSide == (playerFirst ? 0 : 1)) {
        ctrl.timing = BattleTiming::TurnStart;
        if (ctrl.FindNextActor()) {
            return GoOn(&CBattleFlow::StartAction);
        }
    }
    return GoOn(&CBattleFlow::PhaseStartActions);
}

HRESULT CBattleFlow::PhaseStartActions() {
    TCtrlChild_BattleBG_ResetScroll();
    CBattleCtrl& ctrl = Ctrl();
    if (!ctrl.Has(BattleFlag::ReactionMode)) {
        ctrl.timing = BattleTiming::PhaseStart;
        if (ctrl.FindNextActor()) {
            return GoOn(&CBattleFlow::StartAction);
        }
    }
    return GoOn(&CBattleFlow::AttackActions);
}

HRESULT CBattleFlow::AttackActions() {
    Ctrl().timing = BattleTiming::Attack;
    TRY(PlaySideSong());
    return GoOn(&CBattleFlow::StartAction);
}

HRESULT CBattleFlow::PhaseEndActions() {
    CBattleCtrl& ctrl = Ctrl();
    if (ctrl.timing == BattleTiming::Attack) {
        ctrl.CommitAllActions();
    }
    if (!ctrl.Has(BattleFlag::ReactionMode)) {
        ctrl.timing = BattleTiming::PhaseEnd;
        if (ctrl.FindNextActor()) {
            return GoOn(&CBattleFlow::StartAction);
        }
    }
    return GoOn(&CBattleFlow::EndActions);
}

HRESULT CBattleFlow::EndActions() {
    CBattleCtrl& ctrl = Ctrl();
    if (ctrl.currentSide >= 0) {
        m_hasActed.at(static_cast<std::size_t>(ctrl.currentSide)) = true;
    }
    ctrl.EndActionPhase();
    TCtrlChild_BattleBG_ResetCamera();
    Param().audience.CountDownEffects();
    for (std::int32_t i = 0; i < BattleSideCount * BattleSlotCount; ++i) {
        TCtrlChild_BattleChar_End(BattleGetTaskSlot(BattleSlot::Characters + i));
    }
    m_presented = nullptr;
    m_prepared.clear();
    return GoOn(&CBattleFlow::ChoosePhase);
}

// The actor steps in.

HRESULT CBattleFlow::StartAction() {
    CBattleCtrl& ctrl = Ctrl();
    TCtrlChild_BattleBG_ResetCamera();
    TRY(ctrl.FreezeChain());
    if (CBattleChar* const target = Target()) {
        TRY(target->clips.SkipToStopClip(target->GetLayer()));
        target->Set(BattleCharFlag::Frozen);
    }
    if (!Actor()) {
        CBattleChar* const next = ctrl.FindNextActor();
        if (!next) {
            return GoOn(&CBattleFlow::EndActions);
        }
        ctrl.chain.Add(*next);
    }
    CBattleChar& actor = *Actor();
    actor.clips.ReleaseClips();
    const CBattleChar* const reactedTo = actor.reactingTo;
    if (!HoldsSkill(actor.currentSkill) || actor.currentSkill->charges < 1 ||
        !ctrl.HasValidTarget(actor, actor.currentSkill) ||
        !ctrl.CanUseSkill(ctrl.currentSide, actor, actor.currentSkill, reactedTo,
                          reactedTo ? reactedTo->currentSkill : nullptr)) {
        return GoOn(&CBattleFlow::EndActions);
    }
    ctrl.currentSkill = actor.currentSkill;
    TRY(TCtrlChild_BattlePhaseState_SetState(static_cast<std::int32_t>(ctrl.timing)));
    const bool isPhase = ctrl.currentSide >= 0;  // the end of a turn belongs to nobody
    if (isPhase && !ctrl.Has(BattleFlag::PhaseShown) && !TCtrlChild_BattleStartString_IsActive()) {
        ctrl.Set(BattleFlag::PhaseShown);
        TRY(TMake_BattleDrawChangePhase(m_task, ctrl.currentSide));
    }
    TRY(SelectStage(false));
    return CheckAction(&CBattleFlow::EnterActor);
}

HRESULT CBattleFlow::CheckAction(Step next) {
    CBattleCtrl& ctrl = Ctrl();
    TCtrlChild_BattleBG_ResetCamera();
    BattleRefreshCockpits();
    if (!Actor()) {
        return LogPrintHr(E_FAIL, Here(), LogType::Error, u"技能使用キャラクタが登録されていません。");
    }
    if (!Actor()->data) {
        return LogPrintHr(E_FAIL, Here(), LogType::Error, u"不正な技能使用キャラクタが指定されています。");
    }
    if (!ctrl.currentSkill) {
        return LogPrintHr(E_FAIL, Here(), LogType::Error, u"%s - 使用技能が登録されていません。",
                          CharDataGetName(*Actor()->data));
    }
    LogPrint(Here(), LogType::Information, u"Battle : %s (%d-%d) - %s", CharDataGetName(*Actor()->data),
             Actor()->place.side, Actor()->place.slot, ctrl.currentSkill->skill.data.name.View());
    ctrl.ClearHitState();
    ctrl.currentSkill->used = true;
    return GoOn(next);
}

HRESULT CBattleFlow::EnterActor() {
    CBattleCtrl& ctrl = Ctrl();
    if (Target()) {
        TRY(ctrl.FreezeChar(*Target()));
        ctrl.currentTarget = nullptr;
    }
    CBattleChar& actor = *Actor();
    actor.clips.StopMainLayer();
    actor.Set(BattleCharFlag::Frozen, false);
    RunCharLabel(actor, actor.IsFront() ? u"InESO" : u"WaitESO");
    TRY(StartAnimation(actor, BattleLayer::Main));
    TCtrlChild_BattleChar_StopEso(actor.animationTask);
    TRY(SelectStage(false));
    return Await({&CBattleFlow::AreAnimationsReady}, &CBattleFlow::FocusActor);
}

HRESULT CBattleFlow::FocusActor() {
    CBattleCtrl& ctrl = Ctrl();
    const bool slides = ctrl.Has(BattleFlag::SideChanged);
    TRY(BattleFadeCall([slides](BattleSlot plane) {
        return slides ? TCtrlChild_BattlePlaneFilter_SlideBars(plane, Slide, PlaneState::Clear)
                      : TCtrlChild_BattlePlaneFilter_Fade(plane, Fade, PlaneState::Clear);
    }));
    ctrl.Set(BattleFlag::SideChanged, false);
    CBattleChar& actor = *Actor();
    TRY(TCtrlChild_BattleCockpit_SetFrontSlot(actor.place.side, actor.place.slot, true));
    actor.clips.RestartLayerClip(BattleLayer::Main);
    TRY(ResumeAnimation(actor, BattleLayer::Main));
    TCtrlChild_BattleChar_PostCameraEvents(actor.animationTask);
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::ShowBanner);
}

HRESULT CBattleFlow::ShowBanner() {
    if (TCtrlChild_BattleStartString_IsActive()) {
        Ctrl().Set(BattleFlag::PhaseShown);
        TCtrlChild_BattleStartString_Play();
    }
    return Await({&CBattleFlow::IsBannerOver}, &CBattleFlow::WaitForActor);
}

HRESULT CBattleFlow::WaitForActor() {
    constexpr std::uint64_t goesOn =
        Button::MouseLeft | Button::MouseRight | Button::Confirm | Button::Cancel | Button::FastForward;
    CBattleChar& actor = *Actor();
    if (actor.clips.HasClip(BattleLayer::Main) && !TCtrlChild_BattleChar_IsLooping(actor.animationTask) &&
        !TheInput.IsButtonPushed(goesOn)) {
        return S_OK;
    }
    actor.Set(BattleCharFlag::Started);
    return GoOn(&CBattleFlow::DeclareAction);
}

// It says what it will do.

HRESULT CBattleFlow::Declare() {
    CBattleChar& actor = *Actor();
    const std::int32_t side = actor.place.side;
    TRY(TMake_CharScript(m_task, actor, actor.useItem ? u"Item" : u"Wait"));
    Ctrl().Ap(side).Confirm(&actor);
    TRY(TCtrlChild_BattleActPoint_Play(side, actor, true));
    return ShowSkillName(actor, *Ctrl().currentSkill);
}

HRESULT CBattleFlow::DeclareAction() {
    TRY(Declare());
    return Await({&CBattleFlow::IsCharScriptDone}, &CBattleFlow::ActionDeclared);
}

HRESULT CBattleFlow::ActionDeclared() {
    m_presented = Actor();
    return GoOn(&CBattleFlow::AskAtDeclaration);
}

// It does it.

HRESULT CBattleFlow::ExecuteAction() {
    CBattleChar& actor = *Actor();
    TRY(TCtrlChild_BattleCockpit_SetFrontSlot(actor.place.side, actor.place.slot, true));
    TRY(ComputeResults(Pass::Preview));
    const SSkillData& skill = Ctrl().currentSkill->skill.data;
    const bool reaches = Target() ? !Target()->IsDown() || (skill.effects & SkillEffect::Revives) != 0
                                  : GetTargetType(skill) == SkillTarget::Nobody;
    if (!reaches) {
        return GoOnLater(&CBattleFlow::CloseAction);
    }
    RunCharLabel(actor, u"WaitESO");
    TRY(actor.clips.RestartNextClip(true, BattleLayer::Main));
    TRY(ShowSkillName(actor, *Ctrl().currentSkill));
    actor.clips.RestartLayerClip(BattleLayer::Main);
    TRY(StartAnimation(actor, BattleLayer::Main));
    return Await({&CBattleFlow::AreAnimationsReady}, &CBattleFlow::ActionExecuted);
}

HRESULT CBattleFlow::ActionExecuted() {
    if (Ctrl().chain.GoToEnd()) {
        Ctrl().Set(BattleFlag::CutInPresentation, IsPictureClear());
        return GoOnLater(&CBattleFlow::ContinueChain);
    }
    return GoOn(&CBattleFlow::PlaySkill);
}

HRESULT CBattleFlow::PlaySkill() {
    CBattleChar& actor = *Actor();
    const CCharSkillData& skill = *Ctrl().currentSkill;
    TRY(TCtrlChild_BattleChar_NextClip(actor.animationTask));
    TRY(ResumeAnimation(actor, BattleLayer::Main));
    const bool fumbles = skill.HasUnmetNegativeRequirement(Param().audience.shares);
    if (fumbles) {
        actor.Set(BattleCharFlag::Fumbled);
        TRY(TMake_BattleDrawFunble(m_task));
    } else {
        RunCharLabel(actor, GetSkillLabel());
        TRY(TMake_BattleDrawEffectString(m_task, actor.place.side, skill.skill));
    }
    if (!IsPictureClear()) {
        TRY(WipeSide(PlaneState::Clear));
        TRY(SelectStage(false));
    }
    return GoOnLater(fumbles ? &CBattleFlow::CloseAction : &CBattleFlow::SkillShown);
}

HRESULT CBattleFlow::SkillShown() {
    CBattleChar& actor = *Actor();
    TRY(StartAnimation(actor, BattleLayer::Main));
    TCtrlChild_BattleChar_StopEso(actor.animationTask);
    if (actor.HasSkillFlag8()) {
        TRY(TMake_BattleDrawSong(m_task, actor.place.side));
    }
    if (!GetSpeechLabel().empty()) {
        TRY(TMake_CharScript(m_task, actor, GetSpeechLabel()));
    }
    SetFade(Pause, 0, 255);
    return Await({&CBattleFlow::IsVoiceOrPauseOver, &CBattleFlow::AreAnimationsReady, &CBattleFlow::AreFadesDone},
                 &CBattleFlow::SkillPlays);
}

HRESULT CBattleFlow::SkillPlays() {
    TRY(TCtrlChild_BattleChar_RestartClip(Actor()->animationTask));
    TRY(ResumeAnimation(*Actor(), BattleLayer::Main));
    return Await({&CBattleFlow::IsActorAtRest}, &CBattleFlow::SkillPlayed);
}

HRESULT CBattleFlow::SkillPlayed() {
    Actor()->Set(BattleCharFlag::AtResult);
    const bool othersFollow = Actor()->clips.HasNextClip(BattleLayer::Main);
    if (othersFollow && IsPictureClear()) {
        TRY(WipeSide(PlaneState::Covered));
        if (Actor()->HasSkillFlag8()) {
            TCtrlChild_BattlePlaneFilter_Finish(BattleSlot::PlaneMiddle);
        }
    }
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::Resolve);
}

// It is over.

HRESULT CBattleFlow::FinishAction() {
    const CBattleChar* const actor = Actor();
    const CBattleChar* const target = Target();
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        const bool staysBeside =
            actor && target && actor->place.side == target->place.side && side != actor->place.side;
        if (!staysBeside) {
            TCtrlChild_BattleSkillName_End(side, true);
        }
    }
    const CBattleChar* const next = Ctrl().chain.PeekNext();
    const std::int32_t request = actor && target ? GetPositionRequest(*actor) : Stays;
    const bool leaves =
        (request == ToFront && target->place.slot == 0) || (request == ToBack && target->place.slot == 1);
    const bool entersAnew = next && !next->Has(BattleCharFlag::Started);  // not in a band across his own picture
    const bool changesPicture = leaves || entersAnew || next != target;
    Ctrl().Set(BattleFlag::CutInPresentation, !changesPicture);
    if (changesPicture) {
        TRY(CoverAfterAction(next));
    }
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::ChangePositions);
}

HRESULT CBattleFlow::CoverAfterAction(const CBattleChar* next) {
    if (!IsPictureClear()) {
        return S_OK;
    }
    return next ? WipeSide(PlaneState::Covered)
                : TCtrlChild_BattlePlaneFilter_SlideBars(BattleSlot::PlaneMiddle, Slide, PlaneState::Covered);
}

/// It stops before it has had any effect.
HRESULT CBattleFlow::CloseAction() {
    TCtrlChild_BattleSkillName_End(0, true);
    TCtrlChild_BattleSkillName_End(1, true);
    return Await({&CBattleFlow::AreFadesDone, &CBattleFlow::IsFumbleOver}, &CBattleFlow::CancelAction);
}

HRESULT CBattleFlow::CancelAction() {
    if (Actor()) {
        Actor()->Set(BattleCharFlag::ActionClosed);
    }
    TRY(CoverAfterAction(Ctrl().chain.PeekNext()));
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::ChangePositions);
}

HRESULT CBattleFlow::ChangePosition(CBattleChar& character) {
    constexpr std::int32_t held = SkillState::BindsOpponent | SkillState::HoldsOwnSide;
    const std::int32_t request = GetPositionRequest(character);
    const SBattlePlace place = character.place;
    // Who fights alone has all places, and each keeps its order and its song. But what goes on does so from the last
    // one until it leads forward again. The current actor may be somebody who has reacted to it.
    const bool isAlone = Ctrl().IsOneCharacter(place.side);
    const CCharSkillData* const skill = character.currentSkill;
    const bool goesOn =
        &character == Ctrl().chain.First() && HoldsSkill(skill) &&
        (skill == character.GetContinuedSkill() || (skill == character.GetSelectedSkill() && skill->skill.baseSkill));
    if (request == Stays || (character.data->status.effectFlags & held) != 0 || (isAlone && !goesOn)) {
        return S_OK;
    }
    std::int32_t oldFront = 0;
    HRESULT hr = S_FALSE;
    if (character.IsFront() && request == ToBack) {
        hr = isAlone ? Ctrl().MoveToFront(place.side, BattleSlotCount - 1, oldFront)
                     : Ctrl().RotateFront(place.side, oldFront);
    } else if (character.IsBackyard() && request == ToFront) {
        hr = Ctrl().MoveToFront(place.side, place.slot, oldFront);
    }
    TRY(hr);
    if (hr != S_OK || isAlone) {
        return S_OK;
    }
    LogPrint(Here(), LogType::Information, u"Battle : %s (%d-%d) moves to %d", CharDataGetName(*character.data),
             place.side, place.slot, character.place.slot);
    TRY(TCtrlChild_BattleCockpit_SetFrontSlot(place.side, 0, true));
    return TMake_BattleDrawPosChange(m_task, place.side, oldFront, 0);
}

/// Goes by places: when all are sent back, whoever has just come to the front stays there.
HRESULT CBattleFlow::ChangePositions() {
    for (std::int32_t i = 0; i < BattleSideCount * BattleSlotCount; ++i) {
        CBattleChar* const character = Ctrl().GetChar(i / BattleSlotCount, i % BattleSlotCount);
        if (character && character->data) {
            TRY(ChangePosition(*character));
        }
    }
    Ctrl().ForEachMember([](CBattleChar& member) {
        if (member.data) {
            member.data->actionValue = Stays;
        }
    });
    return Await({&CBattleFlow::ArePosChangesDone}, &CBattleFlow::ForcePositions);
}

HRESULT CBattleFlow::ForcePositions() {
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        const auto stands = [](const CBattleChar* each) { return each && !each->IsDown(); };
        if (!Ctrl().HasPartner(side) && std::ranges::any_of(Ctrl().GetPlaces(side), stands)) {
            const auto before = Ctrl().GetPlaces(side);
            TRY(Ctrl().ReplaceDownedFront(side));
            if (Ctrl().GetPlaces(side) != before) {
                TRY(TCtrlChild_BattleCockpit_SetFrontSlot(side, 0, true));
            }
        }
    }
    return GoOn(&CBattleFlow::AfterAction);
}

/// Ends the songs and other continuing skills of those whom a hit has stopped.
HRESULT CBattleFlow::EndSongs() {
    for (std::int32_t i = 0; i < BattleSideCount * BattleSlotCount; ++i) {
        CBattleChar* const character = Ctrl().GetChar(i / BattleSlotCount, i % BattleSlotCount);
        if (!character || !IsUndone(*character)) {
            continue;
        }
        const std::int32_t side = character->place.side;
        if (character->HasSkillFlag8() || HasSkillFlag(character->GetContinuedSkill(), SkillFlag::Song)) {
            TCtrlChild_BattleSong_ClearSong(side);
            Param().song.at(static_cast<std::size_t>(side)) = 0;
        }
        character->ClearContinuedSkill();
    }
    return S_OK;
}

HRESULT CBattleFlow::AfterAction() {
    CBattleCtrl& ctrl = Ctrl();
    TCtrlChild_BattleInfo_Close(BattleSlot::ActionInfo, false);
    TCtrlChild_BattleBG_ResetCamera();
    TRY(EndSongs());
    TCtrlChild_BattleCharESO_Reset();
    TCtrlChild_BattleSkillName_End(0, true);
    TCtrlChild_BattleSkillName_End(1, true);
    CBattleChar* const actor = Actor();
    CBattleChar* const target = Target();
    ctrl.EndCurrentAction();
    std::erase(m_prepared, actor);
    if (target && target != Actor()) {
        TCtrlChild_BattleChar_End(target->animationTask);
    } else if (target) {
        target->clips.TrimLayer(target->GetLayer());
    }
    ctrl.ResetExtraWindows();
    if (actor && actor != Actor()) {
        TCtrlChild_BattleChar_End(actor->animationTask);
    }
    TRY(TCtrlChild_BattlePhaseState_SetState(-1));
    if (ctrl.chain.Count() > 0) {
        return GoOnLater(&CBattleFlow::ContinueChain);
    }
    m_presented = nullptr;
    if (IsPictureClear()) {
        TRY(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneMiddle, Fade, PlaneState::Covered));
    }
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::GoOnWithTiming);
}

HRESULT CBattleFlow::GoOnWithTiming() {
    switch (Ctrl().timing) {
        case BattleTiming::TurnStart:
            return GoOn(&CBattleFlow::TurnStartActions);
        case BattleTiming::PhaseStart:
            return GoOn(&CBattleFlow::PhaseStartActions);
        case BattleTiming::TurnEnd:
            return GoOn(&CBattleFlow::EndTurn);
        default:
            return GoOn(&CBattleFlow::PhaseEndActions);
    }
}
