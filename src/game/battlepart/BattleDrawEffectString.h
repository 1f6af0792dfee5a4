// Words for what a skill or an item does, and the banner of one that fails.
#pragma once

#include "battlecommon/BattleTask.h"
#include "skillinfo/SkillInfo.h"

/// Without a target only what the skill itself says.
HRESULT TMake_BattleDrawEffectString(CTaskInfo& parent, std::int32_t side, const CSkillInfo& skill,
                                     const CBattleChar* target = nullptr, const CSkillInfo* guard = nullptr);
HRESULT TMake_BattleDrawFunble(CTaskInfo& parent);
