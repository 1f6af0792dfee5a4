#pragma once

#include "scenariocontrol/ScriptCommandTable.h"

/// Puts the commands of all rooms into the table. False when two want the same id.
bool AddScriptCommands(CScriptCommandTable& table);
