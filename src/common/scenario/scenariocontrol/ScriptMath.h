#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Assignment, arithmetic, bits and random numbers.
std::span<const ScriptCommand> ScriptMathCommands();
