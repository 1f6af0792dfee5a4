// Branches that leave it to chance where they lead. Each entry has its own chance in percent, and the first one that
// wins is taken. When none does, all are drawn again:
//
//     chance jump 70, strike, 100, wait                            # waits in 30 % of all cases
//     chance-if nKinds, jump 50, 0x3, guard, 50, 0x1C, heal        # only where the mask has a bit of nKinds
//     match nCharacter, jump 0, 1, greet-alicia, 2, greet-veta     # the 0 means nothing
#include <algorithm>

#include "app/XorShiftRand.h"
#include "battlescripthandler/BattleCommands.h"

namespace {

/// Each entry draws a random number, also behind the one that wins: how many are drawn decides what later ones will be.
template <typename Entry, typename CanWin, typename Wins>
HRESULT Draw(BattleCall& call, const std::vector<Entry>& entries, const ScriptForm& form, CanWin canWin, Wins wins) {
    if (std::ranges::none_of(entries, canWin)) {
        return call.Next();
    }
    const Entry* chosen = nullptr;
    while (!chosen) {
        for (const Entry& entry : entries) {
            const auto percent = static_cast<std::int32_t>(XorShiftRand() % 100);
            chosen = !chosen && canWin(entry) && wins(entry, percent) ? &entry : chosen;
        }
    }
    return call.GoTo(chosen->place, form);
}

struct SChance {
    std::int32_t chance;
    ScriptPlace place;
};
HRESULT ByChance(BattleCall& call, const ScriptForm& form,
                 const ScriptGroups<SChance, std::int32_t, ScriptPlace>& chances) {
    return Draw(
        call, chances.entries, form, [](const SChance& entry) { return entry.chance > 0; },
        [](const SChance& entry, std::int32_t percent) { return percent < entry.chance; });
}

struct SMaskedChance {
    std::int32_t chance, mask;
    ScriptPlace place;
};
HRESULT ByMaskedChance(BattleCall& call, std::int32_t value, const ScriptForm& form,
                       const ScriptGroups<SMaskedChance, std::int32_t, std::int32_t, ScriptPlace>& chances) {
    return Draw(
        call, chances.entries, form,
        [value](const SMaskedChance& entry) { return entry.chance > 0 && (entry.mask & value) != 0; },
        [](const SMaskedChance& entry, std::int32_t percent) { return percent < entry.chance; });
}

struct SKey {
    std::int32_t key;
    ScriptPlace place;
};
HRESULT ByKey(BattleCall& call, std::int32_t value, const ScriptForm& form, std::int32_t /*unused*/,
              const ScriptGroups<SKey, std::int32_t, ScriptPlace>& keys) {
    return Draw(
        call, keys.entries, form, [value](const SKey& entry) { return entry.key == value; },
        [](const SKey& /*entry*/, std::int32_t /*percent*/) { return true; });
}

constexpr BattleCommand Commands[] = {
    Command<ByChance>(79, "chance"), Command<ByChance>(80),       Command<ByMaskedChance>(81, "chance-if"),
    Command<ByMaskedChance>(82),     Command<ByKey>(83, "match"), Command<ByKey>(84),
};

}  // namespace

std::span<const BattleCommand> BattleBranchCommands() {
    return Commands;
}
