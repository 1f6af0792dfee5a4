// What battles read of a skill, by the names that their rules use. All else has its name in SkillData.h.
#pragma once

#include <algorithm>
#include <array>

#include "charinfo/CharSkillData.h"

/// More of what a skill is; the first ones stand in SkillData.h.
namespace SkillFlag {
inline constexpr std::int32_t Restricted = 0x10;  ///< Some battles forbid them.
inline constexpr std::int32_t Chained = 0x20;     ///< It ends with the songs of others.
inline constexpr std::int32_t Banish = 0x200;
inline constexpr std::int32_t StopsSongs = 0x8000;
}  // namespace SkillFlag

/// `usage`: when a skill can be used. As a hit it says what the skill can stop.
namespace SkillUsage {
inline constexpr std::int32_t Reaction = 1;   ///< Only as one.
inline constexpr std::int32_t OwnTurn = 2;    ///< Only then.
inline constexpr std::int32_t OtherTurn = 4;  ///< Only then.
inline constexpr std::int32_t Attack = 8, PhaseStart = 0x40, PhaseEnd = 0x80, TurnStart = 0x100, TurnEnd = 0x200;
inline constexpr std::int32_t BreaksGuard = 0x10;
inline constexpr std::int32_t Cancels = 0x8 | 0x20;  ///< What the target has prepared.
}  // namespace SkillUsage

/// `effects`
namespace SkillEffect {
inline constexpr std::int32_t Breaks = 1;     ///< Only with it a hit breaks or cancels anything.
inline constexpr std::int32_t Steadfast = 2;  ///< Can't be broken or cancelled itself.
inline constexpr std::int32_t NoReaction = 4;
inline constexpr std::int32_t Revives = 8;  ///< It also reaches those who are down.
inline constexpr std::int32_t NotAnsweredByBreaking = 0x40;
}  // namespace SkillEffect

/// `states`
namespace SkillState {
inline constexpr std::int32_t KeepsStance = 0x20;
inline constexpr std::int32_t ClearsEffects = 0x200;
}  // namespace SkillState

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
/// 0 to 3 for the heroine whose style it is, and whose listeners it wins; other values for no style.
inline std::int32_t GetStyle(const SSkillData& skill) {
    return skill.owner;
}
inline std::int16_t GetHpThreshold(const SSkillData& skill) {
    return skill.hpThreshold;
}
inline std::int16_t GetActivePoints(const SSkillData& skill) {
    return skill.activePoints;
}
inline std::int16_t GetApprovalChange(const SSkillData& skill) {
    return skill.approvalChange;
}
/// A negative one is also asked of the audience: the skill uses up that many listeners.
inline CCharSkillData::Shares GetShareChanges(const SSkillData& skill) {
    CCharSkillData::Shares changes;
    std::ranges::copy(skill.shareChanges, changes.begin());
    return changes;
}
inline std::int16_t GetHeadCountChange(const SSkillData& skill) {
    return skill.headCountChange;
}
/// In phases: an effect of one phase works before the hit, so that the hit feels it.
inline std::int16_t GetDuration(const SSkillData& skill) {
    return skill.own.shorts[15];
}
/// Of the audience, in percent: changes of shares and head count, changes of the approval, the boost of damage.
inline std::array<std::int16_t, 3> GetAudienceModifiers(const SSkillData& skill) {
    return {skill.own.shorts[12], skill.own.shorts[13], skill.own.shorts[14]};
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
