#include "BattleReactionSets.h"

#include <algorithm>

#include "battlecommon/BattleCtrl.h"

namespace {

struct SReacted {
    const CBattleChar* character = nullptr;
    const CCharSkillData* skill = nullptr;
    bool isOpen = false;
};

SReacted FindReacted(const CBattleCtrl& ctrl, const SReactionSet& set) {
    const auto canBeAnswered = [](const CCharSkillData* skill) {
        return HoldsSkill(skill) && (skill->skill.data.effects & SkillEffect::NoReaction) == 0;
    };
    if (set.reacted) {
        return {set.reacted, set.reacted->currentSkill, canBeAnswered(set.reacted->currentSkill)};
    }
    const CBattleChar* const target = ctrl.currentTarget;
    switch (set.kind) {
        case ReactionKind::Declared:
            return {ctrl.chain.Current(), ctrl.currentSkill, ctrl.chain.Current() && canBeAnswered(ctrl.currentSkill)};
        case ReactionKind::Defence: {
            const SBattleActionResult* const record =
                target ? const_cast<CBattleCtrl&>(ctrl).GetActionRecord(target->place.side, target->place.slot)
                       : nullptr;
            const CCharSkillData* const guard = record ? record->guardItem : nullptr;
            return {target, guard, guard && guard->charges > 0};
        }
        case ReactionKind::After:
            return {target, nullptr, target != nullptr};
        default:
            return {};
    }
}

CBattleChar* FindTarget(const CBattleCtrl& ctrl, CBattleChar& candidate, CBattleChar* reacted) {
    switch (GetTargetType(candidate.currentSkill->skill.data)) {
        case SkillTarget::Self:
            return &candidate;
        case SkillTarget::AllEnemies:
        case SkillTarget::AllOwn:
        case SkillTarget::Linked:
            return reacted;
        case SkillTarget::Everyone:
        case SkillTarget::Nobody:
            return nullptr;
        default:
            return candidate.target.IsSingle() ? ctrl.GetChar(candidate.target) : nullptr;
    }
}

bool CanReact(const CBattleCtrl& ctrl, const CBattleParam& param, const SReacted& reacted,
              const CBattleChar& candidate) {
    constexpr std::uint32_t isBusy = BattleCharFlag::Acted | BattleCharFlag::Started | BattleCharFlag::Reacting;
    const CCharSkillData* const skill = candidate.currentSkill;
    return HoldsSkill(skill) && !candidate.Has(isBusy) && !skill->used && skill->charges > 0 &&
           !skill->HasUnmetNegativeRequirement(param.audience.shares) && !candidate.IsDown() &&
           ctrl.CanReactWith(reacted.skill, reacted.character, reacted.character->place.side, skill, candidate);
}

/// By the flags of their skills: those with the last one of `kinds` come first.
void Sort(std::vector<SReactionCandidate>& candidates) {
    constexpr std::int32_t kinds[] = {0x200, 0x8, 0x40, 0x80, 0x100, 0x400, 0x800, 0x1000, 0x2000, 0x4000, 0x8000};
    for (const std::int32_t kind : kinds) {
        for (std::size_t i = 1; i < candidates.size(); ++i) {
            if (HasSkillFlag(candidates[i].character->currentSkill, kind)) {
                const auto place = candidates.begin() + static_cast<std::ptrdiff_t>(i);
                std::rotate(candidates.begin(), place, place + 1);
            }
        }
    }
}

/// Of several targets the one in front stands for all. An answer reaches `other`, and not whom its user aimed at before.
void Preview(const CBattleCtrl& ctrl, CBattleChar& character, const CBattleChar* other) {
    const CCharSkillData* const skill = character.currentSkill;
    const bool answers = HoldsSkill(skill) && GetTargetType(skill->skill.data) == SkillTarget::Linked;
    const CBattleChar* const target = character.target.IsSingle() && !answers ? ctrl.GetChar(character.target) : other;
    const std::int32_t own = character.place.side;
    character.PreviewOwnAction(target ? target : ctrl.GetChar(OtherSide(own), 0),
                               target ? target : ctrl.GetChar(own, 0));
}

}  // namespace

bool BattleGatherReactions(const CBattleCtrl& ctrl, const CBattleParam& param, SReactionSet& set) {
    set.candidates.clear();
    const SReacted reacted = FindReacted(ctrl, set);
    if (!reacted.isOpen) {
        return false;
    }
    set.reacted = ctrl.GetChar(reacted.character->place);
    for (std::int32_t i = 0; i < BattleSideCount * BattleSlotCount; ++i) {
        CBattleChar* const candidate = ctrl.GetChar(i / BattleSlotCount, i % BattleSlotCount);
        if (candidate && CanReact(ctrl, param, reacted, *candidate)) {
            set.candidates.push_back({candidate, FindTarget(ctrl, *candidate, set.reacted)});
        }
    }
    Sort(set.candidates);
    Preview(ctrl, *set.reacted, set.target);
    for (const SReactionCandidate& candidate : set.candidates) {
        Preview(ctrl, *candidate.character, candidate.target);
    }
    return !set.candidates.empty();
}

bool CReactionStack::GoOn() {
    const SReactionSet decided = std::exchange(Current(), {.kind = Current().kind,
                                                           .parentKind = Current().parentKind,
                                                           .target = Current().target,
                                                           .reacted = Current().reacted,
                                                           .isChecked = true});
    bool hasOpened = false;
    for (auto each = decided.candidates.rbegin(); each != decided.candidates.rend(); ++each) {
        if (each->isAccepted && m_sets.size() < Limit) {
            each->character->Set(BattleCharFlag::Reacting);
            ++m_depth;
            m_sets.insert(m_sets.begin() + static_cast<std::ptrdiff_t>(m_depth),
                          {.parentKind = decided.kind, .target = each->target, .reacted = each->character});
            hasOpened = true;
        }
    }
    while (!hasOpened && m_depth > 0 && Current().isChecked) {
        --m_depth;
    }
    return !Current().isChecked;
}
