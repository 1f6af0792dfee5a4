// Panels of the command selection: what a skill is and costs, and what weakens or strengthens a character.
#pragma once

#include "battlecommon/BattleChar.h"

/// `shift`: how far below its place the panel is.
HRESULT BattleDrawSkillDataFrame(std::int32_t shift);
/// For the character who would use it.
HRESULT BattleDrawSkillData(const CCharInfo& character, const SSkillData& skill, std::int32_t shift);
/// What weakens and strengthens the character. For null, nothing does.
HRESULT BattleDrawCharStates(const CCharInfo* character);
