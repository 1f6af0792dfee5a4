#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Commands for the theater.
std::span<const ScriptCommand> ApsTheaterCommands();
