// How a floor is made: at random, from a map that was drawn by hand, or as the room where the player chooses one.
//
// A floor that can't be made is a failure and leaves the old one as it is.
#pragma once

#include "DungeonState.h"

// Cells of a random floor's side.
inline constexpr std::int32_t SmallestMaze = 8, LargestMaze = SKoteiMapData::Size;

HRESULT SetupRandomFloor(SDungeonState& dungeon);
/// The same, but with these contents, and with the parties that are already loaded.
HRESULT MakeRandomFloor(SDungeonState& dungeon, const SEnemyChoiceTable& contents);
/// From the map that the tables hold.
HRESULT SetupFixedFloor(SDungeonState& dungeon);
void SetupEntranceFloor(SDungeonState& dungeon);
/// Adds a random object while the party is on the floor. Null when none has come.
const SMazeObject* AddFloorObject(SDungeonState& dungeon);
/// What the map shows for an object.
MazeObjectKind GetShownKind(const SDungeonState& dungeon, const SMazeObject& object);

/// Every tenth floor has a guardian before its stairs.
inline bool IsBossFloor(std::int32_t floor) {
    return floor % CDungeonSaveData::FloorsOfAnArea == 0;
}

/// What a floor of these contents holds, without places yet.
void SetupObjects(CMazeObjectTable& objects, const SEnemyChoiceTable& contents, const CDraws& draws);
/// Fills a maze from the lines of a map. `start` stays where it is when the map names none. S_FALSE when something in
/// the map means nothing or finds no room; an object whose second character means nothing is a failure.
HRESULT ParseFixedMap(const std::vector<SKoteiMapData>& lines, CMaze& maze, POINT& start);
/// Whether a cell of such a map means something.
bool IsFixedMapSign(std::u16string_view code);
