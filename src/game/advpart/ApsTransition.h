// Commands that change the screen as a whole. A transition keeps the screen as it is and makes way for what the
// following commands put on the stage; a fade covers it with a colour and removes stage, text and sounds:
//
//     transition 0, 9, 12, 100, 1000       # layer, order, effect (ApsTransition.cpp lists them), soft edge, ms
//     transition-wait
//     fade-out 1000, 0                     # ms, whether to white
//     fade-white 1000, 0                   # ms, whether as light
//     fade-color 1000, 0x808080            # ms, colour
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsTransitionCommands();
