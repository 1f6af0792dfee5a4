#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Commands for the party and its characters.
std::span<const ScriptCommand> ApsCharacterCommands();
