#include "BattleCharScript.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_CharScript(CTaskInfo& /*parent*/, CBattleChar& /*character*/, std::u16string_view /*label*/) {
    return S_OK;
}

bool TCtrlChild_CharScript_IsDone() {
    return true;
}
