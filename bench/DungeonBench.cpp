#include "DungeonBench.h"

#include <cstdio>

#include "AppFolders.h"
#include "Bench.h"
#include "DungeonEncounters.h"
#include "DungeonFloors.h"
#include "DungeonQuests.h"
#include "GameSaveParts.h"
#include "TableBench.h"
#include "savecontrol/LocalSaveData.h"

std::string MeasureDungeonFloor() {
    constexpr int Floors = 500;
    AppFolders().data = SampleDataFolder();
    JoinGameSaveParts();
    SDungeonState dungeon(DungeonRecord());
    dungeon.record.place = 1;
    bool isMade = Succeeded(dungeon.tables.Load(1, 1)) && Succeeded(LoadFloorPartyTables(dungeon.record));
    const SEnemyChoiceTable* const contents = RowAt(dungeon.tables.contents, 0);
    const double seconds = isMade && contents ? BestOf(3,
                                                       [&] {
                                                           for (int i = 0; i < Floors; ++i) {
                                                               MakeRandomFloor(dungeon, *contents);
                                                           }
                                                       })
                                              : 0;
    isMade = isMade && !dungeon.floor.maze.objects.Of(MazeObjectKind::Enemy).empty();
    AppFolders() = {};
    if (!isMade) {
        return "the sample's dungeon can't be made";
    }
    char line[64];
    std::snprintf(line, sizeof(line), "%.2f ms", seconds * 1000 / Floors);
    return line;
}
