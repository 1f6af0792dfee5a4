#include "DungeonMap.h"

#include "AppFolders.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "TestGraphics.h"

namespace {

constexpr POINT Party{120, 260};  // in the middle of its tile
constexpr std::int32_t Tile = 16;

/// Another colour for each pixel.
D3DCOLOR PartySign(int x, int y) {
    return D3DCOLOR::Argb(255, static_cast<std::uint8_t>(16 * x), static_cast<std::uint8_t>(16 * y), 128);
}

/// The other pictures are white, but for walls, which are black.
class DungeonMap : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        m_oldFolders = AppFolders();
        AppFolders().data = m_folder.Root();
        for (int number = 1; number <= 10; ++number) {
            const D3DCOLOR color = D3DCOLOR::From(number == 2 ? Black : White, 255);
            m_folder.Put("dgsg/dmc0" + std::string(number < 10 ? "0" : "") + std::to_string(number) + ".png",
                         EncodePng(Picture(16, 16, [color](int, int) { return color; })));
        }
        m_folder.Put("dgsg/dmc003.png", EncodePng(Picture(Tile, Tile, PartySign)));
        m_map.Load();
        CMaze& maze = m_dungeon.floor.maze;
        maze.Alloc(9, 9);
        maze.SetupRoom(7);
        m_dungeon.floor.position = {4, 4};
    }
    void TearDown() override {
        AppFolders() = m_oldFolders;
        GraphicsFixture::TearDown();
    }

    void Reveal(std::uint8_t value) {
        for (POINT cell{0, 2}; cell.y <= 6; ++cell.y) {
            for (cell.x = 2; cell.x <= 6; ++cell.x) {
                m_dungeon.floor.maze.Reveal(cell, value);
            }
        }
    }
    /// What is shown so many cells from the party.
    D3DCOLOR At(std::int32_t x, std::int32_t y) {
        BeginOn(Black);
        EXPECT_EQ(m_map.Draw(m_dungeon, 0), S_OK);
        return EndAndRead().At(Party.x + x * Tile, Party.y + y * Tile);
    }

    TempFolder m_folder;
    SAppFolders m_oldFolders;
    CDungeonSaveData m_record;
    SDungeonState m_dungeon{m_record};
    CDungeonMap m_map;
};

}  // namespace

TEST_F(DungeonMap, ShowsWhatWasSeen) {
    EXPECT_EQ(At(2, 2).Red(), 0);
    Reveal(1);
    EXPECT_NEAR(At(2, 2).Red(), 128, 1);
    EXPECT_EQ(At(3, 2).Red(), 0);
    m_map.Show(false);
    EXPECT_EQ(At(2, 2).Red(), 0);
}

TEST_F(DungeonMap, TheSignOfThePartyFillsItsTile) {
    BeginOn(Black);
    EXPECT_EQ(m_map.Draw(m_dungeon, 0), S_OK);
    const auto screen = EndAndRead();
    for (const auto& [x, y] : {POINT{0, 0}, {Tile - 1, 0}, {0, Tile - 1}, {Tile - 1, Tile - 1}}) {
        EXPECT_EQ(screen.At(Party.x - Tile / 2 + x, Party.y - Tile / 2 + y), PartySign(x, y)) << x << ", " << y;
    }
}

TEST_F(DungeonMap, NewCellsAreBrightAndSettle) {
    Reveal(CMaze::JustSeen);
    EXPECT_EQ(At(2, 2).Red(), 255);
    int updates = 0;
    while (m_dungeon.floor.maze.GetRevealed({6, 6}) > 16) {
        m_map.Update(m_dungeon.floor.maze);
        ++updates;
    }
    EXPECT_EQ(updates, 15);
    EXPECT_NEAR(At(2, 2).Red(), 128, 1);
    EXPECT_GT(m_dungeon.floor.maze.GetRevealed({6, 6}), 0) << "it stays known";
}

TEST_F(DungeonMap, ObjectsHaveTheColourOfWhatTheyLookLike) {
    constexpr D3DCOLOR Treasure = D3DCOLOR::Argb(255, 238, 238, 53), Enemy = D3DCOLOR::Argb(255, 73, 36, 85);
    CMaze& maze = m_dungeon.floor.maze;
    maze.PlaceFixedObject({.kind = MazeObjectKind::Enemy, .shownKind = MazeObjectKind::Treasure, .cell = {6, 6}});
    EXPECT_EQ(At(2, 2).Red(), 0) << "nobody has seen it";
    Reveal(1);
    EXPECT_EQ(At(2, 2), Treasure);
    m_dungeon.floor.showsKinds = true;
    EXPECT_EQ(At(2, 2), Enemy);
    m_record.floor = 10;
    maze.PlaceFixedObject({.kind = MazeObjectKind::Stairs, .cell = {2, 2}, .isMissionGuardian = true});
    EXPECT_EQ(At(-2, -2), D3DCOLOR::Argb(255, 180, 15, 100));
}

TEST_F(DungeonMap, TheCellAheadPulsesUnlessItIsAWall) {
    Reveal(1);
    const std::uint8_t ahead = At(0, -1).Blue();
    EXPECT_GT(ahead, 128);
    m_dungeon.floor.facing = 2;
    EXPECT_NEAR(At(0, -1).Blue(), 128, 1);
    m_dungeon.floor.maze.SetCell({5, 4}, CMaze::Wall);
    EXPECT_EQ(At(1, 0).Blue(), 0);
}
