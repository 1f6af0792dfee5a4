// Commands for the flow of the story around the text.
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

/// What saves and extras know of the story, and what the settings say.
std::span<const ScriptCommand> ApsGeneralCommands();
/// Recovery points, and the ends of a story:
///
///     recovery-point "harbour"       # a label of this script, from which a changed script goes on
///     retry-point "gate"             # before something that can be lost ...
///     retry                          # ... and back there
std::span<const ScriptCommand> ApsGeneralFlowCommands();
/// Skills, abilities and items that the story gives and takes.
std::span<const ScriptCommand> ApsGeneralPartyCommands();
/// Dungeon, field map, shops, menus and the staff roll.
std::span<const ScriptCommand> ApsGeneralPartCommands();
