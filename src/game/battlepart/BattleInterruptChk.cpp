#include "BattleInterruptChk.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleInterruptChkTask(CTaskInfo& /*parent*/, ReactionKind /*window*/) {
    return S_OK;
}
