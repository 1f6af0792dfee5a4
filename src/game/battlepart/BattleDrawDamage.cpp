#include "BattleDrawDamage.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_DrawDamage(CTaskInfo& /*parent*/, BattleSlot /*slot*/, std::int32_t /*kind*/, POINT /*position*/,
                         std::int32_t /*value*/, std::int32_t /*side*/, std::int32_t /*place*/) {
    return S_OK;
}

bool TCtrlChild_BattleDamage_IsDone(BattleSlot /*slot*/) {
    return true;
}
