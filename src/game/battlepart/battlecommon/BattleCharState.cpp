#include "battlecommon/BattleCharState.h"

#include "CharDataAccess.h"
#include "app/Log.h"
#include "battlecommon/BattleParam.h"
#include "battlecommon/BattleSkill.h"

namespace {

constexpr std::int32_t NoSlot = -1;

CCharSkillData* Find(CCharInfo* data, std::int32_t slot, CCharSkillData* (CCharInfo::*get)(std::size_t slot)) {
    return data && slot >= 0 ? (data->*get)(static_cast<std::size_t>(slot)) : nullptr;
}

}  // namespace

std::int32_t CBattleCharState::GetParam(std::int32_t number) const {
    if (!data) {
        return 0;
    }
    const SCharGrowth& status = data->status;
    const std::int64_t maxHp = data->GetMaxHp();
    const std::int64_t values[] = {status.level,    CharDataGetCharId(*data),
                                   data->exp,       data->GetHp(),
                                   maxHp,           maxHp > 0 ? data->GetHp() * std::int64_t{100} / maxHp : 0,
                                   status.attack1,  status.attack2,
                                   status.defence1, status.defence2,
                                   status.amplifier};
    const auto index = static_cast<std::uint32_t>(number);
    return index < std::size(values) ? static_cast<std::int32_t>(values[index]) : 0;
}

bool CBattleCharState::SelectSkill(std::int32_t slot) {
    const bool exists = HoldsSkill(Find(data, slot, &CCharInfo::GetSkillSlot));
    chosen.skill = exists ? slot : NoSlot;
    return exists;
}

bool CBattleCharState::SelectItem(std::int32_t slot) {
    const bool exists = HoldsSkill(Find(data, slot, &CCharInfo::GetBattleItemSlot));
    chosen.item = exists ? slot : NoSlot;
    return exists;
}

bool CBattleCharState::SelectSpecialSkill(std::int32_t slot) {
    const bool exists = HoldsSkill(Find(data, slot, &CCharInfo::GetSpecialSkillSlot));
    chosen.specialSkill = exists ? slot : NoSlot;
    return exists;
}

CCharSkillData* CBattleCharState::GetSelectedSkill() const {
    return Find(data, chosen.skill, &CCharInfo::GetSkillSlot);
}

CCharSkillData* CBattleCharState::GetSelectedItem() const {
    return Find(data, chosen.item, &CCharInfo::GetBattleItemSlot);
}

CCharSkillData* CBattleCharState::GetSelectedSpecialSkill() {
    CCharSkillData* const special = Find(data, chosen.specialSkill, &CCharInfo::GetSpecialSkillSlot);
    return special ? special : GetContinuedSkill();
}

bool CBattleCharState::HasSkillFlag8() const {
    return HasSkillFlag(currentSkill, SkillFlag::Song);
}

void CBattleCharState::SetActionRecord(CItemInfo* item) {
    if (!item) {
        useItem = nullptr;
        useItemSkill.Clear();
    } else if (item->skill) {
        useItem = item->Hold();
        useItemSkill.SetSkill(item->skill, true, data);
    }
}

void CBattleCharState::UseSelectedItem() {
    CCharSkillData* const item = GetSelectedItem();
    if (HoldsSkill(item) && item->used) {
        item->UseCharge(true);
    }
}

void CBattleCharState::ResetSkillRanks() {
    if (data) {
        data->ResetSkillSlots();
        data->actionValue = -1;
    }
    useItemSkill.used = continuedSkill.used = false;
    useItemSkill.skill.SetRankScale(100);
}

bool CBattleCharState::CommitAction(bool acts) {
    CCharSkillData* const slot = GetSelectedSkill();
    const bool undone =
        Has(BattleCharFlag::Fumbled) || (Has(BattleCharFlag::Cancelled) && Has(BattleCharFlag::BreakSeen));
    const bool goesOn = acts && HoldsSkill(slot) && slot->skill.baseSkill && currentSkill == slot && !undone;
    if (goesOn) {
        continuedSkill.CopyFrom(*slot);
        continuedSkill.AddCharges(1);
        currentSkill = nullptr;
        chosen.specialSkill = NoSlot;
    }
    if (GetContinuedSkill()) {
        continuedSkill.AddExp(goesOn ? 1 : 0, true);  // what goes on is its base skill
    }
    return goesOn;
}

void CBattleCharState::SetTargetFromSkill(const CCharSkillData* skill) {
    if (!HoldsSkill(skill)) {
        target = {};
        return;
    }
    const std::int32_t own = place.side, other = OtherSide(own);
    switch (GetTargetType(skill->skill.data)) {
        case SkillTarget::Self:
            target = place;
            break;
        case SkillTarget::EnemyFront:
            target = {other, 0};
            break;
        case SkillTarget::EnemyBack:
        case SkillTarget::Enemy:
            target.side = other;
            break;
        case SkillTarget::AllEnemies:
            target = {other, SBattlePlace::WholeSide};
            break;
        case SkillTarget::OwnFront:
            target = {own, 0};
            break;
        case SkillTarget::OwnBack:
        case SkillTarget::Own:
            target.side = own;
            break;
        case SkillTarget::AllOwn:
            target = {own, SBattlePlace::WholeSide};
            break;
        case SkillTarget::Everyone:
            target = {SBattlePlace::BothSides, SBattlePlace::WholeSide};
            break;
        case SkillTarget::Nobody:
            target = {};
            break;
        case SkillTarget::Chosen:
        case SkillTarget::Linked:
            break;
    }
}

const CCharSkillData* CBattleCharState::GetPreviewSkill() {
    const CCharSkillData* const skill = useItem && !Has(BattleCharFlag::Previewed) ? &useItemSkill
                                        : IsFront()                                ? GetSelectedSkill()
                                                                                   : GetSelectedSpecialSkill();
    return HoldsSkill(skill) ? skill : nullptr;
}

void CBattleCharState::PreviewOwnAction(const CBattleCharState* foe, const CBattleCharState* reactionTarget) {
    preview.attack = {};
    preview.heal = 0;
    const CCharSkillData* const skill = GetPreviewSkill();
    if (HasSkillFlag(skill, SkillFlag::Recovery)) {
        PreviewReaction(reactionTarget);
    } else if (skill && !IsDown() && foe && foe->data) {
        preview.attack = BattlePreviewDamage(skill->skill, *data, nullptr, *foe->data).attack;
    }
}

void CBattleCharState::PreviewReaction(const CBattleCharState* foe) {
    const CCharSkillData* const skill = GetPreviewSkill();
    const bool reaches = skill && !IsDown() && foe && foe->data;
    preview.heal = reaches ? BattlePreviewDamage(skill->skill, *data, nullptr, *foe->data).heal : 0;
}

void CBattleCharState::PreviewIncoming(CBattleCharState* actor) {
    preview.guard = {};
    preview.guardHeal = 0;
    const CCharSkillData* const skill = actor && actor->data ? actor->GetPreviewSkill() : nullptr;
    const CCharSkillData* const guard = GetSelectedItem();
    if (skill && HoldsSkill(guard) && !IsDown()) {
        const SBattlePreview answer = BattlePreviewDamage(skill->skill, *actor->data, &guard->skill, *data);
        preview.guard = answer.guard;
        preview.guardHeal = answer.heal;
    }
}
