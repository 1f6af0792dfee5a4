// The families of commands for scripts of battles.
#pragma once

#include "battlescript/BattleCall.h"

std::span<const BattleCommand> BattleFlowCommands();
std::span<const BattleCommand> BattleCtrlCommands();
std::span<const BattleCommand> BattleTextCommands();
std::span<const BattleCommand> BattleAiCommands();
std::span<const BattleCommand> BattleBranchCommands();
std::span<const BattleCommand> BattleCharCommands();
