#pragma once

#include <string>

/// Random floors of 28 x 28 cells, made from the sample's tables.
std::string MeasureDungeonFloor();

/// A frame in which the party stands, and one in which it turns.
std::string MeasureDungeonView();

/// The view of the next floor, and the same one again after a battle had the video memory.
std::string MeasureDungeonWays();
