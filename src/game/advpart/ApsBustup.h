#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Commands for figures and faces on the stage.
std::span<const ScriptCommand> ApsBustupCommands();
