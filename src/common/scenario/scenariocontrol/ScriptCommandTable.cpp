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
                           u"使用了無效或禁止使用的指令。\n強制結束應用程式。\ninfo : %s, 0x%08x\n", u"unknown",
                           access.cursor.GetOffset());
    return LogFail(E_FAIL);
}
