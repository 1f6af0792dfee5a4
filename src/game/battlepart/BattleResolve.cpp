// What an action does: its target answers, the hit comes, numbers jump, and whoever has no HP left falls.
#include <cmath>

#include "BattleBG.h"
#include "BattleCharScript.h"
#include "BattleCharTask.h"
#include "BattleDrawCockpit.h"
#include "BattleDrawConclusion.h"
#include "BattleDrawDamage.h"
#include "BattleDrawEffectString.h"
#include "BattleDrawPhaseState.h"
#include "BattleFlow.h"
#include "BattleInterruptChk.h"
#include "InputSetup.h"
#include "app/Log.h"
#include "soundcontrol/StaticSe.h"

namespace {

constexpr std::uint32_t Appear = 1000;  // ms
constexpr std::int32_t AnswerWindow = 2;

bool Reaches(const CCharSkillData* skill, const CBattleChar& target) {
    return !target.IsDown() || Revives(skill);
}

std::int32_t CalcNet(const SBattleActionResult& record) {
    return CBattleFunction().CalcNet(record).target;
}

bool IsHeldOff(const SBattleActionResult& record) {
    return record.guardItem && CalcNet(record) < 1;
}

/// Whether numbers jump for it, be it only a 0.
bool MeansNumbers(const CCharSkillData& skill) {
    const SSkillAction& does = skill.skill.data.atOnce;
    return does.power1 > 0 || does.power2 > 0 || does.heal > 0;
}

/// Kinds of numbers for TMake_DrawDamage.
constexpr std::int32_t ShownDamage = 1, OtherDamage = 2, ShownHeal = 4, OtherHeal = 5;

constexpr std::array<std::array<POINT, BattleSlotCount>, BattleSideCount> NumberPlaces{
    {{{{749, 382}, {749, 335}, {649, 382}, {649, 335}}}, {{{53, 382}, {53, 335}, {153, 382}, {153, 335}}}}};

}  // namespace

HRESULT CBattleFlow::Resolve() {
    CBattleCtrl& ctrl = Ctrl();
    CBattleChar& actor = *Actor();
    if (ctrl.Has(BattleFlag::ForcedEnd)) {
        constexpr std::uint32_t abortSound = 26;
        actor.Set(BattleCharFlag::Acted | BattleCharFlag::Started | BattleCharFlag::AtResult);
        PlaySystemSe(abortSound);
        return GoOn(&CBattleFlow::Draw);
    }
    if (ctrl.Has(BattleFlag::EffectApplied)) {
        TRY(UpdateAudience());
        return GoOnLater(&CBattleFlow::NumbersShown);
    }
    return actor.clips.HasNextClip(BattleLayer::Main) ? ResolveClips() : ResolveAtOnce();
}

/// For an action whose animation has no second half: there is nothing more to see of it.
HRESULT CBattleFlow::ResolveAtOnce() {
    TRY(ComputeResults(Pass::Resolution));
    TRY(ApplyAction());
    TRY(UpdateAudience());
    return GoOnLater(&CBattleFlow::NumbersShown);
}

HRESULT CBattleFlow::ApplyAction() {
    TRY(ApplySkillAudience());
    return ShowHitResults(true);
}

HRESULT CBattleFlow::ResolveClips() {
    CBattleCtrl& ctrl = Ctrl();
    CBattleChar& actor = *Actor();
    TRY(ShowSkillName(actor, *ctrl.currentSkill));
    TCtrlChild_BattleBG_ResetCamera();
    TRY(ComputeResults(Pass::Resolution));
    CBattleChar* const target = Target();
    if (!target) {
        const bool needsNone = GetTargetType(ctrl.currentSkill->skill.data) == SkillTarget::Nobody;
        return GoOnLater(needsNone ? &CBattleFlow::ShowHitKind : &CBattleFlow::CloseAction);
    }
    if (!Reaches(ctrl.currentSkill, *target)) {
        return GoOnLater(&CBattleFlow::CloseAction);
    }
    if (IsPictureClear() && m_presented && m_presented != target && m_presented != &actor) {
        if (TCtrlChild_BattlePlaneFilter_IsIdle(BattleSlot::PlaneMiddle)) {
            TRY(WipeSide(PlaneState::Covered));
        }
        return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::LeavePresented);
    }
    if (!IsPictureClear() && m_presented && m_presented != &actor) {
        TRY(m_presented->clips.SkipToStopClip(BattleLayer::Main));
        m_presented->Set(BattleCharFlag::Frozen);
    }
    m_presented = target;
    TRY(TCtrlChild_BattleCockpit_SetFrontSlot(target->place.side, target->place.slot, true));
    return AnswerAction(*target);
}

/// Another character leaves the picture first.
HRESULT CBattleFlow::LeavePresented() {
    m_presented->clips.StopMainLayer();
    m_presented = nullptr;
    return GoOn(&CBattleFlow::Resolve);
}

HRESULT CBattleFlow::AnswerAction(CBattleChar& target) {
    const std::u16string_view answer = GetAnswerLabel(target);
    if (&target == Actor()) {
        target.Set(BattleCharFlag::OnSubLayer);
    }
    target.Set(BattleCharFlag::HasAnswerClip, false);
    if (answer.empty()) {
        return GoOn(&CBattleFlow::ShowHitKind);
    }
    const BattleLayer layer = target.GetLayer();
    target.clips.TrimLayer(layer);
    const bool wasThere = target.clips.HasClip(layer);
    target.Set(BattleCharFlag::HasAnswerClip, wasThere);
    target.clips.SetExtraWindow(AnswerWindow);
    RunAnswer(target, answer);
    Ctrl().answerLabel = answer;
    if (wasThere) {
        target.clips.RestartLayerClip(layer);
    }
    return GoOn(&CBattleFlow::ShowHitKind);
}

HRESULT CBattleFlow::ShowHitKind() {
    Ctrl().hitKindLabel = GetHitKind();
    Ctrl().hitLabel = u"ActiveSkillHit";
    TRY(StartAnimation(*Actor(), BattleLayer::Main));
    if (Target()) {
        TRY(StartAnimation(*Target(), Target()->GetLayer()));
    }
    return Await({&CBattleFlow::AreAnimationsReady, &CBattleFlow::AreFadesDone}, &CBattleFlow::HitReady);
}

HRESULT CBattleFlow::HitReady() {
    constexpr std::int32_t hit = 5;
    TRY(TCtrlChild_BattlePhaseState_SetState(hit));
    TRY(SelectStage(true));
    if (Actor()->Has(BattleCharFlag::DefenceAsked)) {
        return GoOn(&CBattleFlow::ResolveHit);
    }
    Actor()->Set(BattleCharFlag::DefenceAsked);
    return GoOn(&CBattleFlow::AskBeforeHit);
}

HRESULT CBattleFlow::ResolveHit() {
    TRY(TCtrlChild_BattleChar_RestartClip(Actor()->animationTask));
    if (Actor()->clips.HasClip(BattleLayer::Main)) {
        return Await({&CBattleFlow::AreAnimationsReady}, &CBattleFlow::PlayHit);
    }
    TRY(ApplyAction());
    TRY(UpdateAudience());
    return GoOn(&CBattleFlow::NumbersShown);
}

HRESULT CBattleFlow::PlayHit() {
    CBattleChar& actor = *Actor();
    actor.clips.RestartLayerClip(BattleLayer::Main);
    if (CBattleChar* const target = Target()) {
        const BattleLayer layer = target->GetLayer();
        target->clips.SetExtraWindow(0);
        if (target->Has(BattleCharFlag::HasAnswerClip)) {
            TRY(target->clips.RestartNextClip(false, layer));
        } else {
            target->clips.RestartLayerClip(layer);
        }
        TRY(target->clips.AttachLayerTo(layer, actor));
        if (layer == BattleLayer::Main) {
            TRY(ResumeAnimation(*target, layer));
        }
        if (target->IsDown()) {
            target->clips.SetEsoAlpha(0);
        }
    }
    actor.clips.RelinkMainClip();
    TRY(ResumeAnimation(actor, BattleLayer::Main));
    TCtrlChild_BattleChar_PostCameraEvents(actor.animationTask);
    TRY(SelectStage(true));
    return GoOn(&CBattleFlow::AfterHit);
}

HRESULT CBattleFlow::AfterHit() {
    TRY(UpdateAudience());
    if (const CBattleChar* const target = Target()) {
        const SBattleActionResult* const record = Ctrl().GetActionRecord(target->place.side, target->place.slot);
        if (record && record->guardItem) {
            TRY(ShowSkillName(*target, *record->guardItem));
        }
    }
    if (!IsPictureClear()) {
        TRY(WipeSide(PlaneState::Clear));
    }
    return GoOn(&CBattleFlow::WaitForHit);
}

HRESULT CBattleFlow::WaitForHit() {
    CBattleChar& actor = *Actor();
    if (!IsActorAtRest()) {
        if (!TCtrlChild_BattleChar_GetEventFlag(actor.animationTask)) {
            return S_OK;
        }
        TRY(TMake_BattleDrawConclusion(m_task, actor));
        return Await({&CBattleFlow::IsConclusionOver}, &CBattleFlow::WaitForHit);
    }
    if (Target() && Target()->Has(BattleCharFlag::OnSubLayer)) {
        TRY(Target()->clips.PromoteSubClip());
        TCtrlChild_BattleBG_ResetCamera();
        TRY(ResumeAnimation(actor, BattleLayer::Main));
    }
    return Await({&CBattleFlow::AreFadesDone, &CBattleFlow::IsCharScriptDone}, &CBattleFlow::Conclude);
}

HRESULT CBattleFlow::Conclude() {
    if (Actor()->useItem || Ctrl().Has(BattleFlag::ConclusionShown)) {
        return GoOn(&CBattleFlow::ShowResult);
    }
    TRY(TMake_BattleDrawConclusion(m_task, *Actor()));
    return Await({&CBattleFlow::IsConclusionOver}, &CBattleFlow::ShowResult);
}

HRESULT CBattleFlow::ShowResult() {
    CBattleCtrl& ctrl = Ctrl();
    if (!ctrl.Has(BattleFlag::EffectApplied)) {
        TRY(ApplyAction());
    }
    if (!ctrl.Has(BattleFlag::SecondHitSeen)) {
        TRY(CommentHit());
    }
    TRY(ShowHud(true));
    return GoOn(&CBattleFlow::NumbersShown);
}

// Afterwards.

HRESULT CBattleFlow::NumbersShown() {
    if (!AreNumbersDone()) {
        return S_OK;
    }
    BattleTaskEnd(BattleGetTaskSlot(BattleSlot::ActorDamage));
    return Await({&CBattleFlow::IsCharScriptDone}, &CBattleFlow::TargetState);
}

HRESULT CBattleFlow::TargetState() {
    CBattleChar* const target = Target();
    if (target && target->IsDown()) {
        return GoOn(&CBattleFlow::TargetFalls);
    }
    if (!target || target->Has(BattleCharFlag::Leaving) || !BattleHasReactionCandidates(ReactionKind::After)) {
        return GoOn(&CBattleFlow::FinishAction);  // it stays where the blow has left it
    }
    const BattleLayer layer = target->GetLayer();
    target->clips.TrimLayer(layer);
    RunAnswer(*target, u"WaitESO");
    TRY(StartAnimation(*target, layer));
    return Await({&CBattleFlow::AreAnimationsReady}, &CBattleFlow::TargetIsBack);
}

HRESULT CBattleFlow::TargetIsBack() {
    TRY(Target()->clips.RestartNextClip(true, BattleLayer::Main));
    return GoOn(&CBattleFlow::AskAfterResult);
}

HRESULT CBattleFlow::TargetFalls() {
    CBattleChar& target = *Target();
    target.clips.TrimLayer(BattleLayer::Main);
    target.clips.TrimLayer(BattleLayer::Sub);
    RunCharLabel(target, u"DeadESO");
    TRY(StartAnimation(target, BattleLayer::Main));
    return Await({&CBattleFlow::AreAnimationsReady}, &CBattleFlow::TargetFallen);
}

HRESULT CBattleFlow::TargetFallen() {
    CBattleChar& target = *Target();
    if (Actor()) {
        target.clips.RewindMainClip();
        Actor()->clips.RewindMainClip();
    }
    TCtrlChild_BattleBG_ResetCamera();
    TRY(target.clips.RestartNextClip(true, BattleLayer::Main));
    TRY(ResumeAnimation(target, BattleLayer::Main));
    return Await({&CBattleFlow::IsNextFrame, &CBattleFlow::IsTargetDone}, &CBattleFlow::AskAfterResult);
}

// The effect itself, once for each action: where its animation has the event "result", or else at the end.

HRESULT CBattleFlow::ApplySkillAudience() {
    CBattleCtrl& ctrl = Ctrl();
    CBattleChar& actor = *Actor();
    CBattleParam& param = Param();
    CBattleChar* const target = Target();
    const bool wasDown = target && target->IsDown();
    CCharSkillData* const skill = ctrl.currentSkill;
    if (HoldsSkill(skill) && !actor.Has(BattleCharFlag::Fumbled)) {
        CBattleCtrl::SAudienceSums sums;
        ctrl.ConsumeCharges(actor, *skill, sums);
        param.ApplyAudienceModifiers(sums.approval, sums.shares, sums.total);
        ctrl.ApplyHits(actor, *skill);
        ctrl.ApplyEffects(false, actor, *skill, param.audience);
        TRY(MoveAudience(sums.approval, sums.total, sums.shares));
        const SBattleActionResult* const record =
            target ? ctrl.GetActionRecord(target->place.side, target->place.slot) : nullptr;
        if (record) {
            TRY(TMake_BattleDrawEffectString(m_task, actor.place.side, skill->skill, target,
                                             record->guardItem ? &record->guardItem->skill : nullptr));
        }
    }
    actor.Set(BattleCharFlag::ActionClosed);
    if (wasDown && !target->IsDown()) {
        target->clips.FadeIn(Appear);
    }
    return S_OK;
}

HRESULT CBattleFlow::AnimateBars(const SBattleActionResult& record, bool perEvent) {
    const std::int32_t net = CalcNet(record);
    if (net == 0) {
        return S_OK;
    }
    const SBattlePlace place = record.target->place;
    std::int32_t total = 0;
    const std::int32_t passed = Actor() ? Actor()->clips.GetDamageEventCount(total) : 0;
    return perEvent && total > 0 ? TCtrlChild_BattleCockpit_AnimateSub(place.side, place.slot, passed * (net / total))
                                 : TCtrlChild_BattleCockpit_AnimateHp(place.side, place.slot, net);
}

/// Over the target that the picture shows.
HRESULT CBattleFlow::ShowActorNumber(const SBattleActionResult& record) {
    if (Ctrl().HasFramePartner(record.side) && !record.target->partner) {
        return S_OK;
    }
    const std::int32_t net = CalcNet(record);
    if (net == 0 && !MeansNumbers(*Ctrl().currentSkill)) {
        return S_OK;
    }
    return TMake_DrawDamage(m_task, BattleSlot::ActorDamage, net < 0 ? ShownHeal : ShownDamage, Ctrl().actorNumberPos,
                            std::abs(net));
}

/// For all others who are hit, with their faces.
HRESULT CBattleFlow::ShowPartyNumbers(const SBattleActionResult& shown) {
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        if (Param().GetSideSingleFlag(side) || Ctrl().HasSharedPartner(side)) {
            continue;
        }
        std::size_t number = 0;
        for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
            const SBattleActionResult* const record = Ctrl().GetActionRecord(side, slot);
            const std::int32_t net = record && record != &shown ? CalcNet(*record) : 0;
            if (!record || record == &shown || (net == 0 && !MeansNumbers(*Ctrl().currentSkill))) {
                continue;
            }
            const BattleSlot place = BattleSlot::Damage + side * BattleSlotCount + static_cast<std::int32_t>(number);
            TRY(TMake_DrawDamage(m_task, place, net < 0 ? OtherHeal : OtherDamage,
                                 NumberPlaces.at(static_cast<std::size_t>(side)).at(number++), std::abs(net), side,
                                 slot));
        }
    }
    return S_OK;
}

/// On to the next clip of the target's answer, when there is one: each hit has its own.
void CBattleFlow::MoveAnswerOn(CBattleChar& target) {
    const BattleLayer layer = target.GetLayer();
    ThePadVibration.Shake();
    if (!target.clips.HasNextClip(layer) || !Actor()->clips.HasClip(BattleLayer::Main)) {
        return;
    }
    MayFail(target.clips.RestartNextClip(true, layer));  // the last one stays
    MayFail(target.clips.AttachLayerTo(layer, *Actor()));
    Actor()->clips.RelinkMainClip();
}

HRESULT CBattleFlow::ShowHitResults(bool withNumbers) {
    CBattleCtrl& ctrl = Ctrl();
    for (std::int32_t i = 0; i < BattleSideCount * BattleSlotCount; ++i) {
        if (const SBattleActionResult* const record = ctrl.GetActionRecord(i / BattleSlotCount, i % BattleSlotCount)) {
            TRY(AnimateBars(*record, !withNumbers));
        }
    }
    CBattleChar* const target = Target();
    const SBattleActionResult* const record =
        target ? ctrl.GetActionRecord(target->place.side, target->place.slot) : nullptr;
    if (!record) {
        return S_OK;
    }
    if (withNumbers) {
        TRY(ShowActorNumber(*record));
        TRY(ShowPartyNumbers(*record));
    }
    if (!IsHeldOff(*record) && (target != Actor() || target->Has(BattleCharFlag::OnSubLayer))) {
        MoveAnswerOn(*target);
    }
    return S_OK;
}

// Events of animations.

HRESULT CBattleFlow::OnHit() {
    return Actor() ? TMake_CharScript(m_task, *Actor(), Ctrl().hitLabel) : S_OK;
}

HRESULT CBattleFlow::OnShowResults() {
    return Actor() && Ctrl().currentSkill ? ShowHitResults(false) : S_OK;
}

HRESULT CBattleFlow::OnApplyEffect(POINT position) {
    CBattleCtrl& ctrl = Ctrl();
    if (!Actor() || !ctrl.currentSkill) {
        return S_OK;
    }
    if (!ctrl.Has(BattleFlag::EffectApplied)) {
        TRY(ApplySkillAudience());
    }
    ctrl.Set(BattleFlag::EffectApplied);
    ctrl.SetActorNumberPos(position.x, position.y);
    return ShowHitResults(true);
}

HRESULT CBattleFlow::OnSecondHit() {
    Ctrl().Set(BattleFlag::SecondHitSeen);
    return CommentHit();
}

/// What the target says to the hit. It says nothing when its guard has held off all damage.
HRESULT CBattleFlow::CommentHit() {
    CBattleChar* const target = Target();
    const SBattleActionResult* const record =
        target ? Ctrl().GetActionRecord(target->place.side, target->place.slot) : nullptr;
    const bool isPainless = Ctrl().hitKindLabel == u"Damage" && record && IsHeldOff(*record);
    return target && !isPainless ? TMake_CharScript(m_task, *target, Ctrl().hitKindLabel) : S_OK;
}
