#include "DungeonFloors.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "DungeonData.h"
#include "DungeonEncounters.h"

namespace {

const SEnemyChoiceTable* ChooseContents(const SDungeonState& dungeon) {
    return FindContents(dungeon.tables.contents,
                        GetTableIndex(dungeon.tables.floors, dungeon.record.floor, dungeon.draws));
}

/// Names the table at fault when a random floor can't be made.
HRESULT NameFaultyTable(HRESULT hr, const SDungeonState& dungeon) {
    const CDungeonSaveData& record = dungeon.record;
    const bool hasFloor = record.floor <= std::ssize(dungeon.tables.floors);
    return NameDataFile(hr, DungeonArchive,
                        hasFloor ? DungeonContentsFile(record.setting) : DungeonFloorsFile(record.place));
}

const SEnemyChoiceTable::Weights& ShownWeights(const SEnemyChoiceTable& contents, MazeObjectKind kind) {
    switch (kind) {
        case MazeObjectKind::Blank:
            return contents.blankShown;
        case MazeObjectKind::Enemy:
            return contents.enemyShown;
        case MazeObjectKind::Treasure:
            return contents.treasureShown;
        case MazeObjectKind::Spring:
            return contents.springShown;
        default:
            return contents.rareShown;
    }
}

/// `shown` are the weights of what it may look like. When they leave a gap, it looks like what it is.
SMazeObject* AppendObject(CMazeObjectTable& objects, MazeObjectKind kind, const SEnemyChoiceTable::Weights& shown,
                          const CDraws& draws) {
    const int look = WeightedPick(draws, shown);
    return objects.Append({.kind = kind, .shownKind = look < 0 ? kind : static_cast<MazeObjectKind>(look)});
}

/// Neither stairs nor quests. Null when nothing else was drawn, or when there is enough of it.
SMazeObject* AppendRandomObject(CMazeObjectTable& objects, const SEnemyChoiceTable& contents, const CDraws& draws) {
    const int drawn = WeightedPick(draws, contents.others);
    const auto kind = static_cast<MazeObjectKind>(drawn);
    if (drawn < 0 || kind == MazeObjectKind::Stairs) {
        LogPrint(Here(), LogType::Error, u"error: no object of kind %d", drawn);
        return nullptr;
    }
    return AppendObject(objects, kind, ShownWeights(contents, kind), draws);
}

/// The new floor takes the old one's place. Returns the old one.
CMaze Enter(SDungeonState& dungeon, CMaze&& maze) {
    CMaze old = std::exchange(dungeon.floor.maze, std::move(maze));
    SetFloorObjectNakami(dungeon);
    dungeon.floor.maze.RandomizeDecor(dungeon.record.setting, dungeon.tables.modes, dungeon.draws);
    return old;
}

bool IsEnemy(MazeObjectKind kind) {
    return kind == MazeObjectKind::Enemy || kind == MazeObjectKind::RareEnemy;
}

/// Maps have no places for the objects of quests. One that chance has put where the party begins moves to another cell.
void ClearStart(SDungeonState& dungeon) {
    CMaze& maze = dungeon.floor.maze;
    const POINT start = dungeon.floor.position;
    maze.objects.Keep(MazeObjectKind::Quest, [&](SMazeObject& object) {
        if (object.cell != start) {
            return true;
        }
        const std::optional<POINT> free = maze.RandomFreeCell(dungeon.draws);
        maze.SetCell(start, 0);
        if (free) {
            maze.MarkObject(object.cell = *free, object.kind);
        }
        return free.has_value();
    });
}

}  // namespace

void SetupObjects(CMazeObjectTable& objects, const SEnemyChoiceTable& contents, const CDraws& draws) {
    constexpr auto Most = static_cast<int>(CMazeObjectTable::Most);
    objects.Clear();
    const int stairs = std::clamp(contents.stairs, 0, Most);
    const int enemies = std::clamp(contents.enemies, 0, Most);
    const int others = std::min(contents.objects, Most) - stairs - enemies;
    if (others < 0) {
        LogFail(E_FAIL);
    }
    for (int i = 0; i < stairs; ++i) {
        AppendObject(objects, MazeObjectKind::Stairs, contents.stairsShown, draws);
    }
    for (int i = 0; i < enemies; ++i) {
        AppendObject(objects, MazeObjectKind::Enemy, contents.enemiesShown, draws);
    }
    for (int i = 0; i < others; ++i) {
        AppendRandomObject(objects, contents, draws);
    }
}

HRESULT MakeRandomFloor(SDungeonState& dungeon, const SEnemyChoiceTable& contents) {
    CMaze maze;
    maze.Alloc(contents.size, contents.size);
    SetupObjects(maze.objects, contents, dungeon.draws);
    maze.Generate(dungeon.draws);
    maze.PlaceObjects(dungeon.draws);
    CMaze old = Enter(dungeon, std::move(maze));
    const std::optional<POINT> start = dungeon.floor.maze.RandomFreeCell(dungeon.draws);
    if (!start) {
        dungeon.floor.maze = std::move(old);
        return LogFail(E_FAIL);
    }
    dungeon.floor.position = *start;
    return S_OK;
}

HRESULT SetupRandomFloor(SDungeonState& dungeon) {
    const SEnemyChoiceTable* const contents = ChooseContents(dungeon);
    if (!contents || contents->size < SmallestMaze || contents->size > LargestMaze) {
        return LogFail(NameFaultyTable(E_FILE_CORRUPT, dungeon));
    }
    TRY(LoadFloorPartyTables(dungeon.record));
    return NameFaultyTable(MakeRandomFloor(dungeon, *contents), dungeon);
}

HRESULT SetupFixedFloor(SDungeonState& dungeon) {
    CMaze maze;
    POINT start = dungeon.floor.position;
    TRY(ParseFixedMap(dungeon.tables.map, maze, start));
    TRY(LoadFloorPartyTables(dungeon.record));
    dungeon.floor.position = start;
    Enter(dungeon, std::move(maze));
    ClearStart(dungeon);
    return S_OK;
}

void SetupEntranceFloor(SDungeonState& dungeon) {
    constexpr std::int32_t RoomSize = 5;
    constexpr POINT Portal{3, 3}, Start{3, 4};
    CMaze& maze = dungeon.floor.maze;
    maze.Alloc(RoomSize + 2, RoomSize + 2);
    maze.SetupRoom(RoomSize);
    maze.RandomizeDecor(dungeon.record.setting, dungeon.tables.modes, dungeon.draws);
    maze.SetDecoration(Portal, 0);
    dungeon.floor.position = Start;
}

const SMazeObject* AddFloorObject(SDungeonState& dungeon) {
    const SEnemyChoiceTable* const contents = ChooseContents(dungeon);
    if (!contents) {
        LogFail(E_FAIL);
        return nullptr;
    }
    CMaze& maze = dungeon.floor.maze;
    SMazeObject* const object = AppendRandomObject(maze.objects, *contents, dungeon.draws);
    if (!object) {
        return nullptr;
    }
    if (!maze.PlaceObject(*object, dungeon.draws) || (IsEnemy(object->kind) && !CreateEnemyNakami(dungeon, *object))) {
        maze.RemoveObject({object->kind, maze.objects.Of(object->kind).size() - 1});
        return nullptr;
    }
    if (dungeon.floor.showsKinds) {
        object->shownKind = object->kind;
    }
    return object;
}

MazeObjectKind GetShownKind(const SDungeonState& dungeon, const SMazeObject& object) {
    const bool isGuarded = IsBossFloor(dungeon.record.floor) && object.kind == MazeObjectKind::Stairs;
    return dungeon.floor.showsKinds || isGuarded ? object.kind : object.shownKind;
}
