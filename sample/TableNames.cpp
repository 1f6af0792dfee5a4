#include "TableNames.h"

#include <algorithm>
#include <string>
#include <string_view>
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

void CheckTable(const TextTable& table, const KnownNames& known) {
    for (const TextRecord& record : table.records) {
        for (const TextRecord::Field& field : record.fields) {
            const auto reference = std::ranges::find_if(References, [&](const Reference& row) {
                return row.table == table.kind && row.column == field.column;
            });
            if (reference != std::end(References)) {
                CheckField(*reference, field, known);
            }
        }
    }
}

}  // namespace

void CheckTableNames(std::span<const fs::path> folders, const KnownNames& known) {
    for (const fs::path& folder : folders) {
        for (const fs::path& file : ListSources(folder)) {
            MakeFromSource(file, [&](std::string_view text) {
                for (const TextTable& table : ParseTableText(text)) {
                    CheckTable(table, known);
                }
            });
        }
    }
}
