#include "battlescript/BattleScript.h"

// Battles have no scripts yet: every label is one that is missing.

HRESULT CBattleScript::Load(std::u16string_view /*name*/) {
    return S_OK;
}

void CBattleScript::Release() {}

HRESULT CBattleScript::Run(CTaskInfo& /*task*/, CWork_Battle& /*work*/, std::u16string_view /*label*/) {
    return S_OK;
}
