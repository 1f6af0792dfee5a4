#include "Tables.h"

#include <algorithm>
#include <map>
#include <set>

#include "Abilities.h"
#include "ArchiveWriter.h"
#include "DataFileWriter.h"
#include "DungeonQuests.h"
#include "DungeonTables.h"
#include "GameTables.h"
#include "ReadText.h"
#include "ShopGoods.h"
#include "TableText.h"
#include "TableWriter.h"

namespace {

using Content = std::vector<std::byte>;

template <typename Record>
Content MakeFromText(const TextTable& table) {
    return MakeTable<Record>(TableTextReader(TableCodePage<Record>()).Read<Record>(table));
}

struct Kind {
    std::string_view name;
    Content (*make)(const TextTable& table);
};
constexpr Kind Kinds[] = {
    {"characters", MakeFromText<SCharDefineData>},
    {"growth", MakeFromText<SCharGrowth>},
    {"presets", MakeFromText<SCharSettingData>},
    {"skills", MakeFromText<SSkillData>},
    {"randomSkills", MakeFromText<SSkillDefine>},
    {"skillTexts", MakeFromText<SSkillExplanation>},
    {"abilities", MakeFromText<SAbility_MainData>},
    {"subAbilities", MakeFromText<SAbility_SubData>},
    {"abilityTexts", MakeFromText<SAbilityExplanation>},
    {"abilityTree", MakeFromText<SAbilityTreeDataElement>},
    {"items", MakeFromText<SItemData>},
    {"unidentified", MakeFromText<SUnjudgeName>},
    {"weaponsByLevel", MakeFromText<SWeaponNameLvDataElement>},
    {"weaponsByAbility", MakeFromText<SWeaponNameAbDataElement>},
    {"enchantments", MakeFromText<SEnchantInfo>},
    {"enchantmentKinds", MakeFromText<SEnchantProbability>},
    {"coefficients", MakeFromText<SCoefficient>},
    {"experience", MakeFromText<SExpMagnification>},
    {"enemyGroups", MakeFromText<SPartyAppearance>},
    {"enemyLevels", MakeFromText<SPartyAppearanceLV>},
    {"enemyParties", MakeFromText<SPartyElement>},
    {"dungeonBonuses", MakeFromText<SBTTable>},
    {"dungeonModes", MakeFromText<SBTModeTable>},
    {"dungeonTalks", MakeFromText<SDungeonTalkTable>},
    {"dungeonContents", MakeFromText<SEnemyChoiceTable>},
    {"dungeonFloors", MakeFromText<SEnemyDungeonTable>},
    {"dungeonStagings", MakeFromText<SDungeonEnsyutuTable>},
    {"dungeonSeriesStagings", MakeFromText<S1BRenDungeonTable>},
    {"dungeonOmenStagings", MakeFromText<SZentyouDungeonTable>},
    {"dungeonShutters", MakeFromText<SShutterEnsyutuTable>},
    {"dungeonTreasures", MakeFromText<STreasureItemList>},
    {"dungeonStagingFiles", MakeFromText<SEnsyutuFileList>},
    {"dungeonFaces", MakeFromText<SFaceChangeDungeonTable>},
    {"dungeonRarePeriods", MakeFromText<SDungeonRareHosuuEnsyutuTable>},
    {"dungeonExtraMaps", MakeFromText<SDungeonRandumMapChoiceTable>},
    {"quests", MakeFromText<SQuestData>},
    {"questTexts", MakeFromText<SQuestDetail>},
    {"shopGoods", MakeFromText<SShopGoods>},
    {"entranceTalks", MakeFromText<SEnterTalkTable>},
};

/// The lines of a tree lie in a file of their own: AbilityTree001 has AbilityTreeLine001.
std::pair<std::u16string, Content> MakeTreeLines(const TextTable& tree) {
    constexpr std::string_view Prefix = "AbilityTree";
    const auto rows = TableTextReader(TableCodePage<SAbilityTreeDataElement>()).Read<SAbilityTreeDataElement>(tree);
    return {FromUtf8("AbilityTreeLine" + tree.name.substr(Prefix.size())) + u".bin",
            MakeTable<StatusMenu::SAbilityTreeLineElement>(ConnectAbilities(rows))};
}

const Kind& FindKind(const TextTable& table) {
    const auto kind = std::ranges::find(Kinds, table.kind, &Kind::name);
    if (kind == std::end(Kinds)) {
        throw TableTextMistake(table.line, "there are no tables of " + table.kind);
    }
    return *kind;
}

/// By the names of their files. Calls `make` for each table and says in which text a mistake is.
std::map<std::u16string, Content> MakeTables(const std::filesystem::path& texts) {
    std::map<std::u16string, Content> made;
    for (const auto& entry : std::filesystem::directory_iterator(texts)) {
        try {
            for (const TextTable& table : ParseTableText(ReadText(entry.path()))) {
                const Content content = FindKind(table).make(table);
                if (table.kind == "abilityTree") {
                    made.insert(MakeTreeLines(table));
                }
                for (const std::string& name : ExpandNames(table.name)) {
                    if (!made.try_emplace(FromUtf8(name) + u".bin", content).second) {
                        throw TableTextMistake(table.line, "there is a table " + name + " already");
                    }
                }
            }
        } catch (const TableTextMistake& mistake) {
            throw std::runtime_error(entry.path().string() + ":" + mistake.what());
        }
    }
    return made;
}

/// What shops can sell, by the name that they have in a shop's table.
std::set<std::string> ReadGoodsNames(const std::filesystem::path& gameTables) {
    std::set<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(gameTables)) {
        for (const TextTable& table : ParseTableText(ReadText(entry.path()))) {
            const std::string_view column = table.kind == "items" ? "name" : table.kind == "randomSkills" ? "key" : "";
            for (const TextRecord& record : table.records) {
                for (const TextRecord::Field& field : record.fields) {
                    if (field.column == column) {
                        names.insert(field.value);
                    }
                }
            }
        }
    }
    return names;
}

void CheckGoods(const std::filesystem::path& shop, const std::set<std::string>& known) {
    for (const TextTable& table : ParseTableText(ReadText(shop))) {
        for (const TextRecord& record : table.records) {
            for (const TextRecord::Field& field : record.fields) {
                if (field.column == "name" && !known.contains(field.value)) {
                    throw std::runtime_error(shop.string() + ":" + std::to_string(field.line) +
                                             ": there is no item or skill " + field.value);
                }
            }
        }
    }
}

}  // namespace

void WriteShops(const std::filesystem::path& shops, const std::filesystem::path& gameTables,
                const std::filesystem::path& archive) {
    const std::set<std::string> known = ReadGoodsNames(gameTables);
    for (const auto& shop : std::filesystem::directory_iterator(shops)) {
        CheckGoods(shop.path(), known);
    }
    WriteTables(shops, archive);
}

std::vector<std::string> ExpandNames(const std::string& name) {
    const std::size_t open = name.find('{');
    const std::size_t dots = name.find("..", open);
    const std::size_t close = name.find('}', dots);
    if (open == name.npos || dots == name.npos || close == name.npos) {
        return {name};
    }
    const std::string first = name.substr(open + 1, dots - open - 1);
    const int last = std::stoi(name.substr(dots + 2, close - dots - 2));
    std::vector<std::string> names;
    for (int number = std::stoi(first); number <= last; ++number) {
        std::string digits = std::to_string(number);
        digits.insert(0, first.size() - std::min(first.size(), digits.size()), '0');
        std::ranges::copy(ExpandNames(name.substr(0, open) + digits + name.substr(close + 1)),
                          std::back_inserter(names));
    }
    return names;
}

void WriteTables(const std::filesystem::path& texts, const std::filesystem::path& archive, const CTableNames& others) {
    std::map<std::u16string, Content> tables = MakeTables(texts);
    for (const std::u16string& name : others) {
        tables.try_emplace(name, TableWriter(CodePage::Chinese).Take());
    }
    std::vector<ArchiveEntry> entries;
    for (auto& [name, content] : tables) {
        entries.push_back({name, std::move(content)});
    }
    WriteDataFile(archive, MakeArchive(entries));
}
