#include "battlescripthandler/BattleCommands.h"

std::span<const BattleCommand> BattleTextCommands() {
    return {};
}
