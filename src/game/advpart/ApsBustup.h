// Commands for bust-ups, the large figures of the story. There are up to 100. They and their pictures count from 1:
//
//     figures 500, 1, 1, 3, 1, 230, 600    # cross-fade in ms (0: at once), then up to ten times: what to do, number,
//                                          # picture, order, x, y. 0 removes the figure, 1 shows it, and 5 shows it
//                                          # with the colours, opacity and modules that it has
//     figures-clear 500                    # all of them
//     figure-origin 2, 1                   # object type and number: the picture's own origin lies on its position
//     figures-align 1, 2                   # 0 left, 1 centre, 2 right; 0 top, 1 middle, 2 bottom. Saves
//                                          # keep it, but nothing uses it
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsBustupCommands();
