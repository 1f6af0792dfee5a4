#pragma once

#include <string>

/// A whole game state into a slot and back.
std::string MeasureSave();
/// How long the game stands still, at most, when it saves itself while it is played: on this disk, and on a slow one.
std::string MeasureKeeping();
/// How long start-up takes to look at all automatic and quick saves.
std::string MeasureRotations();
/// For a party of four heroines, with as many items and skills as they can have.
std::string MeasureRecoveryPoint();
