// Commands for the 3D background. There is one at most, and nothing draws its scene:
//
//     space 2, 0, "harbour", 1       # type of the objects among which it is drawn, 0 for backgrounds; order; name;
//                                    # the last number does nothing
//     space-animation "evening", 0   # whether it repeats
//     space-visible 1
//     space-animation-wait 1         # whether the player can skip it
//     space-delete
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsObject3DCommands();
