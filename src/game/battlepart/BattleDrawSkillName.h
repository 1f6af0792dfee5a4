// The name of the skill that a side uses.
#pragma once

#include "battlecommon/BattleTask.h"

class CCharSkillData;

HRESULT TMake_BattleDrawSkillName(CTaskInfo& parent, std::int32_t side, const CCharSkillData& skill, bool animate);
void TCtrlChild_BattleSkillName_End(std::int32_t side, bool animate);
void TCtrlChild_BattleSkillName_Show(std::int32_t side, bool show);
