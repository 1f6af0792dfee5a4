#include "TableRows.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>

#include "AbilityArt.h"
#include "DungeonFloors.h"
#include "DungeonTables.h"
#include "Tables.h"
#include "charinfo/CharDefine.h"
#include "partylist/PartyTables.h"
#include "skillinfo/AbilityTree.h"
#include "text/Format.h"
#include "text/Text.h"

namespace {

using namespace NameKinds;

void Want(bool isSo, const std::string& what) {
    if (!isSo) {
        throw std::runtime_error(what);
    }
}

/// There must be room for the icons of all abilities. Rows without a name belong to the ability above.
void CheckTree(const TextTable& table, const KnownNames& /*known*/) {
    constexpr std::size_t Room = StatusMenuArt::Abilities::IconCount;
    std::set<std::u16string> abilities{u""};
    ForEachRecord<SAbilityTreeDataElement>(table, [&abilities](const SAbilityTreeDataElement& row) {
        abilities.emplace(row.abilityName);
        Want(abilities.size() <= 1 + Room, "a tree has room for " + std::to_string(Room) + " abilities");
    });
}

void CheckCharacters(const TextTable& table, const KnownNames& known) {
    ForEachRecord<SCharDefineData>(
        table, [&known](const SCharDefineData& character) { known.Check(Growth, ToUtf8(character.growthName)); });
}

void CheckParties(const TextTable& table, const KnownNames& /*known*/) {
    constexpr std::size_t Members = std::tuple_size_v<decltype(SParty::members)>;
    const std::string wanted = "a party has four rows, and the first of them has its name";
    std::size_t row = 0;
    bool hasAnybody = false;
    ForEachRecord<SPartyElement>(table, [&](const SPartyElement& member) {
        const bool isFirst = row++ % Members == 0;
        Want(member.partyName.empty() != isFirst, wanted);
        hasAnybody = (hasAnybody && !isFirst) || member.charName != u"none";
        Want(hasAnybody || row % Members != 0, "nobody is in this party");
    });
    if (row % Members != 0) {
        throw SourceMistake(table.records.back().line, wanted);
    }
}

void CheckFloors(const TextTable& table, const KnownNames& known) {
    std::int32_t number = 0;
    ForEachRecord<SEnemyDungeonTable>(table, [&](const SEnemyDungeonTable& floor) {
        if (IsBossFloor(++number)) {
            return;  // it is drawn by hand
        }
        for (const std::int32_t id : floor.contents) {  // one of the five is drawn
            Want(id != 0, "a floor has five \"contents\"");
            known.Check(RandomFloor, std::to_string(id));
        }
    });
}

/// Each row that can be drawn has a map.
void CheckExtraMaps(const TextTable& table, const KnownNames& known) {
    int map = 73;  // those before it are the guardians'
    ForEachRecord<SDungeonRandumMapChoiceTable>(table, [&](const SDungeonRandumMapChoiceTable& row) {
        const std::string name = ToUtf8(Format(u"DUNGEON_MAP_%03d", map++));
        if (known.HasAny(DungeonVisit) && std::ranges::max(row.weights) > 0) {
            known.Check(Floor, name);
        }
    });
}

constexpr struct {
    std::string_view table;
    void (*check)(const TextTable&, const KnownNames&);
} Checks[] = {
    {"abilityTree", CheckTree},     {"characters", CheckCharacters},      {"enemyParties", CheckParties},
    {"dungeonFloors", CheckFloors}, {"dungeonExtraMaps", CheckExtraMaps},
};

}  // namespace

void CheckTableRows(const TextTable& table, const KnownNames& known) {
    for (const auto& [kind, check] : Checks) {
        if (kind == table.kind) {
            check(table, known);
        }
    }
}
