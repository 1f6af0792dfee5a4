// How the party gets from cell to cell: where a step or a run leads, and how far it has come.
#pragma once

#include "DungeonMaze.h"
#include "DungeonMoveInterface.h"

/// Clockwise; the other way for a negative number.
constexpr std::int32_t TurnFacing(std::int32_t facing, std::int32_t quarters) {
    return (facing - 1 + quarters + 4) % 4 + 1;
}
/// What a command leads to.
struct SDungeonPath {
    std::int32_t cells = 0;  ///< 0 when there is a wall.
    bool isRun = false;
    bool endsRun = false;  ///< The player runs: he must release the key before the next step.

    bool operator==(const SDungeonPath&) const = default;
};
/// A run ends before the first wall or object in its way; what lies right ahead is walked onto like in a single step.
SDungeonPath FindPath(const CMaze& maze, POINT from, std::int32_t facing, std::int32_t sign, bool isRun);

/// A step or a turn in progress. All take the same time.
struct SDungeonMove {
    static constexpr float Length = 250;  ///< Milliseconds at an ordinary pace.
    static constexpr float RunFactor = 8, FastFactor = 4;

    DungeonMoveCommand kind = DungeonMoveCommand::None;
    float progress = 0;
    std::int32_t facing = 1;  ///< Which way a step leads, or where the party looks after a turn.
    std::int32_t sign = 1;    ///< -1 for backwards.
    std::int32_t cells = 0;   ///< More than one for a run.
    std::int32_t cellsDone = 0;
    bool isRunning = false;

    bool IsIdle() const { return kind == DungeonMoveCommand::None; }
    bool IsTurn() const { return kind == DungeonMoveCommand::TurnRight || kind == DungeonMoveCommand::TurnLeft; }
    /// How much of it is done.
    float Share() const { return progress / Length; }
};
