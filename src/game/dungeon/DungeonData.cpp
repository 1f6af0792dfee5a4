#include "DungeonData.h"

#include <algorithm>
#include <cstdlib>

#include "GameTables.h"

namespace {

constexpr std::int32_t SettingCount = 3;
constexpr std::int32_t AreaModeCount = 3;

/// `query` for the log.
bool IsSetting(std::int32_t setting, const char16_t* query,
               std::source_location where = std::source_location::current()) {
    if (setting < 1 || setting > SettingCount) {
        LogPrint(Here(where), LogType::Error, u"%s : 設定超出範圍 Settei = %u", query, setting);
        return false;
    }
    return true;
}

const SBTModeTable* FindModes(const CModeTable& table, std::int32_t setting, const char16_t* query,
                              std::source_location where = std::source_location::current()) {
    return IsSetting(setting, query, where) ? RowAt(table, setting - 1) : nullptr;
}

/// Null for an index that the array doesn't have.
const std::int32_t* ValueAt(const auto& values, std::int64_t index) {
    return index >= 0 && index < std::ssize(values) ? &values[static_cast<std::size_t>(index)] : nullptr;
}

bool Hits(const CDraws& draws, const std::int32_t* chance) {
    return chance && draws() % Percent < *chance;
}

/// A row by its weight, or null.
template <typename Row>
const Row* PickRow(const std::vector<Row>& rows, int drawn, const auto& weightOf,
                   std::source_location where = std::source_location::current()) {
    const int picked = FindWeighted(drawn, rows.size(), [&](std::size_t i) { return weightOf(rows[i]); });
    if (picked < 0) {
        LogFail(E_FAIL, where);
    }
    return RowAt(rows, picked);
}

/// The last row plays when none is picked.
template <typename Row>
std::int32_t PickStaging(const std::vector<Row>& rows, int drawn, const auto& weightOf,
                         std::source_location where = std::source_location::current()) {
    const Row* const row = PickRow(rows, drawn, weightOf, where);
    return row ? row->staging : rows.empty() ? -1 : rows.back().staging;
}

/// The band that `bt` lies in. The first one begins with 0, and each of the others where the one before ends.
const SBTTable* FindBand(const std::vector<SBTTable>& bands, std::int32_t bt) {
    const int found = FindWeighted(bt, bands.size(), [&](std::size_t i) { return bands[i].width; });
    return RowAt(bands, found);
}

void LogUnknownItem(const STreasureEntry& entry, std::int32_t list, std::int32_t grade, std::size_t place) {
    constexpr std::size_t RarePlaces = 2;
    if (entry.item != u"none" && !TheGameTables().items.Find(entry.item)) {
        LogPrint(Here(), LogType::Information, u"寶箱列表[%2d] 種類[%2d - %2d] : 道具 [%s] 並不存在。", list, grade,
                 place, entry.item.View());
    } else if (entry.item == u"none" && place < RarePlaces) {
        LogPrint(Here(), LogType::Information, u"寶箱列表[%2d] 種類[%2d - %2d] : 道具 [%s] 的掉落機率設定完成。", list,
                 grade, place, entry.item.View());
    }
}

}  // namespace

std::int32_t ChoiceBT(const std::vector<SBTTable>& bands, std::int32_t column, const CDraws& draws) {
    if (column < 1 || column > BTColumnShortcut) {
        return MostBT;
    }
    const SBTTable* const band = PickRow(bands, draws() % Percent, [column](const SBTTable& each) {
        return column == BTColumnShortcut ? each.shortcutWeight : each.weights[static_cast<std::size_t>(column - 1)];
    });
    if (!band) {
        return MostBT;
    }
    std::int64_t start = 0;
    for (const SBTTable* each = bands.data(); each != band; ++each) {
        start += each->width;
    }
    const std::int64_t bt = start + RandRange(draws, 0, band->width);
    if (bt < 0 || bt > MostBT) {
        LogPrint(Here(), LogType::Error, u"ChoiceBT : BT超出範圍 BT = %u", bt);
    }
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(bt, 0, MostBT));
}

bool ChoiceFakeZentyou(const std::vector<SBTTable>& bands, std::int32_t bt, const CDraws& draws) {
    if (bt < 0 || bt > MostBT) {
        LogPrint(Here(), LogType::Error, u"ChoiceFakeZentyou : BT超出範圍 BT = %u", bt);
        return false;
    }
    const SBTTable* const band = FindBand(bands, bt);
    if (!band) {
        LogFail(E_FAIL);
        return false;
    }
    return Hits(draws, &band->fakeOmen);
}

std::int32_t ChoiceNextMode(const CModeTable& table, std::int32_t setting, std::int32_t mode, const CDraws& draws) {
    const SBTModeTable* const modes = FindModes(table, setting, u"ChoiceNextMode");
    return modes && Hits(draws, ValueAt(modes->nextMode, std::int64_t{mode} * 2)) ? 1 : 0;
}

std::int32_t ChoiceTansyukuNextMode(const CModeTable& table, std::int32_t setting, std::int32_t mode,
                                    const CDraws& draws) {
    const SBTModeTable* const modes = FindModes(table, setting, u"ChoiceTansyukuNextMode");
    return modes && Hits(draws, ValueAt(modes->nextModeAfterShortcut, std::int64_t{mode} * 2)) ? 1 : 0;
}

bool Choice1BRen(const CModeTable& table, std::int32_t setting, std::int32_t mode, const CDraws& draws) {
    const SBTModeTable* const modes = FindModes(table, setting, u"Choice1BRen");
    const std::int32_t* const noSeries = modes ? ValueAt(modes->noSeries, std::int64_t{mode} * 2) : nullptr;
    return noSeries && !Hits(draws, noSeries);
}

bool ChoiceTansyuku(const CModeTable& table, std::int32_t setting, const CDraws& draws) {
    const SBTModeTable* const modes = FindModes(table, setting, u"ChoiceTansyuku");
    return modes && draws() % Percent > modes->noShortcut[0];
}

std::int32_t ChoiceTreasureType(const CModeTable& table, std::int32_t setting, std::int32_t mode, const CDraws& draws) {
    constexpr std::size_t Grades = 3;
    const SBTModeTable* const modes = FindModes(table, setting, u"ChoiceTreasureType");
    const std::int32_t* const weights = modes ? ValueAt(modes->treasures, std::int64_t{mode} * Grades) : nullptr;
    if (!weights) {
        return -1;
    }
    const int grade = FindWeighted(draws() % Percent, Grades, [weights](std::size_t i) { return weights[i]; });
    return grade < 0 ? LogPrint(Here(), LogType::Error, u"error") : grade;
}

std::int32_t ChoiceShisaObjectIndex(const CModeTable& table, std::int32_t setting, const CDraws& draws) {
    const SBTModeTable* const modes = FindModes(table, setting, u"ChoiceShisaObjectIndex");
    if (!modes) {
        return -1;
    }
    const int index = FindWeighted(draws() % Percent, modes->decorations.size(),
                                   [modes](std::size_t i) { return modes->decorations[i]; });
    return index < 0 ? LogPrint(Here(), LogType::Error, u"error") : index;
}

bool ChoiceExtraDrop(const CModeTable& table, std::int32_t setting, std::int32_t healthPercent, const CDraws& draws) {
    constexpr std::array Chances{75, 50, 15, 3, 3};
    const SBTModeTable* const modes = FindModes(table, setting, u"ChoiceExtraDrop");
    if (!modes) {
        return false;
    }
    const auto threshold = std::ranges::find_if(modes->extraDropHealth,
                                                [healthPercent](std::int32_t most) { return healthPercent <= most; });
    return draws() % Percent < Chances[static_cast<std::size_t>(threshold - modes->extraDropHealth.begin())];
}

std::int32_t ChoiceRareChange(const CModeTable& table, std::int32_t setting, bool& isRare, const CDraws& draws) {
    constexpr std::array Weights{25, 50, 25};
    constexpr std::array Periods{7, 17, 31};
    const auto period = static_cast<std::size_t>(
        FindWeighted(draws() % Percent, Weights.size(), [&](std::size_t i) { return Weights[i]; }));
    const SBTModeTable* const modes = FindModes(table, setting, u"ChoiceRareChange");
    isRare = (modes && Hits(draws, &modes->rareChange[period])) || isRare;
    return Periods[period];
}

std::int32_t GetTableIndex(const std::vector<SEnemyDungeonTable>& floors, std::int32_t floor, const CDraws& draws) {
    const SEnemyDungeonTable* const row = RowAt(floors, std::int64_t{floor} - 1);
    if (!row) {
        return LogPrint(Here(), LogType::Error, u"GetTableIndex : 階數が異常です　floor = %u", floor);
    }
    return row->contents[static_cast<std::size_t>(draws()) % row->contents.size()];
}

std::int32_t ChooseTreasureList(const std::vector<SEnemyDungeonTable>& floors, std::int32_t floor,
                                const CDraws& draws) {
    const SEnemyDungeonTable* const row = RowAt(floors, std::int64_t{floor} - 1);
    return row ? row->treasureLists[static_cast<std::size_t>(draws()) % row->treasureLists.size()] : -1;
}

const SEnemyChoiceTable* FindContents(const std::vector<SEnemyChoiceTable>& contents, std::int32_t id) {
    if (const SEnemyChoiceTable* const usual = RowAt(contents, std::int64_t{id} - 1); usual && usual->id == id) {
        return usual;
    }
    const auto found = std::ranges::find(contents, id, &SEnemyChoiceTable::id);
    return id > 0 && found != contents.end() ? &*found : nullptr;
}

SFoundItem ChooseTreasure(const std::vector<STreasureItemList>& lists, std::int32_t list, std::int32_t grade,
                          std::int32_t bonus, const CDraws& draws) {
    constexpr std::int32_t Grades = 3;
    constexpr std::size_t EntriesOfAGrade = 4;
    constexpr int PerThousand = 1000;
    const STreasureItemList* const row = RowAt(lists, std::int64_t{list} - 1);
    if (!row || grade < 0 || grade >= Grades) {
        return {};
    }
    const int drawn = draws() % PerThousand;
    for (std::size_t i = 0; i < EntriesOfAGrade; ++i) {
        const STreasureEntry& entry = row->entries[static_cast<std::size_t>(grade) * EntriesOfAGrade + i];
        if (!entry.item.empty() && drawn < bonus + std::abs(int{entry.chance})) {
            LogUnknownItem(entry, list, grade, i);
            return {std::u16string(entry.item.View()), entry.chance > 0};
        }
    }
    LogFail(E_FAIL);
    return {};
}

std::int32_t ChooseEnsyutu(const CEnsyutuTable& table, std::int32_t index, std::int32_t column, std::int32_t areaMode,
                           const CDraws& draws) {
    constexpr std::int32_t Indices = 4, Columns = 4, Step = 3;
    const std::int32_t weight = index * Step + column;
    if (index < 0 || index >= Indices || column < 0 || column >= Columns ||
        !ValueAt(SDungeonEnsyutuTable().weights, weight)) {
        return -1;
    }
    // During an omen only small numbers are drawn, so that the last rows never play.
    const int modulus = areaMode == 2 ? 30 : areaMode == 1 ? 60 : Percent;
    return PickStaging(table, draws() % modulus, [weight](const SDungeonEnsyutuTable& row) {
        return row.weights[static_cast<std::size_t>(weight)];
    });
}

std::int32_t Choose1BRenEnsyutu(const std::vector<S1BRenDungeonTable>& table, std::int32_t setting, std::int32_t bt,
                                const CDraws& draws) {
    constexpr std::int32_t Near = 8, Far = 9;
    if (!IsSetting(setting, u"ChoiceTansyukuNextMode")) {
        return -1;
    }
    const std::size_t distance = bt < Near ? 1 : bt > Far ? 2 : 0;
    return PickStaging(table, draws() % Percent, [&](const S1BRenDungeonTable& row) {
        return bt == 0 ? row.bonusWeights[static_cast<std::size_t>(setting - 1)] : row.battleWeights[distance];
    });
}

std::int32_t ChooseZentyouEnsyutu(const std::vector<SZentyouDungeonTable>& table, std::int32_t omen,
                                  const CDraws& draws) {
    if (omen < 0 || omen >= AreaModeCount) {
        return -1;
    }
    return PickStaging(table, draws() % Percent,
                       [omen](const SZentyouDungeonTable& row) { return row.weights[static_cast<std::size_t>(omen)]; });
}

std::int32_t ChooseRarePattern(const std::vector<SDungeonRareHosuuEnsyutuTable>& table, bool isRare,
                               const CDraws& draws) {
    const int row = FindWeighted(draws() % Percent, table.size(),
                                 [&](std::size_t i) { return isRare ? table[i].rareWeight : table[i].weight; });
    if (row < 0) {
        LogHr(E_FAIL);
    }
    return row;
}

bool IsRareLampOn(const std::vector<SDungeonRareHosuuEnsyutuTable>& table, std::int32_t pattern, std::int32_t steps) {
    const SDungeonRareHosuuEnsyutuTable* const row = RowAt(table, pattern);
    const std::int32_t* const lamp = row ? ValueAt(row->lamps, std::ssize(row->lamps) - steps) : nullptr;
    if (!lamp) {
        LogHr(E_FAIL);
        return false;
    }
    return *lamp != 0;
}

std::int32_t ChooseFaceChange(const std::vector<SFaceChangeDungeonTable>& table, std::int32_t areaMode,
                              const CDraws& draws) {
    if (table.empty() || areaMode < 0 || areaMode >= AreaModeCount) {
        return 0;
    }
    const auto mode = static_cast<std::size_t>(areaMode);
    if (!Hits(draws, &table.back().weights[mode])) {
        return 0;
    }
    const int row =
        FindWeighted(draws() % Percent, table.size() - 1, [&](std::size_t i) { return table[i].weights[mode]; });
    return row < 0 ? 0 : table[static_cast<std::size_t>(row)].members;
}

std::int32_t ChooseExtraMap(const std::vector<SDungeonRandumMapChoiceTable>& table, std::int32_t place,
                            const CDraws& draws) {
    const std::size_t column = static_cast<std::size_t>(place) - 1;
    if (column >= SDungeonRandumMapChoiceTable().weights.size()) {
        LogHr(E_FAIL);
        return -1;
    }
    const int row =
        FindWeighted(draws() % Percent, table.size(), [&](std::size_t i) { return table[i].weights[column]; });
    if (row < 0) {
        LogHr(E_FAIL);
    }
    return row;
}

std::int32_t ChoiceTalkNo(const std::vector<SDungeonTalkTable>& table, std::int32_t areaMode, std::int32_t setting,
                          const CDraws& draws) {
    constexpr int PerTenThousand = 10000;
    if (!IsSetting(setting, u"ChoiceTalkNo") || areaMode < 0 || areaMode >= AreaModeCount) {
        return areaMode;
    }
    const int drawn = draws() % PerTenThousand;
    const auto column = static_cast<std::size_t>(areaMode * SettingCount + setting - 1);
    std::int64_t sum = 0;
    for (const SDungeonTalkTable& row : table) {
        sum += row.weights[column];
        if (drawn < sum) {
            return row.talk;
        }
    }
    LogPrint(Here(), LogType::Error,
             u"会話が選択されませんでした　Element = %u Hit = %u Rand = %u Mode = %u Settei = %u", table.size(), sum,
             drawn, areaMode, setting);
    return areaMode;
}
