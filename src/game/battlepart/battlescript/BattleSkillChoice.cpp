#include "battlescript/BattleSkillChoice.h"

#include <algorithm>

#include "app/CrtRand.h"
#include "battlecommon/BattleSkill.h"

namespace {

/// By which skills are compared, the weightiest first.
std::array<std::int32_t, 14> GetStrength(const SSkillData& skill) {
    return {skill.level,
            skill.atOnce.power1,
            skill.atOnce.power2,
            skill.opponent.attack1,
            skill.opponent.attack2,
            skill.own.attack1,
            skill.own.attack2,
            skill.opponent.defence1,
            skill.opponent.defence2,
            skill.own.defence1,
            skill.own.defence2,
            GetGuardPierce(skill),
            GetReflect(skill),
            GetAbsorb(skill)};
}

bool IsAny(const CCharSkillData* /*slot*/) {
    return true;
}
bool IsPreferred(const CCharSkillData* slot) {
    return HasSkillFlag(slot, SkillFlag::Restricted);
}
bool IsNoAttack(const CCharSkillData* slot) {
    return !HasSkillFlag(slot, SkillFlag::Attack);
}

/// One of those for which `isSo` is true, counted from 1. 0, and no random number is used up, when there is none.
std::int32_t PickRandom(SkillCandidates candidates, bool (*isSo)(const CCharSkillData* slot)) {
    const auto counts = [isSo](const CCharSkillData* slot) { return HoldsSkill(slot) && isSo(slot); };
    const auto count = static_cast<int>(std::ranges::count_if(candidates, counts));
    if (count == 0) {
        return 0;
    }
    int left = CrtRand() % count;
    const auto picked =
        std::ranges::find_if(candidates, [&](const CCharSkillData* slot) { return counts(slot) && left-- == 0; });
    return static_cast<std::int32_t>(picked - candidates.begin()) + 1;
}

}  // namespace

std::array<std::size_t, 5> BtlScriptRankFive(std::array<std::int16_t, 5> values) {
    std::array<std::size_t, 5> ranks{};
    for (std::size_t& rank : ranks) {
        values[0] = std::max(values[0], std::int16_t{0});
        rank = static_cast<std::size_t>(std::ranges::max_element(values) - values.begin());
        values[rank] = 0;
    }
    return ranks;
}

std::int32_t BtlScriptChooseStrongest(SkillCandidates candidates) {
    if (candidates.size() < 2) {
        return static_cast<std::int32_t>(candidates.size());
    }
    auto best = candidates.end();
    for (auto each = candidates.begin(); each != candidates.end(); ++each) {
        const bool isBetter = HoldsSkill(*each) && (best == candidates.end() || GetStrength((*each)->skill.data) >
                                                                                    GetStrength((*best)->skill.data));
        best = isBetter ? each : best;
    }
    return static_cast<std::int32_t>(best - candidates.begin()) + 1;
}

std::int32_t BtlScriptChooseByAudience(const CCharSkillData::Shares& shares, SkillCandidates candidates) {
    for (const std::size_t group : BtlScriptRankFive(shares)) {
        // The last one of a group is taken.
        for (std::size_t i = candidates.size(); i-- > 0;) {
            if (!HasSkillFlag(candidates[i], SkillFlag::Attack)) {
                continue;
            }
            const CCharSkillData::Shares changes = candidates[i]->skill.data.shareChanges;
            const auto lowest = std::ranges::min_element(changes);
            if (*lowest < 0 && static_cast<std::size_t>(lowest - changes.begin()) == group) {
                return static_cast<std::int32_t>(i);
            }
        }
    }
    return -1;
}

std::int32_t BtlScriptAiChooseSkill(const CCharSkillData::Shares& shares, SkillCandidates candidates) {
    constexpr int byAudience = 500, byTaste = 800, all = 1000;  // from 800 on it is plain luck
    if (candidates.size() < 2) {
        return static_cast<std::int32_t>(candidates.size());
    }
    const int mood = CrtRand() % all;
    const std::int32_t loved = mood < byAudience ? BtlScriptChooseByAudience(shares, candidates) : -1;
    std::int32_t choice = loved + 1;
    if (choice == 0 && mood < byTaste) {
        const bool hasPreferred = std::ranges::any_of(candidates, IsPreferred);
        choice = PickRandom(candidates, hasPreferred && CrtRand() % 100 < 50 ? IsPreferred : IsNoAttack);
    }
    return choice != 0 ? choice : PickRandom(candidates, IsAny);
}
