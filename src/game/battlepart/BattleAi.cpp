// What the computer's side will do. It chooses once a turn: while the player commands, so that he sees its Active
// Points, or before its own phase when that comes first.
#include <algorithm>

#include "BattleFlow.h"
#include "app/CrtRand.h"
#include "app/Log.h"
#include "battlescript/BattleSkillChoice.h"

namespace {

using Candidates = std::array<const CCharSkillData*, CCharInfo::SkillCount>;

/// Somebody behind the front; with `frontToo` also the front, when it is alone. False for nobody.
bool ChooseEnemy(CBattleChar& character, const CBattleCtrl& ctrl, bool frontToo) {
    const std::int32_t enemy = OtherSide(character.place.side);
    const auto stands = [](const CBattleChar* each) { return each && !each->IsDown(); };
    const auto count = static_cast<std::int32_t>(std::ranges::count_if(ctrl.GetPlaces(enemy), stands));
    if (count > 1) {
        character.target = {enemy, CrtRand() % (count - 1) + 1};
        return true;
    }
    const bool isThere = frontToo && ctrl.IsSlotAlive(enemy, 0);
    character.target = isThere ? SBattlePlace{enemy, 0} : character.target;
    return isThere;
}

/// Whom the skill reaches behind the front: who has the least HP there. Without anybody it is for its user. One that
/// revives may also wait for whoever still stands: the other side can act before.
void ChooseFriend(CBattleChar& character, const CBattleCtrl& ctrl, const CCharSkillData& skill) {
    const CBattleChar* weakest = nullptr;
    for (std::int32_t slot = 1; slot < BattleSlotCount; ++slot) {
        const CBattleChar* const other = ctrl.GetChar(character.place.side, slot);
        const bool isReached = other && other->data && (!other->IsDown() || Revives(&skill));
        if (isReached && (!weakest || other->data->GetHp() < weakest->data->GetHp())) {
            weakest = other;
        }
    }
    character.target = weakest ? weakest->place : character.place;
}

bool ChooseTarget(CBattleChar& character, const CBattleCtrl& ctrl, const CCharSkillData& skill) {
    switch (GetTargetType(skill.skill.data)) {
        case SkillTarget::EnemyBack:
            return ChooseEnemy(character, ctrl, false);
        case SkillTarget::Enemy:
            return ChooseEnemy(character, ctrl, true);
        case SkillTarget::OwnBack:
        case SkillTarget::Own:
            ChooseFriend(character, ctrl, skill);
            return true;
        default:
            return true;
    }
}

Candidates FindOtherSkills(CBattleChar& character, const CBattleParam& param) {
    Candidates candidates{};
    const std::int32_t approval = param.GetAudienceShare(character.place.side);
    for (std::size_t i = 0; i < candidates.size(); ++i) {
        const CCharSkillData* const slot = character.data->GetSkillSlot(i);
        if (HoldsSkill(slot) && !HasSkillFlag(slot, SkillFlag::Restricted) && slot->charges > 0 &&
            slot->IsUsableAt(approval) && !slot->HasUnmetNegativeRequirement(param.audience.shares)) {
            candidates.at(i) = slot;
        }
    }
    return candidates;
}

/// Some skills can't run twice at once: a character that fills all places of its side then chooses another one.
void AvoidRepetition(CBattleChar& character, const CBattleCtrl& ctrl, const CBattleParam& param) {
    const CCharSkillData* const chosen = character.GetSelectedSkill();
    if (!HasSkillFlag(chosen, SkillFlag::Restricted)) {
        return;
    }
    const std::int32_t id = chosen->skill.data.id;
    for (std::int32_t slot = 1; slot < BattleSlotCount; ++slot) {
        CBattleChar* const other = ctrl.GetChar(character.place.side, slot);
        const CCharSkillData* const current = other ? other->GetContinuedSkill() : nullptr;
        if (current && current->skill.data.id == id) {
            const std::int32_t choice =
                BtlScriptAiChooseSkill(param.audience.shares, FindOtherSkills(character, param));
            character.SelectSkill(choice > 0 ? choice - 1 : 0);
        }
    }
}

}  // namespace

HRESULT CBattleFlow::ChooseForAi(Step next) {
    const std::int32_t side = Ctrl().aiSide;
    if (side < 0 || m_hasChosen.at(static_cast<std::size_t>(side))) {
        return GoOnLater(next);
    }
    m_hasChosen.at(static_cast<std::size_t>(side)) = true;
    m_afterAi = next;
    return GoOnLater(Param().turnCount == 0 ? &CBattleFlow::ChooseAiActions : &CBattleFlow::ChangeAiFormation);
}

HRESULT CBattleFlow::ChangeAiFormation() {
    CBattleCtrl& ctrl = Ctrl();
    const std::int32_t side = ctrl.aiSide;
    TRY(ctrl.LoadAiScripts(Param().sides[0].aiScript, Param().sides[1].aiScript));
    if (Param().GetSideSingleFlag(side)) {
        return GoOn(&CBattleFlow::RunAiLabels);
    }
    ctrl.SaveFormation(side);
    labelChar = ctrl.GetChar(side, 0);
    TRY(ctrl.RunAiScriptLabel(side, m_task, *this, u"PosChange"));
    labelChar = nullptr;
    TRY(ctrl.CompactSide(side));  // the script may have sent somebody who has fallen to the front
    if (ctrl.IsFormationChanged()) {
        MayFail(ctrl.Ap(side).Reserve(ctrl.rowChangeCost.at(static_cast<std::size_t>(side)), nullptr));
    }
    CBattleChar* const front = ctrl.GetChar(side, 0);
    if (front && front->GetContinuedSkill()) {
        front->ClearContinuedSkill();
        front->SelectSpecialSkill(0);
    }
    return GoOn(&CBattleFlow::RunAiLabels);
}

HRESULT CBattleFlow::RunAiLabels() {
    CBattleCtrl& ctrl = Ctrl();
    const std::int32_t count = Param().GetSideSingleFlag(ctrl.aiSide) ? 1 : BattleSlotCount;
    for (std::int32_t slot = 0; slot < count; ++slot) {
        labelChar = ctrl.GetChar(ctrl.aiSide, slot);
        if (labelChar) {
            TRY(ctrl.RunAiScriptLabel(ctrl.aiSide, m_task, *this, u"AIStart"));
        }
    }
    labelChar = nullptr;
    return GoOnLater(&CBattleFlow::ChooseAiActions);
}

HRESULT CBattleFlow::ChooseAiActions() {
    CBattleCtrl& ctrl = Ctrl();
    const std::int32_t side = ctrl.aiSide;
    const bool isSingle = Param().GetSideSingleFlag(side);
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        if (isSingle && slot > 0) {
            ctrl.ResetSelections(side, slot);
        }
        CBattleChar* const character = ctrl.GetChar(side, slot);
        if (!character) {
            continue;
        }
        if (isSingle && slot == 0 && character->data) {
            AvoidRepetition(*character, ctrl, Param());
        }
        TRY(ChooseAiAction(*character));
        character->UpdateTarget();
    }
    return GoOnLater(m_afterAi);
}

HRESULT CBattleFlow::ChooseAiAction(CBattleChar& character) {
    const SBattlePlace place = character.place;
    CBattleCtrl& ctrl = Ctrl();
    if (character.IsBackyard() && character.GetContinuedSkill()) {
        character.chosen.specialSkill = -1;  // GetSelectedSpecialSkill then gives the continued skill
    }
    CCharSkillData* const skill =
        character.IsFront() ? character.GetSelectedSkill() : character.GetSelectedSpecialSkill();
    character.Set(BattleCharFlag::NoAction);
    character.currentSkill = nullptr;
    if (HoldsSkill(skill) && !character.IsDown() && ChooseTarget(character, ctrl, *skill)) {
        const std::int32_t cost = skill->skill.data.activePoints;
        if (cost <= ctrl.Ap(place.side).GetFree() && skill->charges > 0 &&
            skill->IsUsableAt(Param().GetAudienceShare(place.side)) &&
            skill->MeetsRequirements(Param().audience.shares)) {
            character.Set(BattleCharFlag::NoAction, false);
            character.currentSkill = skill;
            TRY(ctrl.ReserveApForSlot(place.side, cost, place.slot));
        }
    }
    // A skill that the character can't continue ends. In front nobody continues one.
    const bool gaveUp = character.Has(BattleCharFlag::NoAction) && character.GetContinuedSkill();
    if (gaveUp || character.IsFront()) {
        character.ClearContinuedSkill();
        character.SelectSpecialSkill(gaveUp && Param().GetSideSingleFlag(place.side) && place.slot > 0 ? place.slot - 1
                                                                                                       : 0);
    }
    return S_OK;
}
