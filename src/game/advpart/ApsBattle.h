// Commands that start a battle. Its result comes into "rv": 0 victory, 1 defeat, 2 draw. The many numbers are told by
// ApsBattle.cpp:
//
//     battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, "Rats", 0, nAudience, -1
//     battle-with-partner ..., 2, 1            # the same, then a ready-made character (-1 for none), with no place of
//                                              # its own: with 0 the whole party fights with its HP, with 1 those whose
//                                              # "flags" have 8 fight with its HP and skills
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsBattleCommands();
