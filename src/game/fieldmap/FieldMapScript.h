#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// What scripts prepare for the map, and change on it while it is open.
std::span<const ScriptCommand> FieldMapCommands();
