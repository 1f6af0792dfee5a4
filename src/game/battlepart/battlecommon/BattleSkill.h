// What battles read of a skill beside the names of SkillData.h.
#pragma once

#include "charinfo/CharSkillData.h"

/// `effects`
namespace SkillEffect {
inline constexpr std::int32_t Breaks = 1;     ///< Only with it a hit breaks or cancels anything.
inline constexpr std::int32_t Steadfast = 2;  ///< Can't be broken or cancelled itself.
inline constexpr std::int32_t NoReaction = 4;
inline constexpr std::int32_t Revives = 8;  ///< It also reaches those who are down.
inline constexpr std::int32_t NotAnsweredByBreaking = 0x40;
}  // namespace SkillEffect

/// `targetType`
enum class SkillTarget : std::int32_t {
    Self = 0,
    EnemyFront = 1,
    EnemyBack = 2,
    Enemy = 3,
    AllEnemies = 4,
    OwnFront = 5,
    OwnBack = 6,
    Own = 7,
    AllOwn = 8,
    Everyone = 9,
    Chosen = 10,
    Nobody = 11,
    Linked = 12,  ///< The one to whose action it reacts.
};

inline SkillTarget GetTargetType(const SSkillData& skill) {
    return static_cast<SkillTarget>(skill.targetType);
}
inline std::int16_t GetGuardPierce(const SSkillData& skill) {
    return skill.guardRates[0];
}
/// What a guard holds back of an attack in that style, in percent.
inline std::int16_t GetGuardRate(const SSkillData& skill, std::int32_t style) {
    return style >= 0 && style < 5 ? skill.guardRates[static_cast<std::size_t>(1 + style)] : std::int16_t{0};
}
inline std::int16_t GetReflect(const SSkillData& skill) {
    return skill.guardRates[6];
}
inline std::int16_t GetAbsorb(const SSkillData& skill) {
    return skill.guardRates[7];
}
inline std::int16_t GetDrain(const SSkillData& skill) {
    return skill.guardRates[8];
}

/// A place is valid when it is there and holds a skill.
inline bool HoldsSkill(const CCharSkillData* slot) {
    return slot && !slot->IsEmpty();
}
inline bool HasSkillFlag(const CCharSkillData* slot, std::int32_t flags) {
    return HoldsSkill(slot) && (slot->skill.data.flags & flags) != 0;
}
/// ARGB; grey for an empty place.
inline std::uint32_t GetSkillColor(const CCharSkillData* slot) {
    return HoldsSkill(slot) ? slot->skill.GetKindColor() : 0xFFA0A0A0;
}
