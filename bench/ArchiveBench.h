#pragma once

#include <string>

std::string MeasureArchive();
