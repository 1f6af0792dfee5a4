#include "battlescripthandler/BattleCommands.h"

const BattleCommandTable& GetBattleCommandTable() {
    constexpr std::size_t commandCount = 182;
    static const BattleCommandTable table = [] {
        BattleCommandTable all(commandCount);
        for (const std::span<const BattleCommand> family :
             {BattleFlowCommands(), BattleCtrlCommands(), BattleTextCommands(), BattleAiCommands(),
              BattleBranchCommands(), BattleCharCommands()}) {
            all.Add(family);
        }
        return all;
    }();
    return table;
}
