#include "TableNames.h"

#include <algorithm>
#include <ranges>
#include <set>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "TableText.h"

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
    {"presets", "skills", Skill},
    {"presets", "battleItems", Skill},
    {"presets", "specialSkills", Skill},
    {"abilityTree", "ability", Ability},
    {"abilityTree", "needs", Ability},
    {"abilityTexts", "key", Ability},
    {"randomSkills", "mainAbility", MainAbility},
    {"randomSkills", "subAbilities", SubAbility},
    {"items", "skill", KnownSkill},
    {"weaponsByLevel", "item", Item},
    {"weaponsByAbility", "item", Item},
    {"enemyGroups", "levels", EnemyLevels},
    {"enemyGroups", "skillDrops", FoundSkill},
    {"enemyGroups", "skillDrops2", FoundSkill},
    {"enemyGroups", "itemDrops", Item},
    {"enemyGroups", "itemDrops2", Item},
    {"enemyParties", "party", EnemyGroup},
    {"enemyParties", "character", Character},
    {"enemyParties", "skills", Skill},
    {"enemyParties", "battleItems", Skill},
    {"enemyParties", "specialSkills", Skill},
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

/// Of "Long Name 3 60, Other 1": numbers stand behind a name.
std::vector<std::string> ListNames(std::string_view value) {
    std::vector<std::string> names;
    while (!value.empty()) {
        std::string_view name = value.substr(0, value.find(','));
        value.remove_prefix(std::min(name.size() + 1, value.size()));
        name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
        for (std::size_t blank = name.rfind(' ');
             blank != name.npos && name.find_first_not_of("-0123456789", blank + 1) == name.npos;
             blank = name.rfind(' ')) {
            name = name.substr(0, blank);
        }
        names.emplace_back(name);
    }
    return names;
}

void CheckField(const Reference& reference, const TextRecord::Field& field, const KnownNames& known) {
    for (const std::string& name : ListNames(field.value)) {
        if (name != "none") {
            ReadSourceLine(field.line, [&] { known.Check(reference.kind, name); });
        }
    }
}

/// What is written so far in columns where nothing stands twice.
using UsedValues = std::set<std::tuple<std::string, std::string, std::string>>;

void CheckUnique(const std::string& table, const TextRecord::Field& field, UsedValues& used) {
    const std::pair<std::string_view, std::string_view> column(table, field.column);
    const bool isUnique = std::ranges::find(UniqueColumns, column) != std::end(UniqueColumns);
    if (isUnique && !used.emplace(table, field.column, field.value).second) {
        throw SourceMistake(field.line, "others of the " + table + " have the " + field.column + " " + field.value);
    }
}

void CheckTable(const TextTable& table, const KnownNames& known, UsedValues& used) {
    for (const TextRecord& record : table.records) {
        for (const TextRecord::Field& field : record.fields) {
            CheckUnique(table.kind, field, used);
            const auto reference = std::ranges::find_if(References, [&](const Reference& row) {
                return row.table == table.kind && row.column == field.column;
            });
            if (reference != std::end(References)) {
                CheckField(*reference, field, known);
            }
        }
    }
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
    UsedValues used;
    for (const fs::path& folder : folders) {
        for (const fs::path& file : ListSources(folder)) {
            MakeFromSource(file, [&](std::string_view text) {
                const std::vector<TextTable> tables = ParseTableText(text);
                for (const TextTable& table : tables) {
                    CheckTable(table, known, used);
                }
                CheckDifficulties(tables);
            });
        }
    }
}
