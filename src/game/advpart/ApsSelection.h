// The commands that let the player choose. "rv" becomes the choice's place among those that are shown, from 1 on:
//
//     choose "去燈塔", "留在港口"
//     choose-if "去燈塔", 0, "留在港口", nTired     # 0 can be chosen, 1 is only shown, 2 is hidden
//     if rv == 2 jump stay
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsSelectionCommands();
