// Reactions: when others are asked whether they interrupt an action, how they act then, and how what they interrupted
// goes on. The chain holds those who act; its last one acts first.
#include "BattleBG.h"
#include "BattleCharScript.h"
#include "BattleCharTask.h"
#include "BattleDrawSong.h"
#include "BattleFlow.h"
#include "BattleInterruptChk.h"
#include "app/Log.h"

namespace {

constexpr std::uint32_t Fade = 500, ShortPause = 150, Pause = 1000;  // ms

bool IsCancelled(const CBattleChar& character) {
    return character.IsDown() || (character.Has(BattleCharFlag::Cancelled) &&
                                  character.Has(BattleCharFlag::BreakSeen) && !IsSteadfast(character.currentSkill));
}

/// Whom the picture shows for `linked`. On a side with a frame partner that is always the one who has it.
const CBattleChar* FindStandIn(const CBattleCtrl& ctrl, const CBattleChar& shown, const CBattleChar* linked) {
    if (ctrl.HasFramePartner(shown.place.side)) {
        for (const CBattleChar* const each : ctrl.GetPlaces(shown.place.side)) {
            if (each && each->partner) {
                return each;
            }
        }
    }
    return linked;
}

}  // namespace

// The three times at which others are asked.

HRESULT CBattleFlow::AskAtDeclaration() {
    CBattleCtrl& ctrl = Ctrl();
    const CCharSkillData* const skill = ctrl.currentSkill;
    if (!HoldsSkill(skill)) {
        return LogFail(E_FAIL);
    }
    ctrl.Set(BattleFlag::ReactionAccepted, false);
    const bool isOpen = ctrl.chain.Current() == ctrl.chain.First() &&
                        (skill->skill.data.effects & SkillEffect::NoReaction) == 0 &&
                        !skill->HasUnmetNegativeRequirement(Param().audience.shares) &&
                        BattleHasReactionCandidates(ReactionKind::Declared);
    if (!isOpen) {
        return GoOn(&CBattleFlow::ExecuteAction);
    }
    if (!IsPhaseBannerOver()) {
        return Await({&CBattleFlow::IsPhaseBannerOver}, &CBattleFlow::AskAtDeclaration);
    }
    TRY(TMake_BattleInterruptChkTask(m_task, ReactionKind::Declared));
    m_afterReactions = &CBattleFlow::ExecuteAction;
    return Await({&CBattleFlow::IsInterruptOver, &CBattleFlow::IsCharScriptDone}, &CBattleFlow::ReactionsAsked);
}

HRESULT CBattleFlow::AskAfterResult() {
    Ctrl().Set(BattleFlag::ReactionAccepted, false);
    if (!BattleHasReactionCandidates(ReactionKind::After)) {
        return GoOn(&CBattleFlow::FinishAction);
    }
    TRY(TMake_BattleInterruptChkTask(m_task, ReactionKind::After));
    m_afterReactions = &CBattleFlow::FinishAction;
    return Await({&CBattleFlow::IsInterruptOver}, &CBattleFlow::ReactionsAsked);
}

HRESULT CBattleFlow::ReactionsAsked() {
    return Ctrl().Has(BattleFlag::ReactionAccepted) ? Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::StartReactions)
                                                    : GoOn(m_afterReactions);
}

/// Others can react to the target's guard. The target comes into the picture before they are asked.
HRESULT CBattleFlow::AskBeforeHit() {
    CBattleCtrl& ctrl = Ctrl();
    ctrl.Set(BattleFlag::ReactionAccepted, false);
    if (!BattleHasReactionCandidates(ReactionKind::Defence)) {
        return GoOn(&CBattleFlow::ResolveHit);
    }
    TRY(ctrl.FreezeAll(true));
    if (!Target()) {
        return LogFail(E_FAIL);
    }
    CBattleChar& target = *Target();
    const BattleLayer layer = target.GetLayer();
    target.clips.TrimLayer(layer);
    TRY(ctrl.FreezeChain());
    TCtrlChild_BattleBG_ResetCamera();
    RunAnswer(target, u"WaitESO");
    TRY(target.clips.RestartNextClip(true, layer));
    target.clips.RestartLayerClip(BattleLayer::Main);
    TRY(StartAnimation(target, layer));
    return Await({&CBattleFlow::AreAnimationsReady}, &CBattleFlow::ShowDefence);
}

HRESULT CBattleFlow::ShowDefence() {
    TRY(ResumeAnimation(*Target(), BattleLayer::Main));
    if (!IsPictureClear()) {
        TRY(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneMiddle, Fade, PlaneState::Clear));
    }
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::AskAtDefence);
}

HRESULT CBattleFlow::AskAtDefence() {
    TRY(TMake_BattleInterruptChkTask(m_task, ReactionKind::Defence));
    return Await({&CBattleFlow::IsInterruptOver}, &CBattleFlow::DefenceChosen);
}

HRESULT CBattleFlow::DefenceChosen() {
    TRY(Ctrl().FreezeAll(false));
    if (!Ctrl().Has(BattleFlag::ReactionAccepted)) {
        TRY(WipeSide(PlaneState::Covered));
        return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::DefenceRefused);
    }
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::StartReactions);
}

HRESULT CBattleFlow::DefenceRefused() {
    constexpr std::int32_t answerWindow = 2;
    if (CBattleChar* const target = Target()) {
        target->clips.TrimLayer(target->GetLayer());
        target->clips.SetExtraWindow(answerWindow);
        RunAnswer(*target, Ctrl().answerLabel);
        target->Set(BattleCharFlag::HasAnswerClip);
        TRY(StartAnimation(*target, target->GetLayer()));
    }
    return GoOn(&CBattleFlow::ResolveHit);
}

// Whoever was accepted acts.

HRESULT CBattleFlow::StartReactions() {
    CBattleCtrl& ctrl = Ctrl();
    CBattleChain& chain = ctrl.chain;
    ctrl.Set(BattleFlag::ReactionAccepted, false);
    ctrl.Set(BattleFlag::ReactionMode);
    if (!chain.Current()) {
        return LogFail(E_FAIL);
    }
    chain.ForEach([](CBattleChar& member) {
        if (member.reactingTo) {
            member.reactingTo->Set(BattleCharFlag::Interrupted);
        }
    });
    const CBattleChar* linked = chain.Current()->linked;
    chain.SeekBack(nullptr);
    const CBattleChar* const shown = Target() ? Target() : chain.Current();
    linked = FindStandIn(ctrl, *shown, linked);
    chain.GoToEnd();
    ctrl.Set(BattleFlag::CutInPresentation, shown == linked);
    if (shown == linked) {
        return GoOnLater(&CBattleFlow::ContinueChain);
    }
    TRY(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneMiddle, Fade, PlaneState::Covered));
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::ContinueChain);
}

/// The acting one begins, or goes on where it was interrupted: with its skill, or already with the result.
HRESULT CBattleFlow::ContinueChain() {
    CBattleCtrl& ctrl = Ctrl();
    CBattleChar* const next = Actor();
    if (!next || !HoldsSkill(next->currentSkill) ||
        (next->Has(BattleCharFlag::ActionClosed) && !ctrl.chain.HasNext(*next))) {
        return GoOn(&CBattleFlow::AfterAction);
    }
    TRY(ctrl.FreezeChain());
    if (IsCancelled(*next)) {
        return DropAction(*next);
    }
    Step resumed = ctrl.Has(BattleFlag::CutInPresentation) ? &CBattleFlow::CutIn : &CBattleFlow::EnterActor;
    if (next->Has(BattleCharFlag::AtResult)) {
        TRY(next->clips.SkipToStopClip(BattleLayer::Main));
        resumed = &CBattleFlow::ResumeAction;
    } else if (next->Has(BattleCharFlag::Interrupted) && next->Has(BattleCharFlag::Started)) {
        TRY(next->clips.SkipToStopClip(BattleLayer::Main));
        resumed = &CBattleFlow::ExecuteAction;
    } else if (next->currentSkill->charges < 1 || !ctrl.HasValidTarget(*next, next->currentSkill)) {
        return GoOn(&CBattleFlow::CancelAction);  // somebody may have to step forward for whoever has fallen
    }
    next->Set(BattleCharFlag::Frozen, false);
    if (IsPictureClear() && m_presented) {
        m_presented->Set(BattleCharFlag::Frozen, false);
        m_presented->clips.RestartLayerClip(BattleLayer::Main);
    }
    TRY(SetPhaseState());
    ctrl.currentSkill = next->currentSkill;
    return CheckAction(resumed);
}

/// A hit has undone what the character had prepared, or it has fallen. Reactions to it are dropped, too.
HRESULT CBattleFlow::DropAction(CBattleChar& character) {
    TRY(character.clips.SkipToStopClip(BattleLayer::Main));
    character.clips.RestartLayerClip(BattleLayer::Main);
    character.Set(BattleCharFlag::Frozen, false);
    Ctrl().chain.RemoveBehind(character);
    return GoOn(&CBattleFlow::CancelAction);
}

HRESULT CBattleFlow::ResumeAction() {
    if (Ctrl().chain.GoToEnd()) {
        Ctrl().Set(BattleFlag::CutInPresentation, IsPictureClear());
        return GoOnLater(&CBattleFlow::ContinueChain);
    }
    return GoOn(&CBattleFlow::Resolve);
}

// When the picture already shows the target of a reaction, whoever reacts appears in a band across it.

HRESULT CBattleFlow::CutIn() {
    TRY(ComputeResults(Pass::Preview));
    CBattleChar& actor = *Actor();
    CBattleChar* const target = Target();
    if (target == &actor) {
        actor.clips.SwapLayers();
        actor.Set(BattleCharFlag::OnSubLayer);
    }
    Ctrl().Set(BattleFlag::WaitsForVoice);
    const bool hadClip = actor.clips.HasClip(BattleLayer::Main);
    RunCharLabel(actor, u"CutinESO");
    if (hadClip) {
        TRY(actor.clips.RestartNextClip(false, BattleLayer::Main));
    }
    TRY(StartAnimation(actor, BattleLayer::Main));
    if (actor.animationTask) {
        TCtrlChild_BattleChar_SetLayerPaused(actor.animationTask, true, BattleLayer::Main);
        actor.clips.ShowAsCutin();
    }
    if (m_presented) {
        m_presented->Set(BattleCharFlag::Frozen, false);
        m_presented->clips.RestartLayerClip(BattleLayer::Main);
    } else if (target) {
        m_presented = target;
        RunAnswer(*target, u"WaitESO");
        TRY(StartAnimation(*target, target->GetLayer()));
        target->Set(BattleCharFlag::Frozen, false);
        target->clips.RestartLayerClip(target->GetLayer());
    }
    return Await({&CBattleFlow::AreAnimationsReady}, &CBattleFlow::CutInDeclare);
}

HRESULT CBattleFlow::CutInDeclare() {
    if (Target() && Target() != Actor()) {
        TRY(ResumeAnimation(*Target(), BattleLayer::Main));
    }
    if (!IsPictureClear()) {
        TRY(WipeSide(PlaneState::Clear));
    }
    TRY(Declare());
    SetFade(ShortPause, 0, 255);
    return Await({&CBattleFlow::IsPauseOver}, &CBattleFlow::CutInMoves);
}

HRESULT CBattleFlow::CutInMoves() {
    CBattleChar& actor = *Actor();
    if (actor.animationTask) {
        actor.clips.RestartLayerClip(BattleLayer::Main);
        actor.clips.ShowAsCutin();  // above the one whom it interrupts
        TRY(ResumeAnimation(actor, BattleLayer::Main));
        TCtrlChild_BattleChar_SetLayerPaused(actor.animationTask, false, BattleLayer::Main);
    }
    return Await({&CBattleFlow::IsCharScriptDone, &CBattleFlow::IsActorAtRest}, &CBattleFlow::CutInSkill);
}

HRESULT CBattleFlow::CutInSkill() {
    CBattleChar& actor = *Actor();
    const bool hasCutIn = actor.clips.HasClip(BattleLayer::Main);
    RunCharLabel(actor, GetSkillLabel());
    TRY(StartAnimation(actor, BattleLayer::Main));
    if (hasCutIn) {
        TRY(actor.clips.RestartNextClip(false, BattleLayer::Main));
    }
    TCtrlChild_BattleChar_StopEso(actor.animationTask);
    actor.Set(BattleCharFlag::Started | BattleCharFlag::AtResult);
    if (actor.HasSkillFlag8()) {
        TRY(TMake_BattleDrawSong(m_task, actor.place.side));
    }
    if (!GetSpeechLabel().empty()) {
        TRY(TMake_CharScript(m_task, actor, GetSpeechLabel()));
    }
    if (m_presented == Target()) {
        return Await({&CBattleFlow::IsNextFrame, &CBattleFlow::IsVoiceOver}, &CBattleFlow::Resolve);
    }
    SetFade(Pause, 0, 255);
    return Await({&CBattleFlow::IsVoiceOrPauseOver, &CBattleFlow::IsVoiceOver}, &CBattleFlow::CutInDone);
}

HRESULT CBattleFlow::CutInDone() {
    if (IsPictureClear()) {
        TRY(WipeSide(PlaneState::Covered));
    }
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::Resolve);
}
