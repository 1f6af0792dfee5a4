// Text: the command behind the lines of a script, which the player reads in the message window, and everything that
// changes how they look and come.
//
//     face 2                          # beside the next text; 0 for none
//     font-change 1, 3, 2, 0xFFFF, 0x4040FF, 0xFF000000  # red; lines of speakers keep their speaker's colour
//     只有燈塔還亮著。
//     [薇塔 voice 400002] 「那我們一起去點亮它吧。」
//     text-hide
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsTextCommands();
std::span<const ScriptCommand> ApsTextWindowCommands();
std::span<const ScriptCommand> ApsTextStyleCommands();
