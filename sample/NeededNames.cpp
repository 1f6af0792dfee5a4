#include "NeededNames.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <span>
#include <string>

#include "GameTables.h"
#include "SourceText.h"
#include "Tables.h"
#include "text/Text.h"

namespace {

using namespace NameKinds;

struct Needed {
    std::string_view place;
    const NameKind& kind;
    std::string_view names;  ///< As ExpandNames takes them.
};
/// For every game.
constexpr Needed StartNames[] = {
    {"story/main2.txt", StoryScript, "main2"},
    {"definitions/skin.dtax", Skin, "Normal"},
    {"tables", Table, "charData"},
};
constexpr Needed EpilogueNames[] = {{"story/main.txt", StoryLabel, "root.final"}};
constexpr Needed HeroineNames[] = {{"tables", Table, "CharSetting"}};
constexpr Needed BattleNames[] = {
    {"battles/BtlCom.txt", BattleScript, "BtlCom"},
    {"definitions/skin.dtax", Skin, "Battle"},
    {"tables", Table, "coefficient"},
    {"tables", Table, "mgnification"},
};
constexpr Needed DungeonNames[] = {
    {"story/QuestExec.txt", StoryLabel, "start"},
    {"story/QuestMessageSelect.txt", StoryLabel, "start"},
    {"story/DungeonSelect.txt", StoryLabel, "FloorSelectStart"},
    {"story/DungeonSelect.txt", StoryLabel, "FloorSelectStart_AutoOnly"},
    {"story/DungeonSelect.txt", StoryLabel, "FloorSelectStart_PointOnly"},
    {"story/DungeonSelect.txt", StoryLabel, "FloorSelectEnd"},
    {"story/DungeonKaiwa.txt", StoryLabel, "StopOnly"},
    {"story/DungeonKaiwa_Doukutu.txt", StoryLabel, "VoiceSelect"},
    {"story/DungeonKaiwa_Meikyuu.txt", StoryLabel, "VoiceSelect"},
    {"story/DungeonKaiwa_Tou.txt", StoryLabel, "VoiceSelect"},
    {"story/DungeonKaiwa_Hushigi.txt", StoryLabel, "VoiceSelect"},
    {"dungeon/maps", Floor, "DUNGEON_MAP_{001..072}"},
    {"dungeon/maps", Floor, "DUNGEON_MAP_999"},
    {"tables", Table, "DNGApp{01..04}_{001..010}"},
    {"tables", Table, "DNGAppLV{01..04}_{001..010}"},
    {"tables", Table, "DNGPList{01..04}_{001..010}"},
    {"tables", Table, "DNGApp05"},
    {"tables", Table, "DNGAppLV05"},
    {"tables", Table, "DNGPList05"},
    {"tables", Table, "EnchantTable{01..10}_S"},
    {"tables", Table, "EnchantTable{01..10}_I"},
    {"tables", Table, "EnchantProb01_S"},
    {"tables", Table, "EnchantProb01_I"},
    {"dungeon/tables", Table, "BT_TABLE"},
    {"dungeon/tables", Table, "MODE_TABLE"},
    {"dungeon/tables", Table, "DTALK_TABLE_{0..4}"},
    {"dungeon/tables", Table, "ENEMY_SYUTUGEN_TABLE_{1..3}"},
    {"dungeon/tables", Table, "ENEMY_SYUTUGEN_DUNGEON_TABLE_{1..4}"},
    {"dungeon/tables", Table, "DUNGEON_TREASURE_TABLE_{1..4}"},
    {"dungeon/tables", Table, "WALKFACE_TABLE"},
    {"dungeon/tables", Table, "RARE_HOSUU_SCENARIO_TABLE"},
    {"dungeon/tables", Table, "DUNGEON_EXTRAMAP_CHOICE"},
    {"dungeon/tables", Table, "DUNGEON_ENSYUTU_FILENAME"},
    {"dungeon/tables", Table, "ENSYUTU_RARE_TABLE"},
    {"dungeon/tables", Table, "ENSYUTU_TANSYUKU_TABLE"},
    {"dungeon/tables", Table, "ENSYUTU_TUIKA_TABLE"},
    {"dungeon/tables", Table, "ENSYUTU_TREASURE_TABLE"},
    {"dungeon/tables", Table, "ENSYUTU_1B_REN_TABLE"},
    {"dungeon/tables", Table, "ENSYUTU_ZENTYOU_TABLE"},
    {"dungeon/tables", Table, "ENSYUTU_CENTER_YOKOGIRI_TABLE"},
    {"dungeon/tables", Table, "ENSYUTU_CENTER_RAKKA_TABLE"},
    {"dungeon/tables", Table, "ENSYUTU_CENTER_SHUTTER_TABLE"},
};

/// What a game needs when its story has the command.
constexpr struct {
    const NameKind* command;  ///< Null for every game.
    std::span<const Needed> names;
} Needs[] = {
    {nullptr, StartNames}, {&Ending, EpilogueNames},      {&Heroines, HeroineNames},
    {&Fight, BattleNames}, {&DungeonVisit, DungeonNames},
};

/// Only other tables and scripts look for these.
constexpr const NameKind* NamedTables[] = {&Growth, &WeaponsByLevel, &WeaponsByAbility, &Shop};

std::set<std::string> ListTables() {
    std::set<std::string> tables;
    for (const CTableNames& files : {GameTableNames(), QuestTableNames()}) {
        for (const std::u16string& file : files) {
            tables.insert(ToUtf8(file.substr(0, file.find(u'.'))));
        }
    }
    for (const auto& [command, list] : Needs) {
        for (const Needed& needed : list) {
            if (&needed.kind == &Table) {
                std::ranges::copy(ExpandNames(std::string(needed.names)), std::inserter(tables, tables.end()));
            }
        }
    }
    return tables;
}

}  // namespace

CTableNames QuestTableNames() {
    return {u"DUNGEON_QUEST.bin", u"DUNGEON_QUEST_DETAIL.bin", u"DUNGEON_MISSION.bin", u"DUNGEON_MISSION_DETAIL.bin",
            u"DUNGEON_ENTER_TALK.bin"};
}

void CheckNeededNames(const std::filesystem::path& sources, const KnownNames& known) {
    for (const auto& [command, list] : Needs) {
        for (const Needed& needed : command && !known.HasAny(*command) ? std::span<const Needed>() : list) {
            const std::filesystem::path place = sources / needed.place;
            const std::string script = &needed.kind == &StoryLabel ? place.stem().string() + ':' : "";
            for (const std::string& name : ExpandNames(std::string(needed.names))) {
                InSource(place, [&] { known.Check(needed.kind, script + name); });
            }
        }
    }
}

void CheckTableIsNeeded(const TextTable& table) {
    static const std::set<std::string> tables = ListTables();
    const bool isNamedByOthers =
        std::ranges::any_of(NamedTables, [&](const NameKind* kind) { return kind->origins[0].place == table.kind; });
    for (const std::string& name : ExpandNames(table.name)) {
        if (!isNamedByOthers && !tables.contains(name)) {
            throw SourceMistake(table.line, "the program looks for no table \"" + name + "\"");
        }
    }
}
