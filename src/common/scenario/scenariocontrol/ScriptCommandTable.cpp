#include "scenariocontrol/ScriptCommandTable.h"

#include "scenariocontrol/ScenarioTask.h"

namespace {
constexpr std::size_t CommandCount = 446;
}

CScriptCommandTable::CScriptCommandTable() : CScriptTable(CommandCount, ScenarioNotImplementedHandler) {}

CScriptCommandTable& GetScriptCommandTable() {
    static CScriptCommandTable table;
    return table;
}
