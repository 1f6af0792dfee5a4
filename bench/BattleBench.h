#pragma once

#include <string>

/// Battles of the rules alone, a few thousand from fixed seeds.
std::string MeasureBattleRules();
/// At the command menu: the time of a frame, and what it allocates.
std::string MeasureBattleFrame();
