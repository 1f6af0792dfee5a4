// Commands by which stories ask about the dungeon, steer its quests, and speak while the party is in it.
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> DungeonCommands();
