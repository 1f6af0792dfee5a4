// How a skill is chosen without the player. Candidates are the places of a character; those without a skill are null or
// empty. Choices count from 1, and 0 is none.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "charinfo/CharSkillData.h"

using SkillCandidates = std::span<const CCharSkillData* const>;

/// The places of the values, from the largest to the smallest. What isn't above 0 has no order: its places are those of
/// the first value left.
std::array<std::size_t, 5> BtlScriptRankFive(std::array<std::int16_t, 5> values);

/// Without any candidate it is one more than there are.
std::int32_t BtlScriptChooseStrongest(SkillCandidates candidates);
/// The attack that uses up the largest group of listeners; -1 for none. It counts from 0.
std::int32_t BtlScriptChooseByAudience(const CCharSkillData::Shares& shares, SkillCandidates candidates);
/// The computer's choice: often by the audience, now and then any.
std::int32_t BtlScriptAiChooseSkill(const CCharSkillData::Shares& shares, SkillCandidates candidates);
