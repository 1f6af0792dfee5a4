// Words for what a skill or an item does, and the banner of a skill that fails for lack of listeners.
#pragma once

#include "battlecommon/BattleTask.h"
#include "skillinfo/SkillInfo.h"

/// Without a target when a skill begins; with the target, and the guard that it uses, when the skill has its effect.
HRESULT TMake_BattleDrawEffectString(CTaskInfo& parent, std::int32_t side, const CSkillInfo& skill,
                                     const CBattleChar* target = nullptr, const CSkillInfo* guard = nullptr);
HRESULT TMake_BattleDrawFunble(CTaskInfo& parent);
