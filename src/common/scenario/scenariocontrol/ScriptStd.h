#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// Jumps, calls, branches and waits.
std::span<const ScriptCommand> ScriptStdCommands();
/// Ids without a command: they do nothing.
std::span<const ScriptCommand> ScriptUnusedCommands();

/// The handler for ids that no script may use: the command fails.
HRESULT ScriptRefuse(ScriptCall& call);
