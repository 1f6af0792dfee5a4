#include "BattleResult.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleResult(CTaskInfo& /*parent*/, CBattleParam& /*param*/) {
    return S_OK;
}
