#pragma once

#include "scenariocontrol/ScriptCommandTable.h"

/// Fills the table anew with the commands of all rooms. False when two want the same id, or an id is too high.
bool FillScriptCommandTable(CScriptCommandTable& table);
