#pragma once

#include <string>

/// Battles of the rules alone, a few thousand from fixed seeds.
std::string MeasureBattleRules();
