#include "MazeView.h"

#include "AppFolders.h"
#include "SceneAssembler.h"
#include "TestFiles.h"
#include "TestGraphics.h"
#include "directgraphics/Scene.h"

namespace {

constexpr D3DCOLOR Red = D3DCOLOR::Argb(255, 200, 0, 0), Green = D3DCOLOR::Argb(255, 0, 200, 0),
                   Blue = D3DCOLOR::Argb(255, 0, 0, 200), Bright = D3DCOLOR::Argb(255, 255, 255, 255),
                   Yellow = D3DCOLOR::Argb(255, 200, 200, 0), Nothing = D3DCOLOR::Argb(255, 0, 0, 0);

/// Walls are red, floors green and ceilings blue; every third look has yellow walls.
const std::string Cell = R"(
material paint unlit nofog
material under unlit nofog inside
mesh :壁_01
  wall paint size 72 81 0 at 0 40.5 0 color 200 0 0
mesh :壁_03
  wall paint size 72 81 0 at 0 40.5 0 color 200 200 0
mesh :下_01
  plane paint size 72 0 72 color 0 200 0
mesh :上_01
  plane under size 72 0 72 at 0 81 0 color 0 0 200
)";
const std::string Thing = R"(
material paint unlit nofog
mesh ball
  box paint size 8 8 8
object ball
)";

/// Walls are '#', and the party stands on '@'.
class MazeView : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        m_oldFolders = AppFolders();
        AppFolders().data = m_folder.Root();
        m_folder.Put("DG/du01.vgs", AssembleScene(Cell, {}));
        for (const char* const scene : {"DG/enc01.vgs", "DG/eff01.vgs", "DG/eff02.vgs"}) {
            m_folder.Put(scene, AssembleScene(Thing, {}));
        }
        ASSERT_EQ(m_view.Load(1), S_OK);
        HRESULT failure = S_OK;
        ASSERT_TRUE(m_view.IsLoaded(failure));
        ASSERT_EQ(m_view.LoadScenes(false), S_OK);
    }
    void TearDown() override {
        AppFolders() = m_oldFolders;
        GraphicsFixture::TearDown();
    }

    void Build(const std::vector<std::string>& rows) {
        CMaze& maze = m_dungeon.floor.maze;
        maze.Alloc(static_cast<std::int32_t>(rows.front().size()), static_cast<std::int32_t>(rows.size()));
        for (POINT cell; cell.y < maze.Height(); ++cell.y) {
            for (cell.x = 0; cell.x < maze.Width(); ++cell.x) {
                const char drawn = rows.at(static_cast<std::size_t>(cell.y)).at(static_cast<std::size_t>(cell.x));
                maze.SetCell(cell, drawn == '#' ? 1 : 0);
                m_dungeon.floor.position = drawn == '@' ? cell : m_dungeon.floor.position;
            }
        }
    }
    /// In the middle of the screen.
    D3DCOLOR Look(std::int32_t facing) {
        m_view.BuildView(m_dungeon, facing);
        m_view.ResetCamera(facing);
        return Draw().At(400, 300);
    }
    Pixels Draw() {
        BeginOn(Black);
        EXPECT_EQ(m_view.Draw(), S_OK);
        return EndAndRead();
    }

    TempFolder m_folder;
    SAppFolders m_oldFolders;
    CDungeonSaveData m_record;
    SDungeonState m_dungeon{m_record};
    CMazeView m_view;
};

}  // namespace

TEST_F(MazeView, ShowsWallsWhereTheyStand) {
    Build({"#####", "#..##", "##@##", "##.##", "##.##", "##.##", "##.##", "##.##"});
    EXPECT_EQ(Look(1), Red) << "two cells ahead";
    EXPECT_EQ(Look(2), Red) << "beside the party";
    EXPECT_EQ(Look(3), Nothing) << "the corridor goes on, farther than one can see";
    const Pixels corridor = Draw();
    EXPECT_EQ(corridor.At(400, 590), Green);
    EXPECT_EQ(corridor.At(400, 10), Blue);
    EXPECT_EQ(corridor.At(10, 300), Red);
}

TEST_F(MazeView, EachCellHasItsLook) {
    Build({"###", "#@#", "###"});
    m_dungeon.floor.maze.SetVariant({1, 1}, 1);
    EXPECT_EQ(Look(1), Red) << "a look that the scene doesn't have";
    m_dungeon.floor.maze.SetVariant({1, 1}, 2);
    EXPECT_EQ(Look(1), Yellow);
}

TEST_F(MazeView, ObjectsAreSeenWhereTheyStandAndGoWhenTheyAreRemoved) {
    Build({"#####", "#.@.#", "#####"});
    CMaze& maze = m_dungeon.floor.maze;
    ASSERT_TRUE(maze.PlaceFixedObject({.kind = MazeObjectKind::Treasure, .cell = {3, 1}}));
    EXPECT_EQ(Look(2), Bright);
    EXPECT_EQ(Look(4), Red);
    maze.RemoveObject({MazeObjectKind::Treasure, 0});
    EXPECT_EQ(Look(2), Red);
    maze.SetCell({3, 1}, 2);
    EXPECT_EQ(Look(2), Red) << "a mark without an object, as after a quest's battle";
}

TEST_F(MazeView, TheCameraWalksAndTurns) {
    Build({"####", "#@.#", "####"});
    m_view.BuildView(m_dungeon, 2);
    m_view.StepCamera(2, 2, 0);
    const D3DCOLOR before = Draw().At(400, 100);
    m_view.StepCamera(2, 2, 1);
    const Pixels after = Draw();
    EXPECT_EQ(before, Blue);
    EXPECT_EQ(after.At(400, 100), Red) << "the wall at the end comes nearer";

    m_view.BuildView(m_dungeon, 1, true);
    m_view.TurnCamera(2, -45);
    const Pixels turning = Draw();
    EXPECT_EQ(turning.At(100, 300), Red) << "the wall beside the party is there while it turns";
}

TEST_F(MazeView, ScenesThatAreMissingAreFailures) {
    EXPECT_TRUE(Failed(m_view.Load(2)));
}
