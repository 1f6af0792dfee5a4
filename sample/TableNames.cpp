#include "TableNames.h"

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "TableText.h"
#include "Tables.h"

namespace fs = std::filesystem;

namespace {

/// A column whose records others name. The files of tables have names, too.
struct Origin {
    std::string_view table, column;
};
constexpr std::string_view FileName = "";

constexpr Origin Items[] = {{"items", "name"}};
constexpr Origin FoundSkills[] = {{"randomSkills", "key"}};
constexpr Origin Goods[] = {{"items", "name"}, {"randomSkills", "key"}};
constexpr Origin Skills[] = {{"skills", "key"}, {"randomSkills", "key"}};
constexpr Origin KnownSkills[] = {{"skills", "key"}};
constexpr Origin MainAbilities[] = {{"abilities", "key"}};
constexpr Origin SubAbilities[] = {{"subAbilities", "key"}};
constexpr Origin Abilities[] = {{"abilities", "key"}, {"subAbilities", "key"}};
constexpr Origin Characters[] = {{"characters", "key"}};
constexpr Origin CharacterNames[] = {{"characters", "name"}};
constexpr Origin Growth[] = {{"growth", FileName}};
constexpr Origin WeaponsByLevel[] = {{"weaponsByLevel", FileName}};
constexpr Origin WeaponsByAbility[] = {{"weaponsByAbility", FileName}};
constexpr Origin EnemyGroups[] = {{"enemyGroups", "name"}};
constexpr Origin EnemyLevels[] = {{"enemyLevels", "name"}};

/// A column that names the records of others.
struct Reference {
    std::string_view table, column;
    std::string_view what;
    std::span<const Origin> origins;
};
constexpr Reference References[] = {
    {"characters", "growth", "growth", Growth},
    {"characters", "weaponsByLevel", "table of weapons", WeaponsByLevel},
    {"characters", "weaponsByAbility", "table of weapons", WeaponsByAbility},
    {"presets", "character", "character", Characters},
    {"presets", "skills", "skill", Skills},
    {"presets", "battleItems", "skill", Skills},
    {"presets", "specialSkills", "skill", Skills},
    {"abilityTree", "ability", "ability", Abilities},
    {"abilityTree", "needs", "ability", Abilities},
    {"abilityTexts", "key", "ability", Abilities},
    {"randomSkills", "mainAbility", "ability", MainAbilities},
    {"randomSkills", "subAbilities", "ability", SubAbilities},
    {"items", "skill", "skill", KnownSkills},
    {"weaponsByLevel", "item", "item", Items},
    {"weaponsByAbility", "item", "item", Items},
    {"enemyGroups", "levels", "list of levels", EnemyLevels},
    {"enemyGroups", "skillDrops", "skill", FoundSkills},
    {"enemyGroups", "skillDrops2", "skill", FoundSkills},
    {"enemyGroups", "itemDrops", "item", Items},
    {"enemyGroups", "itemDrops2", "item", Items},
    {"enemyParties", "party", "group", EnemyGroups},
    {"enemyParties", "character", "character", Characters},
    {"enemyParties", "skills", "skill", Skills},
    {"enemyParties", "battleItems", "skill", Skills},
    {"enemyParties", "specialSkills", "skill", Skills},
    {"dungeonTreasures", "entries", "item", Items},
    {"quests", "targets", "enemy", CharacterNames},
    {"quests", "deliveries", "item", Items},
    {"quests", "rewardSkills", "skill", FoundSkills},
    {"quests", "rewardItems", "item", Items},
    {"shopGoods", "name", "item or skill", Goods},
};

using Names = std::map<std::pair<std::string_view, std::string_view>, std::set<std::string>>;

void AddNames(const TextTable& table, Names& names) {
    for (const std::string& file : ExpandNames(table.name)) {
        names[{table.kind, FileName}].insert(file);
    }
    for (const TextRecord& record : table.records) {
        for (const TextRecord::Field& field : record.fields) {
            names[{table.kind, field.column}].insert(field.value);
        }
    }
}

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

void CheckField(const Reference& reference, const TextRecord::Field& field, const Names& names) {
    for (const std::string& name : ListNames(field.value)) {
        const bool isKnown = name == "none" || std::ranges::any_of(reference.origins, [&](const Origin& origin) {
                                 const auto known = names.find({origin.table, origin.column});
                                 return known != names.end() && known->second.contains(name);
                             });
        if (!isKnown) {
            throw SourceMistake(field.line, "there is no " + std::string(reference.what) + " \"" + name + "\"");
        }
    }
}

void CheckTable(const TextTable& table, const Names& names) {
    for (const TextRecord& record : table.records) {
        for (const TextRecord::Field& field : record.fields) {
            const auto reference = std::ranges::find_if(References, [&](const Reference& row) {
                return row.table == table.kind && row.column == field.column;
            });
            if (reference != std::end(References)) {
                CheckField(*reference, field, names);
            }
        }
    }
}

}  // namespace

void CheckTableNames(std::span<const fs::path> folders) {
    std::map<fs::path, std::vector<TextTable>> texts;
    for (const fs::path& folder : folders) {
        for (const fs::path& file : ListSources(folder)) {
            texts[file] = MakeFromSource(file, ParseTableText);
        }
    }
    Names names;
    for (const auto& [file, tables] : texts) {
        std::ranges::for_each(tables, [&](const TextTable& table) { AddNames(table, names); });
    }
    for (const auto& [file, tables] : texts) {
        NameSource(file,
                   [&] { std::ranges::for_each(tables, [&](const TextTable& table) { CheckTable(table, names); }); });
    }
}
