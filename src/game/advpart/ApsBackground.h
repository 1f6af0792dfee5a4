#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Commands for backgrounds.
std::span<const ScriptCommand> ApsBackgroundCommands();
