#include "Tables.h"

#include <algorithm>
#include <map>

#include "Abilities.h"
#include "ArchiveWriter.h"
#include "DungeonQuests.h"
#include "DungeonSaveData.h"
#include "DungeonTables.h"
#include "GameTables.h"
#include "ShopGoods.h"
#include "TableText.h"
#include "TableWriter.h"
#include "skillinfo/Enchant.h"

namespace {

using Content = std::vector<std::byte>;

/// One record after the other: vectors of each kind would take the compiler half as long again.
template <typename Record>
Content MakeFromText(const TextTable& table) {
    TableWriter writer(TableCodePage<Record>());
    ForEachRecord<Record>(table, [&writer](const Record& record) { writer.Add(record); });
    return writer.Take();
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
        throw SourceMistake(table.line, "there are no tables of " + table.kind);
    }
    return *kind;
}

/// Tables whose rows have a fixed number.
struct Places {
    std::string_view table;  ///< Its name or its kind.
    std::size_t count;
};
constexpr Places FixedPlaces[] = {{"DUNGEON_QUEST", CDungeonSaveData::QuestCount},
                                  {"DUNGEON_QUEST_DETAIL", CDungeonSaveData::QuestCount},
                                  {"DUNGEON_MISSION", SQuestTables::MissionCount},
                                  {"DUNGEON_MISSION_DETAIL", SQuestTables::MissionCount},
                                  {"enchantments", CEnchantInfoList::RowCount}};

void CheckPlaces(const TextTable& table) {
    const auto places = std::ranges::find_if(
        FixedPlaces, [&](const Places& fixed) { return fixed.table == table.name || fixed.table == table.kind; });
    const auto rows = static_cast<std::size_t>(std::ranges::count_if(
        table.records, [](const TextRecord& row) { return row.start != TextRecord::Start::Always; }));
    if (places != std::end(FixedPlaces) && rows != places->count) {
        throw std::runtime_error(table.name + " has " + std::to_string(rows) + " records, and the program wants " +
                                 std::to_string(places->count) + "; \"again 5\" counts as five");
    }
}

/// By the names of their files.
using Tables = std::map<std::u16string, Content>;

void AddTable(const TextTable& table, Tables& made) {
    CheckPlaces(table);
    const Content content = FindKind(table).make(table);
    if (table.kind == "abilityTree") {
        made.insert(MakeTreeLines(table));
    }
    for (const std::string& name : ExpandNames(table.name)) {
        made.emplace(FromUtf8(name) + u".bin", content);
    }
}

}  // namespace

void CheckKind(const TextTable& table) {
    FindKind(table);
}

std::vector<std::string> ExpandNames(const std::string& name) {
    const std::size_t open = name.find('{');
    const std::size_t dots = name.find("..", open);
    const std::size_t close = name.find('}', dots);
    if (open == name.npos || dots == name.npos || close == name.npos) {
        return {name};
    }
    const std::string first = name.substr(open + 1, dots - open - 1), last = name.substr(dots + 2, close - dots - 2);
    if (first.empty() || last.empty() || (first + last).find_first_not_of("0123456789") != name.npos ||
        std::stoi(first) > std::stoi(last)) {
        throw std::runtime_error("\"" + name + "\" needs a first and a last number in its braces, as in {01..04}");
    }
    std::vector<std::string> names;
    for (int number = std::stoi(first); number <= std::stoi(last); ++number) {
        std::string digits = std::to_string(number);
        digits.insert(0, first.size() - std::min(first.size(), digits.size()), '0');
        std::ranges::copy(ExpandNames(name.substr(0, open) + digits + name.substr(close + 1)),
                          std::back_inserter(names));
    }
    return names;
}

void WriteTables(const std::filesystem::path& texts, const std::filesystem::path& archive, const CTableNames& others) {
    Tables tables;
    for (const std::filesystem::path& file : ListSources(texts)) {
        MakeFromSource(file, [&tables](std::string_view text) {
            for (const TextTable& table : ParseTableText(text)) {
                AtSourceLine(table.line, [&] { AddTable(table, tables); });
            }
        });
    }
    for (const std::u16string& name : others) {
        tables.try_emplace(name, TableWriter(CodePage::Chinese).Take());
    }
    std::vector<ArchiveEntry> entries;
    for (auto& [name, content] : tables) {
        entries.push_back({name, std::move(content)});
    }
    WriteArchive(archive, entries);
}
