#include "battlecommon/BattleActionTable.h"

#include <algorithm>

#include "app/Log.h"
#include "battlecommon/BattleChar.h"
#include "battlecommon/BattleSkill.h"

namespace {

constexpr std::int32_t GuardedFlags = SkillFlag::Active | SkillFlag::FromBackRow | SkillFlag::Attack;

/// Whether the character's guard has anything to do with that action.
bool GuardApplies(const CBattleChar& character, const CBattleChar& actor, const SSkillData& skill) {
    const CCharSkillData* const item = character.GetSelectedItem();
    if (!HoldsSkill(item) || character.place.side == actor.place.side || (skill.flags & GuardedFlags) == 0) {
        return false;
    }
    return item->skill.data.atOnce.heal > 0 || skill.atOnce.power1 > 0 || skill.atOnce.power2 > 0;
}

void AddAudienceChange(SAudiencePeople& people, const SSkillData& skill) {
    people.AddTotal(skill.headCountChange, skill.shareChanges);
}

}  // namespace

/// What is done, and the audience as it will be by then.
struct CBattleActionTable::SAction {
    CBattleChar& actor;
    const SSkillData& skill;
    SAudiencePeople people;
};

CBattleChar* SBattleLineUp::GetFrameLinked() const {
    const auto last = std::find_if(members.rbegin(), members.rend(),
                                   [](const CBattleChar* member) { return member && member->partner; });
    return framePartner && last != members.rend() ? *last : nullptr;
}

void CBattleActionTable::Clear() {
    m_records = {};
    m_filled.clear();
    for (std::size_t side = 0; side < m_records.size(); ++side) {
        for (SBattleActionResult& record : m_records[side]) {
            record.side = static_cast<std::int32_t>(side);
        }
    }
}

SBattleActionResult& CBattleActionTable::At(std::int32_t side, std::int32_t slot) {
    return m_records.at(static_cast<std::size_t>(side)).at(static_cast<std::size_t>(slot));
}

SBattleActionResult* CBattleActionTable::GetRecord(std::int32_t side, std::int32_t slot) {
    if (!SBattlePlace{side, slot}.IsSingle()) {
        return nullptr;
    }
    SBattleActionResult& record = At(side, slot);
    return record.target ? &record : nullptr;
}

std::int32_t CBattleActionTable::CountFilled(std::int32_t side) const {
    return static_cast<std::int32_t>(std::ranges::count(m_filled, side, &SBattleActionResult::side));
}

HRESULT CBattleActionTable::ResolveTargets(CBattleChar& actor, const CCharSkillData& skill,
                                           const SBattleAudience& audience) {
    Clear();
    const SSkillData& data = skill.skill.data;
    const SkillTarget type = GetTargetType(data);
    if (skill.IsEmpty() || type < SkillTarget::Self || type > SkillTarget::Linked) {
        return LogFail(skill.IsEmpty() ? E_INVALIDARG : E_FAIL);
    }
    const std::int32_t own = actor.place.side;
    SAction action{actor, data, audience};
    AddAudienceChange(action.people, data);
    CBattleChar* const cover = FindCover(OtherSide(own), action.people);
    if (cover) {
        AddAudienceChange(action.people, cover->GetSelectedItem()->skill.data);
    }
    switch (type) {
        case SkillTarget::AllEnemies:
            FillSide(action, cover, OtherSide(own));
            return S_OK;
        case SkillTarget::AllOwn:
            FillSide(action, cover, own);
            return S_OK;
        case SkillTarget::Everyone:
            FillSide(action, cover, 0);
            FillSide(action, cover, 1);
            return S_OK;
        case SkillTarget::Nobody:
            return S_OK;
        case SkillTarget::Linked:
            if (actor.linked) {
                FillRecord(action, nullptr, actor.linked->place);
            }
            return S_OK;
        default:
            break;
    }
    const SBattlePlace target = type == SkillTarget::Self ? actor.place : actor.target;
    if (!target.IsSingle()) {
        return LogFail(E_FAIL);
    }
    FillRecord(action, cover, target);
    return S_OK;
}

CBattleChar* CBattleActionTable::FindCover(std::int32_t side, const SAudiencePeople& people) const {
    const SBattleLineUp& lineUp = Side(side);
    CBattleChar* const front = lineUp.members[0];
    if (lineUp.sharesHp || lineUp.framePartner || !front || front->Has(BattleCharFlag::GuardBroken)) {
        return nullptr;
    }
    const CCharSkillData* const item = front->GetSelectedItem();
    if (item && item->IsEmpty()) {
        LogFail(E_FAIL);
        return nullptr;
    }
    const bool covers = HoldsSkill(item) && item->charges > 0 && GetTargetType(item->skill.data) == SkillTarget::AllOwn;
    const bool works =
        covers && !item->HasUnmetNegativeRequirement(people.shares) && front->data->IsSkillLevelUsable(item);
    return works ? front : nullptr;
}

void CBattleActionTable::FillSide(SAction& action, CBattleChar* cover, std::int32_t side) {
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        FillRecord(action, cover, {side, slot});
    }
}

CBattleChar* CBattleActionTable::FindTarget(const SSkillData& skill, const SBattlePlace& place) const {
    const SBattleLineUp& lineUp = Side(place.side);
    CBattleChar* const target = lineUp.members.at(static_cast<std::size_t>(place.slot));
    if (!target || (target->IsDown() && (skill.effects & SkillEffect::Revives) == 0)) {
        return nullptr;
    }
    CBattleChar* const linked = lineUp.GetFrameLinked();
    const bool passesBy = (skill.effects & SkillEffect::Breaks) != 0 && target->IsBackyard();
    return linked && !passesBy ? linked : target;
}

void CBattleActionTable::FillRecord(SAction& action, CBattleChar* cover, const SBattlePlace& place) {
    CBattleChar* const target = FindTarget(action.skill, place);
    if (!target) {
        return;
    }
    SBattleActionResult& record = At(target->place.side, target->place.slot);
    if (record.target) {
        return;
    }
    const bool poolIsHit = Side(place.side).sharesHp && At(place.side, 0).target;
    record.target = target;
    m_filled.push_back(&record);

    cover = cover && cover->place.side == place.side ? cover : nullptr;
    CBattleChar& owner = cover ? *cover : *target;
    if (!GuardApplies(owner, action.actor, action.skill)) {
        return;
    }
    CCharSkillData* const item = owner.GetSelectedItem();
    if (!cover) {
        if (!target->data->IsSkillLevelUsable(item) || target->Has(BattleCharFlag::GuardBroken) || item->charges < 1 ||
            item->HasUnmetNegativeRequirement(action.people.shares)) {
            return;
        }
        if (!poolIsHit) {
            AddAudienceChange(action.people, item->skill.data);
        }
    }
    record.guardOwner = &owner;
    record.guardItem = item;
}
