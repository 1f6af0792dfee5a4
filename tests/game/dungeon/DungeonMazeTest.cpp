#include "DungeonMaze.h"

#include "DungeonFixture.h"

namespace {

constexpr POINT Sides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

int CountOpen(const CMaze& maze) {
    int open = 0;
    for (std::int32_t y = 0; y < maze.Height(); ++y) {
        for (std::int32_t x = 0; x < maze.Width(); ++x) {
            open += maze.IsWall({x, y}) ? 0 : 1;
        }
    }
    return open;
}

/// Cells that can be reached from a free one.
int CountReached(const CMaze& maze, const CDraws& draws) {
    std::vector<POINT> reached{maze.RandomFreeCell(draws).value()};
    for (std::size_t i = 0; i < reached.size(); ++i) {
        for (const POINT side : Sides) {
            const POINT next{reached[i].x + side.x, reached[i].y + side.y};
            if (!maze.IsWall(next) && std::ranges::find(reached, next) == reached.end()) {
                reached.push_back(next);
            }
        }
    }
    return static_cast<int>(reached.size());
}

bool HasSolidBorder(const CMaze& maze, std::int32_t width) {
    for (std::int32_t i = 0; i < maze.Width(); ++i) {
        for (std::int32_t ring = 0; ring < width; ++ring) {
            const std::int32_t last = maze.Width() - 1 - ring;
            if (!maze.IsWall({i, ring}) || !maze.IsWall({ring, i}) || !maze.IsWall({i, last}) ||
                !maze.IsWall({last, i})) {
                return false;
            }
        }
    }
    return true;
}

}  // namespace

TEST(DungeonMaze, AllOfItCanBeReached) {
    for (const std::int32_t size : {7, 8, 13, 14, 15, 28, 40}) {
        for (std::uint32_t seed = 0; seed < (size == 28 ? 2000u : 200u); ++seed) {
            const CDraws draws = SeededDraws(seed * 7919);
            CMaze maze;
            maze.Alloc(size, size);
            maze.Generate(draws);
            const int open = CountOpen(maze);
            ASSERT_EQ(CountReached(maze, draws), open) << size << ", seed " << seed;
            ASSERT_TRUE(HasSolidBorder(maze, size < 14 ? 1 : 2)) << size << ", seed " << seed;
            ASSERT_GE(open, size < 14 ? (size - 2) * (size - 2) : 4 * 9) << size << ", seed " << seed;
        }
    }
}

TEST(DungeonMaze, ReadsAsWallOutsideAndKeepsWhatIsWrittenInside) {
    CMaze maze;
    maze.Alloc(7, 7);
    maze.SetupRoom(5);
    EXPECT_EQ(CountOpen(maze), 25);
    EXPECT_TRUE(maze.IsEmpty({1, 1}) && maze.IsEmpty({5, 5}));
    EXPECT_EQ(maze.GetCell({7, 0}), CMaze::Outside);
    EXPECT_EQ(maze.GetVariant({-1, 0}), CMaze::Outside);
    maze.SetCell({0, 7}, 0);

    maze.SetVariant({2, 2}, 1);
    maze.SetDecoration({2, 2}, 3);
    EXPECT_EQ(maze.GetVariant({2, 2}), 1);
    EXPECT_EQ(maze.GetDecoration({2, 2}), 3);
    maze.SetDecoration({2, 2}, 0);
    EXPECT_EQ(maze.GetVariant({2, 2}), 0) << "no decoration takes the variant with it";

    maze.Reveal({3, 3}, CMaze::JustSeen);
    maze.Reveal({3, 3}, 100);
    maze.Reveal({3, 3}, CMaze::JustSeen);
    EXPECT_EQ(maze.GetRevealed({3, 3}), 100) << "it never lights up again";

    maze.SetMarker({4, 2}, 5);
    maze.SetMarker({1, 3}, 5);
    EXPECT_EQ(maze.FindMarker(5), (POINT{4, 2}));
    EXPECT_EQ(maze.FindMarker(6), std::nullopt);
}

TEST(DungeonMaze, TakesNoMoreObjectsThanItHasRoomFor) {
    CMaze maze;
    maze.Alloc(4, 4);
    EXPECT_EQ(maze.RandomFreeCell(SeededDraws(1)), std::nullopt) << "all walls";
    maze.SetCell({1, 1}, 0);
    maze.SetCell({2, 2}, 0);
    maze.SetCell({3, 3}, 0);
    for (std::size_t i = 0; i < 20; ++i) {
        ASSERT_TRUE(maze.objects.Append({.kind = MazeObjectKind::Treasure}));
    }
    EXPECT_FALSE(maze.objects.Append({.kind = MazeObjectKind::Treasure}));
    EXPECT_FALSE(maze.objects.Append({.kind = static_cast<MazeObjectKind>(-1)}));
    EXPECT_FALSE(maze.objects.Append({.kind = static_cast<MazeObjectKind>(7)}));
    maze.PlaceObjects(SeededDraws(1));
    const std::vector<SMazeObject>& treasures = maze.objects.Of(MazeObjectKind::Treasure);
    ASSERT_EQ(treasures.size(), 2u) << "the third free cell is for the party";

    const POINT cell = treasures[1].cell;
    const auto found = maze.objects.FindAt(cell);
    ASSERT_TRUE(found);
    EXPECT_EQ(CMazeObjectTable::MazeObjectIndex(*found), 61 + found->index);
    maze.RemoveObject(*found);
    EXPECT_TRUE(maze.IsEmpty(cell));
    EXPECT_FALSE(maze.objects.FindAt(cell));
    EXPECT_EQ(maze.GetCell(treasures[0].cell), 16);
}
