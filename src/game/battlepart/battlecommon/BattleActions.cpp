// What an action does, from the choice of its targets until everybody has felt it.
#include <algorithm>
#include <limits>

#include "battlecommon/BattleCtrl.h"

namespace {

bool IsCovered(const SBattleActionResult& record) {
    return record.guardItem && record.guardOwner != record.target;
}

void AddSaturated(std::int16_t& sum, std::int32_t change) {
    using Limits = std::numeric_limits<std::int16_t>;
    sum = static_cast<std::int16_t>(std::clamp<std::int32_t>(sum + change, Limits::min(), Limits::max()));
}

/// A guard counts once, however many it guarded.
void UseGuard(CCharSkillData& item, CBattleCtrl::SAudienceSums& sums) {
    if (!item.used) {
        const SSkillData& data = item.skill.data;
        const AudienceShares changes = data.shareChanges;
        sums.approval += data.approvalChange;
        sums.total += data.headCountChange;
        for (std::size_t i = 0; i < changes.size(); ++i) {
            AddSaturated(sums.shares[i], changes[i]);
        }
    }
    item.UseCharge(false);  // UseSelectedItem takes the charge when the phase ends
    item.used = true;
}

/// What hit the actor makes its skill stronger or weaker.
void RankSkill(CCharSkillData& skill, const CBattleChar& actor) {
    skill.skill.SetRankScale(static_cast<std::int16_t>(skill.skill.GetRankRate(actor.rankCounter)));
}

}  // namespace

HRESULT CBattleCtrl::BuildActionRecords(CBattleChar& actor, const CCharSkillData& skill,
                                        const SBattleAudience& audience) {
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        m_actions.SetSide(side, {.members = GetPlaces(side),
                                 .sharesHp = IsOneCharacter(side) || HasSharedPartner(side),
                                 .framePartner = HasFramePartner(side)});
    }
    return m_actions.ResolveTargets(actor, skill, audience);
}

HRESULT CBattleCtrl::SimulateAll(CCharSkillData& skill, const CBattleChar& actor, const SBattleAudience& audience) {
    RankSkill(skill, actor);
    const CBattleFunction function(audience.modifiers[SBattleAudience::DamageModifier].percent);
    for (SBattleActionResult* const record : m_actions.Filled()) {
        TRY(function.Simulate(*record, actor, skill));
        if (HasFramePartner(record->side) && !record->target->partner) {
            SBattleActionResult untouched;
            untouched.side = record->side;
            untouched.target = record->target;
            *record = untouched;
        }
    }
    return S_OK;
}

void CBattleCtrl::ApplyHits(CBattleChar& actor, const CCharSkillData& skill) {
    std::array<bool, BattleSideCount> isHit{};
    for (SBattleActionResult* const record : m_actions.Filled()) {
        bool& hit = isHit.at(static_cast<std::size_t>(record->side));
        if (!hit || !m_actions.Side(record->side).sharesHp) {
            CBattleFunction().Apply(*record, actor, skill);
        }
        hit = true;
    }
}

void CBattleCtrl::ApplyPreviews(const CCharSkillData& skill) {
    for (const SBattleActionResult* const record : m_actions.Filled()) {
        CBattleFunction().ApplyPreview(*record, skill);
    }
}

/// Where all places of a side are one character, it counts once.
std::vector<SBattleActionResult*> CBattleCtrl::FindHitCharacters() const {
    std::vector<SBattleActionResult*> records;
    for (SBattleActionResult* const record : m_actions.Filled()) {
        const bool isKnown = IsOneCharacter(record->side) &&
                             std::ranges::find(records, record->side, &SBattleActionResult::side) != records.end();
        if (record->target->data && !isKnown) {
            records.push_back(record);
        }
    }
    return records;
}

void CBattleCtrl::ApplyEffects(bool beforeHit, CBattleChar& actor, CCharSkillData& skill, SBattleAudience& audience) {
    RankSkill(skill, actor);
    const auto isDue = [beforeHit](const CCharSkillData* slot) {
        return HoldsSkill(slot) && (slot->skill.data.own.duration < 2) == beforeHit;
    };
    const bool skillIsDue = isDue(&skill);
    if (skillIsDue) {
        audience.AddEffect(skill);
    }
    std::vector<const CCharSkillData*> guards;
    for (SBattleActionResult* const record : FindHitCharacters()) {
        CBattleChar& target = *record->target;
        if (skillIsDue) {
            target.data->AddBuff(skill, target.place.side == actor.place.side, false);
        }
        if (isDue(record->guardItem)) {
            target.data->AddBuff(*record->guardItem, true, true);
            if (std::ranges::find(guards, record->guardItem) == guards.end()) {
                guards.push_back(record->guardItem);  // one may cover many
            }
        }
        if (!beforeHit) {
            TakeHitStates(target, actor, skill, record->guardItem);
        }
    }
    const SSkillData& data = skill.skill.data;
    if (skillIsDue && (data.flags & SkillFlag::Song) == 0) {
        actor.data->AddBuff(skill, true, true);
    }
    if (!beforeHit &&
        ((data.flags & (SkillFlag::Song | SkillFlag::Restricted)) != 0 || !HasPartner(actor.place.side))) {
        actor.data->TakeActionValue(skill, IsOneCharacter(actor.place.side));
    }
    for (const CCharSkillData* const guard : guards) {
        actor.data->AddBuff(*guard, false, false);
        audience.AddEffect(*guard);
    }
    RecalcAll();
}

void CBattleCtrl::TakeHitStates(CBattleChar& target, const CBattleChar& actor, const CCharSkillData& skill,
                                const CCharSkillData* guard) {
    const std::int32_t side = target.place.side;
    const bool staysThere = HoldsSkill(guard) && (guard->skill.data.states & SkillState::HoldsOwnSide) != 0;
    if (!staysThere && (!HasPartner(side) || side != actor.place.side)) {
        target.data->TakeActionValue(skill, IsOneCharacter(side));
        if (HoldsSkill(guard)) {
            target.data->TakeActionValue(*guard, IsOneCharacter(side));
        }
    }
    if (HasSkillFlag(&skill, SkillFlag::StopsSongs) || HasSkillFlag(guard, SkillFlag::StopsSongs)) {
        target.Set(BattleCharFlag::SongStopped);
    }
    if ((skill.skill.data.states & SkillState::ClearsEffects) != 0) {
        target.Set(BattleCharFlag::LosesEffects);
    }
}

void CBattleCtrl::ConsumeCharges(CBattleChar& actor, CCharSkillData& skill, SAudienceSums& sums) {
    skill.UseCharge(&skill != &actor.continuedSkill);
    for (const bool covered : {false, true}) {
        for (const SBattleActionResult* const record : m_actions.Filled()) {
            if (record->guardItem && IsCovered(*record) == covered) {
                UseGuard(*record->guardItem, sums);
            }
        }
    }
}

CBattleChar* CBattleCtrl::FindRecordTarget(std::int32_t side, bool finishing, const CBattleChar* preferred) {
    CBattleChar* first = nullptr;
    CBattleChar* wanted = nullptr;
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        const SBattleActionResult* const record = GetActionRecord(side, slot);
        if (!record || !record->target->data) {
            continue;
        }
        if (finishing && record->finishing) {
            return record->target;
        }
        first = first ? first : record->target;
        wanted = record->target == preferred ? record->target : wanted;
    }
    return wanted ? wanted : first;
}

void CBattleCtrl::CommitAllActions() {
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        for (std::int32_t slot = BattleSlotCount - 1; slot >= 0; --slot) {
            CBattleChar* const character = GetChar(side, slot);
            if (!character) {
                continue;
            }
            const bool goesOn = character->CommitAction(side == currentSide);
            if (IsOneCharacter(side) && character->GetContinuedSkill()) {
                ClearSameCopies(side, slot);  // a song that has gone on is no new one
            } else if (!goesOn && character->HasSkillFlag8()) {
                ClearChainedCopies(side, slot);
            }
        }
    }
}

/// All places of the side are one character: the same skill goes on only once.
void CBattleCtrl::ClearSameCopies(std::int32_t side, std::int32_t slot) {
    const std::int32_t id = GetChar(side, slot)->continuedSkill.skill.data.id;
    for (std::int32_t lower = slot - 1; lower > 0; --lower) {
        CBattleChar* const other = GetChar(side, lower);
        if (other && other->GetContinuedSkill() && other->continuedSkill.skill.data.id == id) {
            other->ClearContinuedSkill();
            other->SelectSpecialSkill(lower - 1);
        }
    }
}

/// A new song ends what others of the side sang.
void CBattleCtrl::ClearChainedCopies(std::int32_t side, std::int32_t slot) {
    for (CBattleChar* const other : GetPlaces(side)) {
        if (!other || other->place.slot == slot ||
            !HasSkillFlag(other->GetContinuedSkill(), SkillFlag::Song | SkillFlag::Chained)) {
            continue;
        }
        other->ClearContinuedSkill();
        if (other->chosen.specialSkill < 0) {
            other->SelectSpecialSkill(1);
        }
    }
}

void CBattleCtrl::EndCurrentAction() {
    if (CBattleChar* const ended = chain.Current()) {
        ended->reactionKind = ReactionKind::None;
        ended->Set(BattleCharFlag::DefenceAsked | BattleCharFlag::Interrupted | BattleCharFlag::OnSubLayer, false);
        ended->Set(BattleCharFlag::Acted);
        ended->clips.RewindMainClip();
        ended->clips.ReleaseClips();
        chain.EndCurrent();
    }
    CBattleChar* const current = chain.Current();
    currentSkill = current ? current->currentSkill : nullptr;
    if (chain.Count() <= 1) {  // none are left when the one to whom they reacted has fallen
        Set(BattleFlag::ReactionMode, false);
    }
    if (currentTarget && currentTarget != current) {
        currentTarget->clips.ReleaseClips();
    }
    currentTarget = nullptr;
    ForEachMember([](CBattleChar& member) {
        member.Set(BattleCharFlag::BesideActor | BattleCharFlag::Leaving | BattleCharFlag::GuardBroken, false);
    });
    ClearHitState();
}
