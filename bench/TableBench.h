#pragma once

#include <string>

/// All of the sample's tables, as start-up loads them.
std::string MeasureTables();

/// The sample game's data, for measurements that need its tables.
std::u16string SampleDataFolder();
