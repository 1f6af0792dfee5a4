#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Commands for the flow of the story around the text.
std::span<const ScriptCommand> ApsGeneralCommands();
