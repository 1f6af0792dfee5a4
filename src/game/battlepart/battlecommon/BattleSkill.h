// What battles ask about the skill in a character's slot.
#pragma once

#include "charinfo/CharSkillData.h"

/// False for null and for an empty slot, for which the other questions are false, too.
inline bool HoldsSkill(const CCharSkillData* slot) {
    return slot && !slot->IsEmpty();
}
inline bool HasSkillFlag(const CCharSkillData* slot, std::int32_t flags) {
    return HoldsSkill(slot) && (slot->skill.data.flags & flags) != 0;
}
inline bool Revives(const CCharSkillData* slot) {
    return HoldsSkill(slot) && (slot->skill.data.effects & SkillEffect::Revives) != 0;
}
inline bool IsSteadfast(const CCharSkillData* slot) {
    return HoldsSkill(slot) && (slot->skill.data.effects & SkillEffect::Steadfast) != 0;
}
/// ARGB; grey for an empty place.
inline std::uint32_t GetSkillColor(const CCharSkillData* slot) {
    return HoldsSkill(slot) ? slot->skill.GetKindColor() : 0xFFA0A0A0;
}
