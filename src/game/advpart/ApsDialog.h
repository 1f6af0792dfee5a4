#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Commands that stop the story for a question or a movie.
std::span<const ScriptCommand> ApsDialogCommands();
