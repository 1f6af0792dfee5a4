// What all parts of the dungeon share while the party is in it. The rules work on this and on the dungeon's record, and
// know nothing of what is seen or heard.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "DungeonMaze.h"
#include "DungeonSaveData.h"
#include "DungeonTables.h"
#include "app/CrtRand.h"

struct SDungeonFloor {
    CMaze maze;
    POINT position{3, 3};
    std::int32_t facing = 1;  ///< 1 to smaller y, 2 to larger x, 3 to larger y, 4 to smaller x.
    bool isFixed = false;     ///< Drawn by hand.
    bool isExtra = false;     ///< One of the maps that come now and then, where more is found.
    bool showsKinds = false;  ///< The map shows what objects are, not what they look like.
};

/// Names that scripts want on the next floor.
class CQuestQueue {
public:
    static constexpr std::size_t Capacity = 8;
    static constexpr std::size_t NameLimit = 31;

    /// S_FALSE, with a line in the log, when it is full or the name too long.
    HRESULT Add(std::u16string_view name);
    /// They are the caller's from then on.
    std::vector<std::u16string> Take() { return std::exchange(m_names, {}); }

private:
    std::vector<std::u16string> m_names;
};

struct SDungeonEncounter {
    CQuestQueue questEnemies;
    CQuestQueue questItems;

    std::shared_ptr<const SPartyAppearance> party;  ///< The enemies of the coming battle.
    bool isSpecialParty = false;                    ///< `party` comes from the tables of quests' enemies.
    bool isQuest = false;                           ///< It doesn't count towards the next bonus battle.
    bool isRareChange = false;                      ///< A stronger party takes the place of `party`.
    bool hasExtraDrop = false;
    bool isBoss = false;             ///< The stairs lie behind it.
    bool isMissionGuardian = false;  ///< The party goes home after it.
    bool isHyper = false;            ///< A strong enemy is announced.
    std::int32_t bt = 0;             ///< `record.bt` when the party touched the enemy.
    std::int32_t omen = 0;           ///< 0 none, 1 false, 2 a bonus battle is near. It becomes the area mode.
    bool isShortcut = false;         ///< The last battle counted for several.

    // The party's steps are counted in periods of changing length. If `isRare` is set, an enemy that is met on the last
    // step of a period gives way to a stronger one. Portraits may announce that step.
    std::int32_t rarePeriod = 0;  ///< How many steps it has.
    std::int32_t rareSteps = 0;   ///< How many of them are done.
    std::int32_t rarePattern = 0;
    bool isRare = false;
};

struct SDungeonStaging {
    std::int32_t index = -1;  ///< In the list of stagings; -1 for none.
    std::int32_t step = 0;    ///< Frames.
    std::int32_t part = 0;
    bool isRunning = false;
    bool isFirstPart = false;
    bool isPartFinished = false;
    bool leadsToBattle = false;
    bool followsVictory = false;
    std::int32_t kind = -1;  ///< What comes after it: the kind of the object that was touched.
};

struct SDungeonTreasure {
    std::u16string item = u"none";
    bool isUnidentified = true;
};

struct SDungeonState {
    explicit SDungeonState(CDungeonSaveData& saved) : record(saved) {}

    CDungeonSaveData& record;
    SDungeonTables tables;
    SDungeonFloor floor;
    SDungeonEncounter encounter;
    SDungeonStaging staging;
    SDungeonTreasure treasure;
    CDraws draws = CrtRand;
};
