// Commands for music, effects and voices. Times are milliseconds, up to 30000; volumes go from 0 to 256:
//
//     music 1, 2000, 256             # number, fade-in, volume; it goes on until it is stopped
//     music-stop 1, 2000             # number 0: all
//     sound 31, 0, 256, 0            # number, fade-in, volume, whether it repeats
//     sound-wait                     # until no effect plays
//     voice 100001
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsSoundCommands();
