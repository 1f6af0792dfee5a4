#include "BattleDrawEffectString.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleDrawEffectString(CTaskInfo& /*parent*/, std::int32_t /*side*/, const CSkillInfo& /*skill*/,
                                     const CBattleChar* /*target*/, const CSkillInfo* /*guard*/) {
    return S_OK;
}

HRESULT TMake_BattleDrawFunble(CTaskInfo& /*parent*/) {
    return S_OK;
}
