// Commands for the theater: a scene on a 3D stage, which a script with commands of its own directs
// (theater/AdvTheaterCommands.cpp). The story waits for it at anchors, and tells the rest itself:
//
//     theater-open
//     theater-play 0, "pier"         # the script begins
//     theater-anchor 0, 1            # until it comes to its anchor 1, with 0 to any anchor, or to its end
//     ...
//     theater-anchor 0, 2
//     theater-close
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsTheaterCommands();
