#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Commands for the 3D background.
std::span<const ScriptCommand> ApsObject3DCommands();
