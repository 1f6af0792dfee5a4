// The one table of commands for the scripts of the story, the dungeon and the field map. The start room fills it from
// the lists of all families; commands whose family does not exist yet say so to the player and are passed over.
#pragma once

#include <array>
#include <span>

#include "scenariocontrol/ScriptCommand.h"

inline constexpr std::size_t ScriptCommandCount = 446;

class CScriptCommandTable {
public:
    CScriptCommandTable();

    /// False, with a line in the log, when an id lies outside the table or has its handler already.
    bool Add(std::span<const ScriptCommand> family);

    /// Null for an id that must not be used.
    ScriptHandler GetHandler(std::uint16_t id) const { return m_commands[id].handler; }
    bool Has(std::uint16_t id) const { return m_set[id]; }
    /// In the order of their ids.
    std::span<const ScriptCommand> Commands() const { return m_commands; }

private:
    std::array<ScriptCommand, ScriptCommandCount> m_commands;
    std::array<bool, ScriptCommandCount> m_set{};
};

CScriptCommandTable& GetScriptCommandTable();
