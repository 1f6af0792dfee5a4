// Commands for the objects of the stage. A script addresses them by a type (1 background, 2 bust-up, 3 filter, 4
// environment) and a number within it, from 1 on. Number 0 means all of the type, but not for object-create and the
// commands with a motion:
//
//     object-create 1, 1, 1, 0, 0, 0, 800, 600, 0, 255, 0xFFFFFF, 1    # type, number, layer (numbered like the types),
//                                                                      # order, x, y, w, h, blend, opacity, colour,
//                                                                      # visible
//     object-image 1, 1, 1, 1, 0                                       # ... bank (1 backgrounds, 2 bust-ups), picture
//     object-image-wait 1, 1, 1                                        #     from 1 on, part
//     object-move 2, 1, 1, 500, 0, 300, 0                              # ... motion 1 to 10, ms, relative, x, y
//     object-fade 2, 1, 2, 500, 0, 0                                   # ... motion 1 to 10, ms, relative, opacity
//     object-motion-wait 2, 1, 1, 1                                    # ... motion, whether the player may skip it
//     object-delete 2, 1
//
// A motion lasts 32,767 ms at most.
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ObjectCommands();
/// Those that move and fade objects gradually.
std::span<const ScriptCommand> ObjectMotionCommands();
