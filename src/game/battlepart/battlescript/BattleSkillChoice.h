// How a skill is chosen without the player. Candidates are the places of a character; those without a skill are null or
// empty. Choices count from 1, and 0 is none.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "charinfo/CharSkillData.h"

using SkillCandidates = std::span<const CCharSkillData* const>;

/// The places of the values above 0, from the largest to the smallest. The rest of the result is 0.
std::array<std::size_t, 5> BtlScriptRankFive(std::array<std::int16_t, 5> values);

/// When none of several candidates holds a skill, it is one more than there are.
std::int32_t BtlScriptChooseStrongest(SkillCandidates candidates);
/// The attack that uses up the largest group of listeners; -1 for none. It counts from 0.
std::int32_t BtlScriptChooseByAudience(const CCharSkillData::Shares& shares, SkillCandidates candidates);
/// The computer's choice: often by the audience, now and then any.
std::int32_t BtlScriptAiChooseSkill(const CCharSkillData::Shares& shares, SkillCandidates candidates);
