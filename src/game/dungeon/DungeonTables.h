// The tables that the dungeon is tuned by, in "DG.arc". An index that comes from another table or from a save may be
// wrong: RowAt checks it.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <source_location>
#include <string_view>
#include <vector>

#include "DataFile.h"
#include "app/File.h"
#include "app/LsBinary2.h"

inline constexpr std::u16string_view DungeonArchive = u"DG.arc";

/// Null for a row that isn't there.
template <typename Row>
const Row* RowAt(const std::vector<Row>& rows, std::int64_t index) {
    return index >= 0 && index < std::ssize(rows) ? &rows[static_cast<std::size_t>(index)] : nullptr;
}

/// How many battles pass until the next bonus battle. Each row is a band of `width` such numbers; the first band begins
/// with 0, and each of the others where the one before ends.
struct SBTTable {
    std::array<std::int32_t, 4> weights{};  ///< By setting, and one for mode 1.
    std::int32_t width = 0;
    std::int32_t fakeOmen = 0;  ///< The chance of one, in percent.
    std::int32_t shortcutWeight = 0;

    static void Columns(auto& self, auto&& column) {
        column("weights", self.weights);
        column("width", self.width);
        column("fakeOmen", self.fakeOmen);
        column("shortcutWeight", self.shortcutWeight);
    }
};

/// Chances in percent, a row for each setting. Where there are two for each mode, only the first of them counts.
struct SBTModeTable {
    std::array<std::int32_t, 4> nextMode{};
    std::array<std::int32_t, 4> nextModeAfterShortcut{};
    std::array<std::int32_t, 2> noShortcut{};
    std::array<std::int32_t, 4> noSeries{};
    std::array<std::int32_t, 6> treasures{};  ///< Weights of three grades, for each mode.
    std::array<std::int32_t, 4> decorations{};
    /// Limits, in percent: the weaker the party, the likelier enemies leave more.
    std::array<std::int32_t, 4> extraDropHealth{};
    std::array<std::int32_t, 3> rareChange{};

    static void Columns(auto& self, auto&& column) {
        column("nextMode", self.nextMode);
        column("nextModeAfterShortcut", self.nextModeAfterShortcut);
        column("noShortcut", self.noShortcut);
        column("noSeries", self.noSeries);
        column("treasures", self.treasures);
        column("decorations", self.decorations);
        column("extraDropHealth", self.extraDropHealth);
        column("rareChange", self.rareChange);
    }
};

/// What the party talks about.
struct SDungeonTalkTable {
    std::int32_t talk = 0;
    std::array<std::int32_t, 9> weights{};  ///< In ten-thousandths. Three settings for each area mode.

    static void Columns(auto& self, auto&& column) {
        column("talk", self.talk);
        column("weights", self.weights);
    }
};

/// What a random floor holds. A row is found by its id. Weights are percentages for the kinds 0 to 5.
struct SEnemyChoiceTable {
    using Weights = std::array<std::int32_t, 6>;

    std::int32_t id = 0;
    std::int32_t size = 0;  ///< Cells of a side.
    std::int32_t unused = 0;
    std::int32_t objects = 0;  ///< In all.
    std::int32_t stairs = 0;
    /// What stairs look like. In the rows with the ids 100 to 102 the last number is the chance of a strong guardian.
    Weights stairsShown{};
    std::int32_t enemies = 0;
    Weights enemiesShown{};
    Weights others{};  ///< What the other objects are.
    Weights blankShown{}, enemyShown{}, treasureShown{}, springShown{}, rareShown{};

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("size", self.size);
        column("unused", self.unused);
        column("objects", self.objects);
        column("stairs", self.stairs);
        column("stairsShown", self.stairsShown);
        column("enemies", self.enemies);
        column("enemiesShown", self.enemiesShown);
        column("others", self.others);
        column("blankShown", self.blankShown);
        column("enemyShown", self.enemyShown);
        column("treasureShown", self.treasureShown);
        column("springShown", self.springShown);
        column("rareShown", self.rareShown);
    }
};

/// A row for each floor.
struct SEnemyDungeonTable {
    std::int32_t floor = 0;
    std::array<std::int32_t, 5> contents{};       ///< Ids, one of which is drawn.
    std::array<std::int32_t, 3> treasureLists{};  ///< One of them is drawn.
    std::array<std::int32_t, 4> audienceShares{};
    std::int32_t audienceTotal = 0;
    std::int32_t audienceMaximum = 0;

    static void Columns(auto& self, auto&& column) {
        column("floor", self.floor);
        column("contents", self.contents);
        column("treasureLists", self.treasureLists);
        column("audienceShares", self.audienceShares);
        column("audienceTotal", self.audienceTotal);
        column("audienceMaximum", self.audienceMaximum);
    }
};

/// Which staging plays; -1 for none.
struct SDungeonEnsyutuTable {
    std::array<std::int32_t, 12> weights{};
    std::int32_t staging = -1;

    static void Columns(auto& self, auto&& column) {
        column("weights", self.weights);
        column("staging", self.staging);
    }
};

struct S1BRenDungeonTable {
    std::array<std::int32_t, 3> bonusWeights{};   ///< The next bonus battle follows at once. By setting.
    std::array<std::int32_t, 3> battleWeights{};  ///< It comes after 8 or 9 battles, fewer, or more.
    std::int32_t staging = -1;

    static void Columns(auto& self, auto&& column) {
        column("bonusWeights", self.bonusWeights);
        column("battleWeights", self.battleWeights);
        column("staging", self.staging);
    }
};

struct SZentyouDungeonTable {
    std::array<std::int32_t, 3> weights{};  ///< By omen.
    std::int32_t staging = -1;

    static void Columns(auto& self, auto&& column) {
        column("weights", self.weights);
        column("staging", self.staging);
    }
};

/// Nothing reads it.
struct SShutterEnsyutuTable {
    std::array<std::int32_t, 17> unused{};

    static void Columns(auto& self, auto&& column) { column("unused", self.unused); }
};

struct STreasureEntry {
    TFixedText<32> item{};
    std::int16_t chance = 0;  ///< In thousandths, those before it included. Below 0 it is found identified.

    static void Columns(auto& self, auto&& column) {
        column("item", self.item);
        column("chance", self.chance);
    }
};
struct STreasureItemList {
    std::uint16_t number = 0;
    std::array<STreasureEntry, 12> entries{};  ///< Four for each grade.

    static void Columns(auto& self, auto&& column) {
        column("number", self.number);
        column("entries", self.entries);
    }
};

/// An animation and its layer.
struct SEnsyutuPart {
    TFixedText<32> file = u"none";  ///< "none": the staging has ended.
    TFixedText<32> layer{};

    static void Columns(auto& self, auto&& column) {
        column("file", self.file);
        column("layer", self.layer);
    }
};
/// A staging.
struct SEnsyutuFileList {
    static constexpr CodePage TableTexts = CodePage::Utf8;

    std::uint16_t unused = 0;
    std::array<SEnsyutuPart, 4> parts{};

    static void Columns(auto& self, auto&& column) {
        column("unused", self.unused);
        column("parts", self.parts);
    }
};

/// Who looks round. The last row says how often somebody does.
struct SFaceChangeDungeonTable {
    std::array<std::int32_t, 3> weights{};  ///< By area mode.
    std::int32_t members = 0;               ///< By bits.

    static void Columns(auto& self, auto&& column) {
        column("weights", self.weights);
        column("members", self.members);
    }
};

/// On which of the four steps before the last one of a rare period a portrait appears.
struct SDungeonRareHosuuEnsyutuTable {
    std::array<std::int32_t, 4> lamps{};  ///< Four steps before its end, and so on.
    std::int32_t rareWeight = 0;
    std::int32_t weight = 0;

    static void Columns(auto& self, auto&& column) {
        column("lamps", self.lamps);
        column("rareWeight", self.rareWeight);
        column("weight", self.weight);
    }
};

/// How often each of the extra maps comes.
struct SDungeonRandumMapChoiceTable {
    std::array<std::uint16_t, 4> weights{};  ///< By place.

    static void Columns(auto& self, auto&& column) { column("weights", self.weights); }
};

/// A line of a floor that was drawn by hand.
struct SKoteiMapData {
    static constexpr std::int32_t Size = 40;  ///< Cells of a line, and lines of a floor.

    std::array<TFixedText<3>, Size> cells{};

    static void Columns(auto& self, auto&& column) { column("cells", self.cells); }
};

/// For a failure that ends the game: the player reads which file is damaged.
HRESULT ReportDungeonData(HRESULT hr, std::source_location where = std::source_location::current());

// The files of the tables that a floor is made from.
std::u16string DungeonContentsFile(std::int32_t setting);
std::u16string DungeonFloorsFile(std::int32_t place);
std::u16string DungeonMapFile(std::int32_t number);

/// An entry of the archive, or else the loose file of that name beside the program.
HRESULT OpenDungeonTable(CPartialFile& file, std::u16string_view name);

/// After a failure the table is empty.
template <HasColumns Row>
HRESULT LoadDungeonTable(std::vector<Row>& rows, std::u16string_view name) {
    rows.clear();
    CPartialFile file;
    TRY(NameDataFile(OpenDungeonTable(file, name), DungeonArchive, name));
    TLsBinary2<Row> table;
    TRY(NameDataFile(table.Load(file.GetHandle()), DungeonArchive, name));
    rows = table.Take();
    return S_OK;
}

struct SDungeonTables {
    /// Those of a place and a setting. The dungeon can do without `bt`, `modes` and `talks`.
    HRESULT Load(std::int32_t place, std::int32_t setting);

    std::vector<SBTTable> bt;
    std::vector<SBTModeTable> modes;
    std::array<std::vector<SDungeonTalkTable>, 5> talks;
    std::vector<SEnemyChoiceTable> contents;
    std::vector<SEnemyDungeonTable> floors;
    std::array<std::vector<SDungeonEnsyutuTable>, 3> enemyStagings;  ///< ChooseEnemyStaging asks the first one last.
    std::vector<SDungeonEnsyutuTable> treasureStagings;
    std::vector<S1BRenDungeonTable> seriesStagings;
    std::vector<SZentyouDungeonTable> omenStagings;
    std::vector<SDungeonEnsyutuTable> crossingComments;
    std::vector<SDungeonEnsyutuTable> fallingComments;
    std::vector<SShutterEnsyutuTable> shutters;
    std::vector<STreasureItemList> treasures;
    std::vector<SEnsyutuFileList> stagings;
    std::vector<SFaceChangeDungeonTable> faceChanges;
    std::vector<SDungeonRareHosuuEnsyutuTable> rarePeriods;
    std::vector<SDungeonRandumMapChoiceTable> extraMaps;
    std::vector<SKoteiMapData> map;
};

/// A floor that was drawn by hand; `map` keeps the one before when there is none, or when it isn't whole.
HRESULT LoadFixedMap(std::vector<SKoteiMapData>& map, std::int32_t number);
