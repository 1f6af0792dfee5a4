// Commands that tell a script how the game stands. The answer comes into a variable:
//
//     get-difficulty nLevel                    # 0 to 2
//     get-item-count nPotions, "Potion"        # of the first stack in bag or storage, worn or not
//     get-clear-flag nSeen, 1                  # 1 once the player has reached this ending, in whichever game
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsStateCommands();
