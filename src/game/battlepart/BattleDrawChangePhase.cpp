#include "BattleDrawChangePhase.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleDrawChangePhase(CTaskInfo& /*parent*/, std::int32_t /*kind*/) {
    return S_OK;
}
