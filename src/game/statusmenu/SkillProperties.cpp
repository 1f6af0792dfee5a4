#include "SkillProperties.h"

#include <iterator>
#include <numeric>

namespace {

using Test = bool (*)(const SSkillData& skill);
constexpr Test Properties[] = {
    [](const SSkillData& skill) { return GetGuardPierce(skill) != 0; },
    [](const SSkillData& skill) { return GetDrain(skill) != 0; },
    [](const SSkillData& skill) {  // guards
        return std::accumulate(skill.guardRates.begin() + 1, skill.guardRates.begin() + 6, 0) > 0;
    },
    [](const SSkillData& skill) { return GetReflect(skill) != 0; },
    [](const SSkillData& skill) { return GetAbsorb(skill) != 0; },
    [](const SSkillData& skill) { return skill.actorMove == 0; },
    [](const SSkillData& skill) { return skill.actorMove == 1; },
    [](const SSkillData& skill) { return skill.targetMove == 0; },
    [](const SSkillData& skill) { return skill.targetMove == 1; },
    [](const SSkillData& skill) { return (skill.states & SkillState::BindsOpponent) != 0; },
    [](const SSkillData& skill) { return (skill.states & SkillState::HoldsOwnSide) != 0; },
    [](const SSkillData& skill) { return (skill.effects & SkillEffect::Breaks) != 0; },
    [](const SSkillData& skill) { return (skill.effects & SkillEffect::Steadfast) != 0; },
    [](const SSkillData& skill) { return (skill.effects & SkillEffect::NoReaction) != 0; },
    [](const SSkillData& skill) { return skill.own.duration < 0; },  // lasts
    [](const SSkillData& skill) {                                    // reaches all
        const SkillTarget target = GetTargetType(skill);
        return target == SkillTarget::AllEnemies || target == SkillTarget::AllOwn || target == SkillTarget::Everyone;
    },
};
static_assert(std::size(Properties) == SkillPropertyCount);

}  // namespace

bool TestSkillProperty(const SSkillData& skill, std::size_t property) {
    return property < SkillPropertyCount && Properties[property](skill);
}

SSkillDuration ClassifySkillValue(const SSkillData& skill) {
    const std::int32_t phases = skill.own.duration;
    if (phases < 0) {
        return {SSkillDuration::Unlimited};
    }
    return phases < 2 ? SSkillDuration{} : SSkillDuration{SSkillDuration::Turns, phases / 2};
}
