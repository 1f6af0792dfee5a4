// Commands that tell a script how the game stands. The answer comes into a variable:
//
//     difficulty nLevel                        # 0 to 3
//     item-count nPotions, "Potion"            # of the first stack in bag or storage
//     clear-flag nSeen, 3                      # 1 once the player has reached this ending, in whichever game
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsStateCommands();
