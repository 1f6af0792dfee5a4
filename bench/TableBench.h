#pragma once

#include <string>

/// All of the sample's tables, as start-up loads them.
std::string MeasureTables();
