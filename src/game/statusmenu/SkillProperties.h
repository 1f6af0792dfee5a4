// What the small icons beside a skill tell about it.
#pragma once

#include "skillinfo/SkillData.h"

inline constexpr std::size_t SkillPropertyCount = 16;

/// Whether a skill has the property of this icon.
bool TestSkillProperty(const SSkillData& skill, std::size_t property);

struct SSkillDuration {
    enum Class : std::uint8_t { Once = 1, Unlimited = 2, Turns = 3 };

    Class kind = Once;
    std::int32_t turns = 0;  ///< Of Turns.
};
SSkillDuration ClassifySkillValue(const SSkillData& skill);
