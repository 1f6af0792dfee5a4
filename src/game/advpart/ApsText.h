// The command behind the lines of text in a script: a page in the message window, with its speaker and his voice. The
// story goes on when the player has read it.
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsTextCommands();
