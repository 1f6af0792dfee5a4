#include "DungeonSteps.h"

SDungeonPath FindPath(const CMaze& maze, POINT from, std::int32_t facing, std::int32_t sign, bool isRun) {
    const POINT next = AheadOf(from, facing, sign);
    if (!isRun || !maze.IsEmpty(next)) {
        return {.cells = maze.IsWall(next) ? 0 : 1, .endsRun = isRun};
    }
    SDungeonPath path{.cells = 1, .isRun = true, .endsRun = true};
    while (maze.IsEmpty(AheadOf(from, facing, sign * (path.cells + 1)))) {
        ++path.cells;
    }
    return path;
}
