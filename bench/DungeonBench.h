#pragma once

#include <string>

/// Random floors of 28 x 28 cells, made from the sample's tables.
std::string MeasureDungeonFloor();

/// A frame in which the party stands, and one in which it turns.
std::string MeasureDungeonView();

/// How long it takes until the party sees the next floor, and until it sees its floor again after a battle.
std::string MeasureDungeonArrivals();
