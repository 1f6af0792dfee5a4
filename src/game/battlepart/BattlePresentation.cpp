// How an action is shown: which labels its characters play, in front of which field, to which music, and what its
// numbers move on the display.
#include <algorithm>

#include "BattleBG.h"
#include "BattleCharTask.h"
#include "BattleDrawActPoint.h"
#include "BattleDrawApproval.h"
#include "BattleDrawCockpit.h"
#include "BattleDrawPhaseState.h"
#include "BattleDrawSkillName.h"
#include "BattleFlow.h"
#include "app/Log.h"
#include "soundcontrol/SoundControl.h"

namespace {

constexpr std::uint32_t MusicFade = 500, Wipe = 270;  // ms
constexpr std::int32_t HindersOrHelps = 0xFC80;

/// Whether the skill sends its actor to the front, or its target away from there. The target then only moves.
bool ChangesPlaces(const CBattleChar& actor, const CBattleChar& target) {
    constexpr std::int32_t toFront = 0, toBack = 1;
    const CCharSkillData* const skill = actor.currentSkill;
    return HoldsSkill(skill) && ((skill->skill.data.actorMove == toFront && actor.IsBackyard()) ||
                                 (skill->skill.data.targetMove == toBack && target.IsFront()));
}

/// The label with which the target comments on a skill that hinders or helps it.
std::u16string_view NameEffect(SkillTarget type, bool isOwn, bool isEnemy) {
    switch (type) {
        case SkillTarget::OwnBack:
        case SkillTarget::Own:
        case SkillTarget::AllOwn:
        case SkillTarget::Everyone:
            return u"Assist";
        case SkillTarget::OwnFront:
            return isOwn ? u"Assist" : u"Damage";
        case SkillTarget::EnemyBack:
        case SkillTarget::Enemy:
        case SkillTarget::AllEnemies:
            return u"Obstruct";
        case SkillTarget::EnemyFront:
            return isEnemy ? u"Obstruct" : u"Damage";
        default:
            return u"Damage";
    }
}

}  // namespace

void BattlePlayBgm(std::int32_t track) {
    if (track < 1) {
        SoundStopBgmExcept(0, MusicFade);
        return;
    }
    if (SoundGetState(track, SoundKind::Bgm) == SoundState::Playing) {  // one that fades out has to come back
        return;
    }
    constexpr std::int32_t full = 256;
    if (const HRESULT hr = SoundControlBgm(SoundAction::Play, track, true, 0, full); Failed(hr)) {
        LogPrintHr(hr, Here(), LogType::Error, u"ＢＧＭを再生するこ與が出来ませんでした。 BGM = %d", track);
    }
    SoundStopBgmExcept(track, MusicFade);
}

void BattleRefreshCockpits() {
    TCtrlChild_BattleCockpit_Refresh(0);
    TCtrlChild_BattleCockpit_Refresh(1);
}

// Labels.

std::u16string_view CBattleFlow::GetSkillLabel() const {
    const CBattleChar& actor = *Actor();
    if (actor.useItem) {
        return u"ItemESO";
    }
    if (actor.currentSkill && !HasSkillFlag(actor.currentSkill, SkillFlag::Active)) {
        return u"BackyardSkillESO";
    }
    const SBattleActionResult* const record =
        actor.currentSkill && Target() ? Ctrl().GetActionRecord(Target()->place.side, Target()->place.slot) : nullptr;
    return record && record->finishing ? u"ActiveSkillFinESO" : u"ActiveSkillESO";
}

std::u16string_view CBattleFlow::GetSpeechLabel() const {
    const CBattleChar& actor = *Actor();
    if (actor.useItem) {
        return {};
    }
    const bool isActive = !actor.currentSkill || HasSkillFlag(actor.currentSkill, SkillFlag::Active);
    return isActive ? u"ActiveSkill" : u"BackyardSkill";
}

std::u16string_view CBattleFlow::GetAnswerLabel(CBattleChar& target) const {
    const CBattleChar& actor = *Actor();
    const bool isBeside = target.place.side == actor.place.side;
    target.Set(BattleCharFlag::BesideActor, isBeside);
    if (isBeside) {
        return ChangesPlaces(actor, target) ? std::u16string_view() : u"WaitESO";
    }
    const SBattleActionResult* const record = Ctrl().GetActionRecord(target.place.side, target.place.slot);
    return record && record->guardItem ? u"DefenceSkillESO" : u"DamageESO";
}

std::u16string_view CBattleFlow::GetHitKind() const {
    const SSkillData& skill = Ctrl().currentSkill->skill.data;
    if ((skill.flags & SkillFlag::Recovery) != 0) {
        return u"Recover";
    }
    if ((skill.flags & HindersOrHelps) != 0) {
        const bool isOwn = Target() && Target()->place.side == Actor()->place.side;
        return NameEffect(GetTargetType(skill), isOwn, Target() && !isOwn);
    }
    return (skill.flags & SkillFlag::Banish) != 0 ? u"Banish" : u"Damage";
}

void CBattleFlow::RunCharLabel(CBattleChar& character, std::u16string_view name, bool ofPartner) {
    character.RunLabelToEnd(m_task, *this, name, ofPartner);
}

/// Its clips go to the layer on which the target reacts.
void CBattleFlow::RunAnswer(CBattleChar& target, std::u16string_view name) {
    target.Set(BattleCharFlag::ScriptToSubLayer, target.Has(BattleCharFlag::OnSubLayer));
    RunCharLabel(target, name);
    target.Set(BattleCharFlag::ScriptToSubLayer, false);
}

// Results.

/// Effects that last a single phase begin here, once for each action, but not in a preview.
HRESULT CBattleFlow::ComputeResults(Pass pass) {
    CBattleCtrl& ctrl = Ctrl();
    CBattleChar& actor = *Actor();
    CCharSkillData* const skill = actor.currentSkill;
    if (!HoldsSkill(skill)) {
        return LogFail(E_FAIL);
    }
    SBattleAudience& audience = Param().audience;
    TRY(LogHr(ctrl.BuildActionRecords(actor, *skill, audience)));
    if (pass == Pass::Resolution) {
        skill->skill.SetRankScale(static_cast<std::int16_t>(skill->skill.GetRankRate(actor.rankCounter)));
        if (std::ranges::find(m_prepared, &actor) == m_prepared.end()) {
            ctrl.ApplyEffects(true, actor, *skill, audience);
            m_prepared.push_back(&actor);
        }
    }
    TRY(LogHr(ctrl.SimulateAll(*skill, actor, audience)));
    ctrl.ApplyPreviews(*skill);
    FocusTarget();
    return S_OK;
}

/// Chooses against whom the action is shown.
void CBattleFlow::FocusTarget() {
    constexpr std::int32_t hits = 1, heals = 3, helps = 4;  // how the actor's animation goes
    CBattleCtrl& ctrl = Ctrl();
    CBattleChar& actor = *Actor();
    const std::int32_t own = actor.place.side;
    const bool isOwn = ctrl.CountFilledRecords(own) > 0;
    if (!isOwn && ctrl.CountFilledRecords(OtherSide(own)) == 0) {
        return;
    }
    CBattleChar* const target =
        ctrl.FindRecordTarget(isOwn ? own : OtherSide(own), false, isOwn ? &actor : m_presented);
    if (!target) {
        return;
    }
    const SBattleActionResult* const record = ctrl.GetActionRecord(target->place.side, target->place.slot);
    const std::int32_t total = record ? record->total : 0;
    actor.clips.SetMode(isOwn ? (total < 0 ? heals : helps) : (total < 1 ? helps : hits));
    ctrl.currentTarget = target;
}

HRESULT CBattleFlow::UpdateAudience() {
    const CCharSkillData* const skill = Actor()->currentSkill;
    if (!HoldsSkill(skill)) {
        return S_OK;
    }
    CBattleParam& param = Param();
    const std::int32_t change = skill->skill.data.approvalChange;
    std::int32_t approval = Actor()->place.side == 1 ? -change : change;
    AudienceShares shares = skill->skill.data.shareChanges;
    std::int32_t total = skill->skill.data.headCountChange;
    param.ApplyAudienceModifiers(approval, shares, total);
    return MoveAudience(approval, total, shares);
}

HRESULT CBattleFlow::MoveAudience(std::int32_t approval, std::int32_t total, const AudienceShares& shares) {
    CBattleParam& param = Param();
    const std::int32_t approvalBefore = param.approval;
    param.AddAudience(approval);
    TRY(TCtrlChild_BattleApproval_Animate(approvalBefore, param.approval));
    const AudienceShares before = param.audience.shares;
    param.ChangeAudience(total, shares);
    return TCtrlChild_BattleAudience_Animate(before, param.audience.shares);
}

// What is seen and heard.

HRESULT CBattleFlow::ShowSkillName(const CBattleChar& character, const CCharSkillData& skill) {
    return TMake_BattleDrawSkillName(m_task, character.place.side, skill, true);
}

HRESULT CBattleFlow::SelectStage(bool presentedFirst) {
    const CBattleChar* const character = presentedFirst && m_presented ? m_presented : Actor();
    if (!character) {
        return LogPrintHr(E_INVALIDARG, Here(), LogType::Error, u"技能使用キャラクタが登録されていません。");
    }
    const std::uint32_t scene = TCtrlChild_BattleBG_GetScene();
    const std::uint32_t wanted = Ctrl().HasFramePartner(character->place.side) && !character->partner ? 1 : 0;
    if (scene == wanted) {
        return S_OK;
    }
    const HRESULT hr = TCtrlChild_BattleBG_ChangeScene(wanted, false);
    return Failed(hr) ? LogPrintHr(hr, Here(), LogType::Error, u"背景の變更に失敗しました。 %d -> %d", scene, wanted)
                      : hr;
}

HRESULT CBattleFlow::PlaySideSong() {
    const std::int32_t side = Ctrl().currentSide;
    const std::int32_t song = side >= 0 ? Param().song.at(static_cast<std::size_t>(side)) : 0;
    if (song != 0) {
        BattlePlayBgm(song);
    }
    return S_OK;
}

HRESULT CBattleFlow::SetPhaseState() {
    constexpr std::int32_t reacts = 6;
    const CBattleChain& chain = Ctrl().chain;
    return TCtrlChild_BattlePhaseState_SetState(
        chain.Current() == chain.First() ? static_cast<std::int32_t>(Ctrl().timing) : reacts);
}

HRESULT CBattleFlow::WipeSide(PlaneState target) {
    return Ctrl().currentSide == 1 ? TCtrlChild_BattlePlaneFilter_WipeRight(BattleSlot::PlaneMiddle, Wipe, target)
                                   : TCtrlChild_BattlePlaneFilter_WipeLeft(BattleSlot::PlaneMiddle, Wipe, target);
}

HRESULT CBattleFlow::OnFlash() {
    return IsPictureClear() ? WipeSide(PlaneState::Covered) : S_OK;
}

HRESULT CBattleFlow::ShowHud(bool show) {
    TRY(TCtrlChild_BattleApproval_Show(show, true));
    TRY(TCtrlChild_BattleAudience_Show(show, true));
    TRY(TCtrlChild_BattlePhaseState_Show(show));
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        TRY(TCtrlChild_BattleActPoint_Show(side, show, true));
        TRY(TCtrlChild_BattleCockpit_Show(side, show, true));
        TCtrlChild_BattleSkillName_Show(side, show);
    }
    return S_OK;
}

// Animations.

HRESULT BattleStartCharAnimTask(CTaskInfo& battle, CBattleChar& character, BattleLayer layer) {
    if (!character.clips.HasClip(BattleLayer::Main) && !character.clips.HasClip(BattleLayer::Sub)) {
        return S_OK;
    }
    if (!character.animationTask) {
        BattleSlot slot = BattleSlot::Characters;  // when all are taken, another character loses this one
        for (std::int32_t i = BattleSideCount * BattleSlotCount - 1; i >= 0; --i) {
            if (!BattleGetTaskSlot(BattleSlot::Characters + i)) {
                slot = BattleSlot::Characters + i;
            }
        }
        TRY(LogHr(TMake_BattleCharTask(battle, slot, character)));
    }
    return LogHr(character.clips.PreloadLayer(layer));
}

HRESULT BattleResumeCharAnim(CBattleChar& character, BattleLayer layer) {
    if (character.clips.IsLayerHeadLoaded(layer)) {
        character.Set(BattleCharFlag::Frozen, false);
        TCtrlChild_BattleChar_Play(character.animationTask);
    }
    return S_OK;
}

HRESULT CBattleFlow::StartAnimation(CBattleChar& character, BattleLayer layer) {
    return BattleStartCharAnimTask(m_task, character, layer);
}

HRESULT CBattleFlow::ResumeAnimation(CBattleChar& character, BattleLayer layer) {
    return BattleResumeCharAnim(character, layer);
}
