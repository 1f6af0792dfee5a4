#include "DungeonSteps.h"

#include <gtest/gtest.h>

namespace {

/// A corridor from (1, 1) to (7, 1), with an enemy on its last cell but one.
CMaze Corridor() {
    CMaze maze;
    maze.Alloc(9, 3);
    for (std::int32_t x = 1; x <= 7; ++x) {
        maze.SetCell({x, 1}, 0);
    }
    maze.MarkObject({6, 1}, MazeObjectKind::Enemy);
    return maze;
}

constexpr std::int32_t North = 1, East = 2, West = 4;

}  // namespace

TEST(DungeonSteps, RunsEndBeforeWhatIsInTheWay) {
    const struct {
        const char* name;
        POINT from;
        std::int32_t facing, sign;
        bool isRun;
        SDungeonPath path;
    } cases[] = {
        {"a step", {1, 1}, East, 1, false, {.cells = 1}},
        {"backwards", {2, 1}, East, -1, false, {.cells = 1}},
        {"a step into a wall", {1, 1}, North, 1, false, {.cells = 0}},
        {"a run to an enemy", {1, 1}, East, 1, true, {.cells = 4, .isRun = true, .endsRun = true}},
        {"a run to a wall", {4, 1}, West, 1, true, {.cells = 3, .isRun = true, .endsRun = true}},
        {"a run backwards", {4, 1}, East, -1, true, {.cells = 3, .isRun = true, .endsRun = true}},
        {"an enemy right ahead", {5, 1}, East, 1, true, {.cells = 1, .endsRun = true}},
        {"a wall right ahead", {1, 1}, West, 1, true, {.cells = 0, .endsRun = true}},
    };
    const CMaze maze = Corridor();
    for (const auto& [name, from, facing, sign, isRun, path] : cases) {
        EXPECT_EQ(FindPath(maze, from, facing, sign, isRun), path) << name;
    }
}

TEST(DungeonSteps, TurnsGoRound) {
    EXPECT_EQ(TurnFacing(North, -1), West);
    EXPECT_EQ(TurnFacing(West, 1), North);
    EXPECT_EQ(TurnFacing(North, 1), East);
}
