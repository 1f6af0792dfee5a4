#pragma once

#include <string>

/// The command menu of a battle, four against four, while nothing moves.
std::string MeasureBattleMenu();
