#include "TableNames.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <set>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "NeededNames.h"
#include "TableRows.h"
#include "TableText.h"
#include "Tables.h"

namespace fs = std::filesystem;

namespace {

using namespace NameKinds;

/// A column that names the records of others.
struct Reference {
    std::string_view table, column;
    const NameKind& kind;
};
constexpr Reference References[] = {
    {"characters", "growth", Growth},
    {"characters", "weaponsByLevel", WeaponsByLevel},
    {"characters", "weaponsByAbility", WeaponsByAbility},
    {"characters", "script", BattleScript},
    {"presets", "character", Character},
    {"presets", "skills", SkillAndLevel},
    {"presets", "battleItems", SkillAndLevel},
    {"presets", "specialSkills", SkillAndLevel},
    {"abilityTree", "ability", Ability},
    {"abilityTree", "needs", AbilityAndLevel},
    {"abilityTexts", "key", Ability},
    {"randomSkills", "mainAbility", MainAbility},
    {"randomSkills", "subAbilities", SubAbility},
    {"items", "skill", KnownSkill},
    {"weaponsByLevel", "item", Item},
    {"weaponsByAbility", "item", Item},
    {"enemyGroups", "name", EnemyParty},
    {"enemyGroups", "levels", EnemyLevels},
    {"enemyGroups", "script", BattleAi},
    {"enemyGroups", "skillDrops", FoundSkill},
    {"enemyGroups", "skillDrops2", FoundSkill},
    {"enemyGroups", "itemDrops", Item},
    {"enemyGroups", "itemDrops2", Item},
    {"enemyParties", "party", EnemyGroup},
    {"enemyParties", "character", FightingCharacter},
    {"enemyParties", "skills", SkillAndLevel},
    {"enemyParties", "battleItems", SkillAndLevel},
    {"enemyParties", "specialSkills", SkillAndLevel},
    {"dungeonTreasures", "entries", Item},
    {"quests", "targets", Enemy},
    {"quests", "deliveries", Item},
    {"quests", "rewardSkills", FoundSkill},
    {"quests", "rewardItems", Item},
    {"shopGoods", "name", Goods},
};

/// Columns that no two records have in common, in all tables of the kind.
constexpr std::pair<std::string_view, std::string_view> UniqueColumns[] = {
    {"characters", "key"}, {"characters", "number"}, {"items", "id"},   {"items", "name"},
    {"skills", "key"},     {"skills", "id"},         {"presets", "id"},
};

/// The parts of a list like "Long Name 3 60, Other 1".
std::vector<std::string_view> ListEntries(std::string_view value) {
    std::vector<std::string_view> entries;
    while (!value.empty()) {
        const std::string_view entry = value.substr(0, value.find(','));
        value.remove_prefix(std::min(entry.size() + 1, value.size()));
        entries.push_back(Trim(entry));
    }
    return entries;
}

/// "Long Name 3" of "Long Name 3 60". Without a number at its end, it stays as it is.
std::string_view WithoutNumber(std::string_view entry) {
    const std::size_t blank = entry.find_last_of(' ');
    const bool hasNumber = blank != entry.npos && entry.find_first_not_of("-0123456789", blank + 1) == entry.npos;
    return entry.substr(0, hasNumber ? blank : entry.npos);
}

/// The name in an entry, without the numbers behind it. Names can end in numbers, too: it cuts off one after the other
/// until the rest is known. Where a level belongs to the name, nothing is cut off.
std::string FindName(const NameKind& kind, std::string_view entry, const KnownNames& known) {
    const bool hasLevel = &kind == &SkillAndLevel || &kind == &AbilityAndLevel;
    while (!hasLevel && !known.Has(kind, std::string(entry)) && WithoutNumber(entry) != entry) {
        entry = WithoutNumber(entry);
    }
    return std::string(entry);
}

void CheckField(const Reference& reference, const TextRecord::Field& field, const KnownNames& known) {
    const bool isForFights = reference.column == "script" || &reference.kind == &FightingCharacter;
    if (known.Has(reference.kind, field.value) || (isForFights && !known.HasAny(Fight))) {
        return;
    }
    for (const std::string_view entry : ListEntries(field.value)) {
        const std::string name = FindName(reference.kind, entry, known);
        if (name != "none" || reference.table == "characters") {  // there "none" is a name like any other
            AtSourceLine(field.line, [&] { known.Check(reference.kind, name); });
        }
    }
}

/// Where each thing stands of which there is only one: by kind, column and value.
using UniqueThings = std::map<std::tuple<std::string, std::string, std::string>, std::string>;

void CheckUnique(UniqueThings& things, const UniqueThings::key_type& thing, const std::string& file, std::size_t line) {
    const auto [other, isFirst] = things.try_emplace(thing, file + ':' + std::to_string(line));
    if (!isFirst) {
        throw SourceMistake(line,
                            other->second + " has the " + std::get<1>(thing) + " " + std::get<2>(thing) + ", too");
    }
}

void CheckTable(const TextTable& table, const std::string& file, const KnownNames& known, UniqueThings& things) {
    CheckTableIsNeeded(table);
    for (const std::string& name : ExpandNames(table.name)) {
        CheckUnique(things, {"", "table", name}, file, table.line);
    }
    for (const TextRecord& record : table.records) {
        for (const TextRecord::Field& field : record.fields) {
            const std::pair<std::string_view, std::string_view> column(table.kind, field.column);
            if (std::ranges::find(UniqueColumns, column) != std::end(UniqueColumns)) {
                CheckUnique(things, {table.kind, field.column, field.value}, file, field.line);
            }
            const auto reference = std::ranges::find_if(References, [&](const Reference& row) {
                return row.table == table.kind && row.column == field.column;
            });
            if (reference != std::end(References)) {
                CheckField(*reference, field, known);
            }
        }
    }
    CheckTableRows(table, known);
}

std::set<std::string> ListValues(const TextTable& table, std::string_view column) {
    std::set<std::string> values;
    for (const TextRecord& record : table.records) {
        const auto field = std::ranges::find(record.fields, column, &TextRecord::Field::column);
        if (field != record.fields.end()) {
            values.insert(field->value);
        }
    }
    return values;
}

/// Battles of the story look for their enemies in the tables of the game's difficulty.
void CheckDifficulties(std::span<const TextTable> tables) {
    constexpr std::pair<std::string_view, std::string_view> Columns[] = {
        {"ADVApp0", "name"}, {"ADVAppLV", "name"}, {"ADVPList", "party"}};
    for (const auto& [name, column] : Columns) {
        const auto isOne = [name](const TextTable& table) { return table.name.starts_with(name); };
        std::set<std::string> all;
        for (const TextTable& table : tables | std::views::filter(isOne)) {
            all.merge(ListValues(table, column));
        }
        for (const TextTable& table : tables | std::views::filter(isOne)) {
            const std::set<std::string> own = ListValues(table, column);
            if (const auto missing = std::ranges::mismatch(all, own).in1; missing != all.end()) {
                throw SourceMistake(table.line, "\"" + *missing + "\" is missing here; another difficulty has it");
            }
        }
    }
}

}  // namespace

void CheckTableNames(std::span<const fs::path> folders, const KnownNames& known) {
    UniqueThings things;
    for (const fs::path& folder : folders) {
        for (const fs::path& file : ListSources(folder)) {
            MakeFromSource(file, [&](std::string_view text) {
                const std::vector<TextTable> tables = ParseTableText(text);
                for (const TextTable& table : tables) {
                    CheckTable(table, file.filename().string(), known, things);
                }
                CheckDifficulties(tables);
            });
        }
    }
}
