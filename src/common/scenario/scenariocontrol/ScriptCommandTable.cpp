#include "scenariocontrol/ScriptCommandTable.h"

#include "MsgBox.h"
#include "scenariocontrol/ScenarioTask.h"

namespace {
constexpr std::size_t CommandCount = 446;
}

CScriptCommandTable::CScriptCommandTable() : CScriptTable(CommandCount, ScenarioNotImplementedHandler) {}

CScriptCommandTable& GetScriptCommandTable() {
    static CScriptCommandTable table;
    return table;
}

HRESULT ScriptFailAtInvalidCommand(const CParamAccess3& access) {
    SendMsgBoxToMainWindow(Here(), MB_ICONSTOP,
                           u"無効な、または利用禁止されているコマンドが使用されました。\n"
                           u"アプリケーションを強制終了します。\ninfo : %s, 0x%08x\n",
                           u"unknown", access.cursor.GetOffset());
    return LogFail(E_FAIL);
}
