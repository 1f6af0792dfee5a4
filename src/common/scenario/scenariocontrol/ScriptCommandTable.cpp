#include "scenariocontrol/ScriptCommandTable.h"

#include "app/Log.h"
#include "scenariocontrol/ScenarioTask.h"

namespace {

constexpr std::uint16_t UnavailableCommand = 147;

}  // namespace

CScriptCommandTable::CScriptCommandTable() {
    for (std::uint16_t id = 0; id < ScriptCommandCount; ++id) {
        m_commands[id].id = id;
        m_commands[id].handler = id == UnavailableCommand ? nullptr : ScenarioNotImplementedHandler;
    }
}

bool CScriptCommandTable::Add(std::span<const ScriptCommand> family) {
    bool allNew = true;
    for (const ScriptCommand& command : family) {
        if (command.id >= ScriptCommandCount || command.id == UnavailableCommand || m_set[command.id]) {
            LogPrint(Here(), LogType::Error, u"script command %u can't be set", command.id);
            allNew = false;
            continue;
        }
        m_commands[command.id] = command;
        m_set[command.id] = true;
    }
    return allNew;
}

CScriptCommandTable& GetScriptCommandTable() {
    static CScriptCommandTable table;
    return table;
}
