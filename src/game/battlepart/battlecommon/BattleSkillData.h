// What a skill is and costs, beside the list in which it is chosen; and how somebody is, beside its commands.
#pragma once

#include "battlecommon/BattleChar.h"

/// `shift`: how far below its place the panel is.
HRESULT BattleDrawSkillDataFrame(std::int32_t shift);
/// For the character who would use it.
HRESULT BattleDrawSkillData(const CCharInfo& character, const SSkillData& skill, std::int32_t shift);
/// What weakens and strengthens it. Null for nobody.
HRESULT BattleDrawCharStates(const CCharInfo* character);
