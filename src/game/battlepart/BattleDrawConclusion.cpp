#include "BattleDrawConclusion.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleDrawConclusion(CTaskInfo& /*parent*/, CBattleChar& /*character*/) {
    return S_OK;
}
