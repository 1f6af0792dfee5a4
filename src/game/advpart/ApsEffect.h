#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Commands for effects over the whole screen.
std::span<const ScriptCommand> ApsEffectCommands();
