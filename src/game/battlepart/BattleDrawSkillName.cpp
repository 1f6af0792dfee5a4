#include "BattleDrawSkillName.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleDrawSkillName(CTaskInfo& /*parent*/, std::int32_t /*side*/, const CCharSkillData& /*skill*/,
                                  bool /*animate*/) {
    return S_OK;
}

void TCtrlChild_BattleSkillName_End(std::int32_t /*side*/, bool /*animate*/) {}

void TCtrlChild_BattleSkillName_Show(std::int32_t /*side*/, bool /*show*/) {}
