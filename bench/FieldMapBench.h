#pragma once

#include <string>

std::string MeasureFieldMap();
