#include "BattleMenuCommandSelect.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleMenuCommandSelect(CTaskInfo& /*parent*/, TaskSlot& /*slot*/, std::int32_t /*side*/,
                                      std::int32_t& /*result*/) {
    return S_OK;
}

HRESULT TCtrlChild_BattleMenuCommandSelect_NextProcess(CTaskInfo* /*task*/, bool /*end*/) {
    return S_OK;
}

bool TCtrlChild_BattleMenuCommandSelect_IsClosed(CTaskInfo* /*task*/) {
    return true;
}
