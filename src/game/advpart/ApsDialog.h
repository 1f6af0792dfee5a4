// Commands that wait for the player outside the story's text: dialogs, movies, a click. In their texts \n begins a new
// line:
//
//     click-wait 0                             # 1: whoever skips or reads automatically doesn't stop here
//     movie 1, 1                               # number, whether it can be skipped
//     ask "要出發嗎？", "是", "否"             # "rv" becomes 1 for the first button, else 0
//     ask-again "真的嗎？", "是", "否"         # the same for a question that the settings can switch off: then 0
//     message "找到鑰匙了。"
//     message-with 1, "%s：%d", "金幣", nGold  # how the lines stand (MessageLines), then a format and up to 32 values
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsDialogCommands();
