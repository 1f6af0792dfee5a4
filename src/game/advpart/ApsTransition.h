#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Commands for transitions and fades.
std::span<const ScriptCommand> ApsTransitionCommands();
