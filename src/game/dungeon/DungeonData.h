// What the dungeon's tables answer. Each question draws its own lots.
//
// The setting, 1 to 3, is one of three sets of chances; the story chooses it. The area mode is the omen that is seen:
// 0 for none, 1 for a false one, 2 when a bonus battle is near. The BT mode, 0 or 1, is drawn anew after each bonus
// battle and each shortcut to one, and some chances depend on it.
//
// For numbers that don't exist and rows that are missing each question has an answer of its own, and most say so in the
// log.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "DungeonDraws.h"
#include "DungeonTables.h"

// Battles until the next bonus battle, from 0 to 32.

inline constexpr std::int32_t MostBT = 32;
/// For ChoiceBT. Its columns 1 to 3 are those of the settings.
inline constexpr std::int32_t BTColumnMode1 = 4, BTColumnShortcut = 5;
/// How many battles pass until the next bonus battle. MostBT when the weights leave a gap.
std::int32_t ChoiceBT(const std::vector<SBTTable>& bands, std::int32_t column, const CDraws& draws);
/// Whether something announces a bonus battle that isn't near.
bool ChoiceFakeZentyou(const std::vector<SBTTable>& bands, std::int32_t bt, const CDraws& draws);

// Chances from the setting's row. The first two return the next BT mode.

using CModeTable = std::vector<SBTModeTable>;
std::int32_t ChoiceNextMode(const CModeTable& table, std::int32_t setting, std::int32_t mode, const CDraws& draws);
std::int32_t ChoiceTansyukuNextMode(const CModeTable& table, std::int32_t setting, std::int32_t mode,
                                    const CDraws& draws);
/// Whether the next bonus battle follows at once.
bool Choice1BRen(const CModeTable& table, std::int32_t setting, std::int32_t mode, const CDraws& draws);
/// Whether the next battle counts for several.
bool ChoiceTansyuku(const CModeTable& table, std::int32_t setting, const CDraws& draws);
/// A grade from 0 to 2, or -1.
std::int32_t ChoiceTreasureType(const CModeTable& table, std::int32_t setting, std::int32_t mode, const CDraws& draws);
/// A decoration from 1 to 3, 0 for none, or -1.
std::int32_t ChoiceShisaObjectIndex(const CModeTable& table, std::int32_t setting, const CDraws& draws);
/// Whether an enemy leaves more.
bool ChoiceExtraDrop(const CModeTable& table, std::int32_t setting, std::int32_t healthPercent, const CDraws& draws);
/// Returns how many steps the next rare period has. `isRare` may be set; it is never cleared.
std::int32_t ChoiceRareChange(const CModeTable& table, std::int32_t setting, bool& isRare, const CDraws& draws);

// Floors and treasures.

/// The id of what a floor holds, or -1.
std::int32_t GetTableIndex(const std::vector<SEnemyDungeonTable>& floors, std::int32_t floor, const CDraws& draws);
/// -1 for a floor that the table doesn't have.
std::int32_t ChooseTreasureList(const std::vector<SEnemyDungeonTable>& floors, std::int32_t floor, const CDraws& draws);
const SEnemyChoiceTable* FindContents(const std::vector<SEnemyChoiceTable>& contents, std::int32_t id);

struct SFoundItem {
    std::u16string item = u"none";
    bool isUnidentified = true;
};
/// `bonus`, in thousandths, makes the first entry likelier and the last one rarer. Lists count from 1.
SFoundItem ChooseTreasure(const std::vector<STreasureItemList>& lists, std::int32_t list, std::int32_t grade,
                          std::int32_t bonus, const CDraws& draws);

// Stagings: -1 for none.

using CEnsyutuTable = std::vector<SDungeonEnsyutuTable>;
/// Each row counts with its weight number 3 * `index` + `column`. What these two mean depends on the table.
std::int32_t ChooseEnsyutu(const CEnsyutuTable& table, std::int32_t index, std::int32_t column, std::int32_t areaMode,
                           const CDraws& draws);
/// After a bonus battle; `bt` says when the next one comes.
std::int32_t Choose1BRenEnsyutu(const std::vector<S1BRenDungeonTable>& table, std::int32_t setting, std::int32_t bt,
                                const CDraws& draws);
std::int32_t ChooseZentyouEnsyutu(const std::vector<SZentyouDungeonTable>& table, std::int32_t omen,
                                  const CDraws& draws);

// The party.

/// A row of the table, or -1.
std::int32_t ChooseRarePattern(const std::vector<SDungeonRareHosuuEnsyutuTable>& table, bool isRare,
                               const CDraws& draws);
/// Whether a portrait appears so many steps before the period's end.
bool IsRareLampOn(const std::vector<SDungeonRareHosuuEnsyutuTable>& table, std::int32_t pattern, std::int32_t steps);
/// Who looks round, by bits; 0 when nobody does.
std::int32_t ChooseFaceChange(const std::vector<SFaceChangeDungeonTable>& table, std::int32_t areaMode,
                              const CDraws& draws);
/// A row of the table, or -1.
std::int32_t ChooseExtraMap(const std::vector<SDungeonRandumMapChoiceTable>& table, std::int32_t place,
                            const CDraws& draws);
std::int32_t ChoiceTalkNo(const std::vector<SDungeonTalkTable>& table, std::int32_t areaMode, std::int32_t setting,
                          const CDraws& draws);
