// The sample's dungeon: all that its tables and maps say can be built and fought.
#include "DungeonEncounters.h"
#include "DungeonFloors.h"
#include "SampleData.h"

namespace {

class SampleDungeon : public SampleData {
protected:
    static void Fight(SDungeonState& dungeon, const SMazeObject& object) {
        CBattleParam battle;
        ASSERT_TRUE(EnemyErase(dungeon, object));
        ASSERT_EQ(SetupBattle(dungeon, battle), S_OK);
        ASSERT_TRUE(battle.sides[1].members[0]);
        std::ranges::for_each(battle.sides[1].members, DeleteCharInfo);
    }
};

}  // namespace

TEST_F(SampleDungeon, EveryPlaceHasFloorsAndEnemies) {
    ASSERT_EQ(LoadQuestPartyTables(), S_OK);
    EXPECT_TRUE(FindDungeonPartyAppearance(true, u"The Rat King"));
    for (std::int32_t place = 1; place <= 4; ++place) {
        for (const std::int32_t floor : {1, 10, 57, 120}) {
            SDungeonState dungeon(DungeonRecord());
            dungeon.record.place = place;
            dungeon.record.floor = floor;
            dungeon.record.bt = floor % 2;
            dungeon.record.setting = place % 3 + 1;
            ASSERT_EQ(dungeon.tables.Load(place, dungeon.record.setting), S_OK);
            ASSERT_EQ(SetupRandomFloor(dungeon), S_OK);
            dungeon.floor.maze.objects.ForEach([&](SMazeObject& object) {
                if (object.party) {
                    Fight(dungeon, object);
                }
            });
            EXPECT_EQ(dungeon.floor.maze.objects.Of(MazeObjectKind::Stairs).at(0).party != nullptr, floor % 10 == 0);
        }
    }
}

TEST_F(SampleDungeon, ItsMapsHaveAWayToTheStairs) {
    SDungeonState dungeon(DungeonRecord());
    dungeon.record.place = 1;
    for (const std::int32_t map : {1, 72, 73, 999}) {
        ASSERT_EQ(LoadFixedMap(dungeon.tables.map, map), S_OK);
        ASSERT_EQ(SetupFixedFloor(dungeon), S_OK);
        const CMaze& maze = dungeon.floor.maze;
        std::vector<POINT> reached{dungeon.floor.position};
        for (std::size_t i = 0; i < reached.size(); ++i) {
            const POINT cell = reached[i];
            for (const POINT next : {POINT{cell.x + 1, cell.y}, POINT{cell.x - 1, cell.y}, POINT{cell.x, cell.y + 1},
                                     POINT{cell.x, cell.y - 1}}) {
                if (!maze.IsWall(next) && std::ranges::find(reached, next) == reached.end()) {
                    reached.push_back(next);
                }
            }
        }
        const POINT stairs = maze.objects.Of(MazeObjectKind::Stairs).at(0).cell;
        EXPECT_NE(std::ranges::find(reached, stairs), reached.end()) << map;
    }
}
