#pragma once

#include <string>

/// A whole game state into a slot and back.
std::string MeasureSave();
/// What the running game pays when it keeps itself, at most: on the usual disk, and on a slow one.
std::string MeasureKeeping();
/// Twenty automatic and quick saves, as the start looks at them.
std::string MeasureRotations();
/// Four heroines, with as many items and skills as the party can have.
std::string MeasureRecoveryPoint();
