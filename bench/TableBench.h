#pragma once

#include <string>

/// The sample's tables of characters, skills, abilities and items, as start-up loads them.
std::string MeasureTables();

/// The sample game's data, for measurements that need its tables.
std::u16string SampleDataFolder();
