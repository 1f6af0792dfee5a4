// How much of the dungeon is open. An area is ten floors of one of the four places. Three of them open as the story
// goes on, the last one as the party gets down.
#pragma once

#include <cstdint>

#include "DungeonDraws.h"

/// How far the story has come, at its difficulty.
std::int32_t DungeonGetChapterProgress();
/// How many areas of a place the story allows; -1 for one that doesn't exist.
std::int32_t GetOpenArea(std::int32_t place);
/// Opens what the story allows now, as far as the party has come. Returns the places that changed, by bits.
std::uint32_t DungeonUpdateOpenAreas();
void DungeonUpdatePlace4OpenArea();
/// The party has come to a floor.
void RecordFloorReached(std::int32_t place, std::int32_t floor);

/// Draws who says what at the dungeon's entrance, and leaves that in the story's variables. Settings count from 0 here.
HRESULT DungeonChooseEnterTalk(std::int32_t setting, const CDraws& draws);
