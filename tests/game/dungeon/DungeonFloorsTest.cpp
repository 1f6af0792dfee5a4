#include "DungeonFloors.h"

#include "DungeonEncounters.h"
#include "DungeonFixture.h"
#include "text/Text.h"

namespace {

constexpr SEnemyChoiceTable::Weights Always(std::size_t kind) {
    SEnemyChoiceTable::Weights weights{};
    weights[kind] = 100;
    return weights;
}

SEnemyChoiceTable Contents(std::int32_t id, std::int32_t size) {
    return {.id = id,
            .size = size,
            .objects = 40,
            .stairs = 1,
            .stairsShown = Always(2),
            .enemies = 8,
            .enemiesShown = {0, 70, 0, 30, 0, 0},
            .others = {20, 20, 0, 30, 10, 20},
            .blankShown = Always(3),
            .enemyShown = Always(1),
            .treasureShown = Always(3),
            .springShown = Always(4),
            .rareShown = Always(5)};
}

std::vector<SKoteiMapData> EmptyMap() {
    SKoteiMapData line;
    line.cells.fill(u"1");
    return std::vector(SKoteiMapData::Size, line);
}

class DungeonFloors : public DungeonFixture {
protected:
    void SetUp() override {
        DungeonFixture::SetUp();
        DungeonRecord().place = 1;
        m_dungeon.tables.contents = {Contents(1, 28)};
        m_dungeon.tables.floors.assign(120, {.contents = {1, 1, 1, 1, 1}});
        PutParties(1, {0, 1, 4, 6});
    }

    /// One for each type, on all floors.
    void PutParties(int place, const std::vector<std::int32_t>& types) {
        std::vector<SPartyAppearance> parties;
        for (const std::int32_t type : types) {
            parties.push_back({.groupName = FromUtf8("type " + std::to_string(type)),
                               .floorFrom = 120,
                               .floorTo = 1,
                               .groupType = type,
                               .appearChance = 50});
        }
        for (const std::string block : {"_001", "_002"}) {
            const std::string name = "0" + std::to_string(place) + block + ".bin";
            Put("dc/DNGApp" + name, parties);
            Put<SPartyAppearanceLV>("dc/DNGAppLV" + name, {});
            Put<SPartyElement>("dc/DNGPList" + name, {});
        }
        for (const char* const name : {"EnchantTable01_S.bin", "EnchantTable01_I.bin", "EnchantTable02_S.bin",
                                       "EnchantTable02_I.bin", "EnchantProb01_S.bin", "EnchantProb01_I.bin"}) {
            Put<SEnchantInfo>("dc/" + std::string(name), {});
        }
    }

    std::size_t Count(MazeObjectKind kind) const { return m_dungeon.floor.maze.objects.Of(kind).size(); }

    SDungeonState m_dungeon{DungeonRecord()};
};

}  // namespace

TEST_F(DungeonFloors, RandomOnesHoldWhatTheirRowSays) {
    for (std::uint32_t seed = 1; seed < 100; ++seed) {
        m_dungeon.draws = SeededDraws(seed);
        ASSERT_EQ(SetupRandomFloor(m_dungeon), S_OK);
        const CMaze& maze = m_dungeon.floor.maze;
        std::size_t objects = 0;
        m_dungeon.floor.maze.objects.ForEach([&](SMazeObject& object) {
            ++objects;
            ASSERT_FALSE(maze.IsWall(object.cell));
            ASSERT_EQ(maze.GetCell(object.cell), 2 << static_cast<int>(object.kind)) << "alone";
            const bool isEnemy = object.kind == MazeObjectKind::Enemy || object.kind == MazeObjectKind::RareEnemy;
            ASSERT_EQ(object.party != nullptr, isEnemy);
        });
        ASSERT_LE(objects, 40u);
        ASSERT_EQ(Count(MazeObjectKind::Stairs), 1u);
        ASSERT_GE(Count(MazeObjectKind::Enemy), 8u);
        ASSERT_TRUE(maze.IsEmpty(m_dungeon.floor.position));
    }
}

TEST_F(DungeonFloors, OneThatCannotBeMadeLeavesTheOldOne) {
    ASSERT_EQ(SetupRandomFloor(m_dungeon), S_OK);
    const POINT position = m_dungeon.floor.position;
    for (const std::int32_t size : {0, -1, 7, 41, 1 << 30}) {
        m_dungeon.tables.contents = {Contents(1, size)};
        EXPECT_EQ(SetupRandomFloor(m_dungeon), E_FILE_CORRUPT) << size;
    }
    m_dungeon.tables.map = EmptyMap();
    m_dungeon.tables.map.pop_back();
    EXPECT_EQ(SetupFixedFloor(m_dungeon), E_FILE_CORRUPT);
    m_dungeon.tables.map = EmptyMap();
    m_dungeon.tables.map[1].cells[1] = u"始";
    m_dungeon.tables.map[2].cells[1] = u"敵普";
    EXPECT_EQ(SetupFixedFloor(m_dungeon), E_FAIL);
    EXPECT_EQ(m_dungeon.floor.maze.Width(), 28);
    EXPECT_EQ(m_dungeon.floor.position, position);
}

TEST_F(DungeonFloors, RowsThatAskForTooMuchGetWhatThereIsRoomFor) {
    SEnemyChoiceTable contents = Contents(1, 28);
    contents.objects = 1 << 30;
    contents.stairs = 5;
    contents.enemies = 100;
    contents.others = {0, 0, 50, 0, 0, 0};
    contents.stairsShown = {};
    CMazeObjectTable objects;
    SetupObjects(objects, contents, SeededDraws(1));
    EXPECT_EQ(objects.Of(MazeObjectKind::Stairs).size(), 1u);
    EXPECT_EQ(objects.Of(MazeObjectKind::Stairs)[0].shownKind, MazeObjectKind::Stairs) << "nothing else was drawn";
    EXPECT_EQ(objects.Of(MazeObjectKind::Enemy).size(), 30u);

    m_dungeon.tables.contents = {Contents(1, SmallestMaze)};
    m_dungeon.tables.contents[0].objects = 100;
    EXPECT_EQ(SetupRandomFloor(m_dungeon), S_OK) << "the party needs a place, too";
}

TEST_F(DungeonFloors, MapsAreReadCellByCell) {
    const struct {
        const char16_t* code;
        std::uint8_t cell, marker;
    } cells[] = {
        {u"1", 1, 0},   {u"0", 0, 0},     {u"", 0, 0},       {u"M5", 0, 5},     {u"MA", 0, 10},
        {u"Mb", 0, 11}, {u"MZ", 0, 0},    {u"壁A", 0, 0x20}, {u"壁p", 1, 0x3F}, {u"壁q", 1, 0},
        {u"壁Q", 0, 0}, {u"壁5", 0, 0},   {u"壁", 0, 0},     {u"送B", 0, 0x41}, {u"送b", 0, 0x51},
        {u"送z", 0, 0}, {u"事", 0, 0},    {u"始", 0, 0},     {u"外", 2, 0},     {u"敵", 4, 0},
        {u"階", 8, 0},  {u"箱普", 16, 0}, {u"箱敵", 16, 0},  {u"快", 32, 0},    {u"希", 64, 0},
    };
    std::vector<SKoteiMapData> map = EmptyMap();
    for (std::size_t i = 0; i < std::size(cells); ++i) {
        map[3].cells[i] = cells[i].code;
    }
    CMaze maze;
    POINT start{9, 9};
    ASSERT_EQ(ParseFixedMap(map, maze, start), S_FALSE) << "some mean nothing";
    for (std::size_t i = 0; i < std::size(cells); ++i) {
        const POINT cell{static_cast<std::int32_t>(i), 3};
        EXPECT_EQ(maze.GetCell(cell), cells[i].cell) << ToUtf8(cells[i].code);
        EXPECT_EQ(maze.GetMarker(cell), cells[i].marker) << ToUtf8(cells[i].code);
    }
    EXPECT_EQ(start, (POINT{17, 3}));
    const std::vector<SMazeObject>& treasures = maze.objects.Of(MazeObjectKind::Treasure);
    ASSERT_EQ(treasures.size(), 2u);
    EXPECT_EQ(treasures[0].grade, 1);
    EXPECT_EQ(treasures[0].shownKind, MazeObjectKind::Treasure);
    EXPECT_EQ(treasures[1].shownKind, MazeObjectKind::Enemy);
}

TEST_F(DungeonFloors, QuestsBringWhatTheyNeedAndKeepClearOfTheStart) {
    m_dungeon.tables.map = EmptyMap();
    m_dungeon.tables.map[5].cells[5] = u"始";
    m_dungeon.tables.map[8].cells[5] = u"0";
    ASSERT_EQ(m_dungeon.encounter.questEnemies.Add(u"nobody"), S_OK);
    ASSERT_EQ(m_dungeon.encounter.questEnemies.Add(u"type 4"), S_OK);
    EXPECT_EQ(m_dungeon.encounter.questEnemies.Add(std::u16string(32, u'x')), S_FALSE);
    ASSERT_EQ(SetupFixedFloor(m_dungeon), S_OK);
    const std::vector<SMazeObject>& quests = m_dungeon.floor.maze.objects.Of(MazeObjectKind::Quest);
    ASSERT_EQ(quests.size(), 1u);
    EXPECT_EQ(quests[0].party->groupType, 4);
    EXPECT_FALSE(quests[0].isSpecialParty);
    EXPECT_EQ(quests[0].cell, (POINT{5, 8}));
    EXPECT_TRUE(m_dungeon.floor.maze.IsEmpty({5, 5}));

    ASSERT_EQ(SetupFixedFloor(m_dungeon), S_OK);
    EXPECT_EQ(Count(MazeObjectKind::Quest), 0u) << "a name counts for one floor";
    for (std::size_t i = 0; i < CQuestQueue::Capacity; ++i) {
        EXPECT_EQ(m_dungeon.encounter.questItems.Add(u"Lamp"), S_OK);
    }
    EXPECT_EQ(m_dungeon.encounter.questItems.Add(u"Lamp"), S_FALSE);
    ASSERT_EQ(SetupFixedFloor(m_dungeon), S_OK);
    EXPECT_EQ(Count(MazeObjectKind::Quest), 1u) << "the others find no free cell";
}

TEST_F(DungeonFloors, GuardiansStandOnEveryTenthFloor) {
    m_dungeon.record.floor = 10;
    Value(u"nDungeonMissionPlace") = 1;  // the last mission's, which has ended
    Value(u"nDungeonMissionBlock") = 1;
    m_dungeon.tables.contents.push_back({.id = 100, .stairsShown = {0, 0, 0, 0, 0, 100}});
    m_dungeon.tables.contents.push_back({.id = 101, .stairsShown = {0, 0, 0, 0, 0, 100}});
    m_dungeon.tables.contents.push_back({.id = 102, .stairsShown = {0, 0, 0, 0, 0, 100}});
    ASSERT_EQ(SetupRandomFloor(m_dungeon), S_OK);
    const SMazeObject& stairs = m_dungeon.floor.maze.objects.Of(MazeObjectKind::Stairs).at(0);
    ASSERT_TRUE(stairs.party);
    EXPECT_EQ(stairs.party->groupType, 6);
    Value(u"nDungeonMissionExecNo") = 1;
    PutParties(1, {0, 8});
    ASSERT_EQ(SetupRandomFloor(m_dungeon), S_OK);
    const SMazeObject& mission = m_dungeon.floor.maze.objects.Of(MazeObjectKind::Stairs).at(0);
    EXPECT_TRUE(mission.isMissionGuardian);
    ASSERT_TRUE(mission.party);
    EXPECT_EQ(mission.party->groupType, 8);
    EXPECT_EQ(Count(MazeObjectKind::RareEnemy), 0u) << "enemies without a party go";
}

TEST_F(DungeonFloors, MoreObjectsComeUntilTheFloorIsFull) {
    ASSERT_EQ(SetupRandomFloor(m_dungeon), S_OK);
    int added = 0;
    for (int i = 0; i < 500; ++i) {
        added += AddFloorObject(m_dungeon) ? 1 : 0;
    }
    EXPECT_GT(added, 40);
    EXPECT_EQ(Count(MazeObjectKind::Treasure), 20u);
    EXPECT_EQ(Count(MazeObjectKind::Enemy), 30u);
}

TEST_F(DungeonFloors, TheEntranceIsASmallRoom) {
    SetupEntranceFloor(m_dungeon);
    EXPECT_EQ(m_dungeon.floor.maze.Width(), 7);
    EXPECT_EQ(m_dungeon.floor.position, (POINT{3, 4}));
    EXPECT_EQ(m_dungeon.floor.maze.GetDecoration({3, 3}), 0);
}
