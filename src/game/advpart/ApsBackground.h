// Commands for backgrounds. Pictures count from 1, backgrounds from 1 to 10:
//
//     background 0, 3, 0                   # mode, picture, whether the script goes on while it loads; in place of all
//     background-set 2, 1, 5, 4, 1, 0      # number, layer, order, picture (0: none), whether the extras then have it,
//                                          # whether the script goes on while it loads
//     background-color 1, 1, 0, 0x000000   # number (0 deletes all), layer, order, colour
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsBackgroundCommands();
