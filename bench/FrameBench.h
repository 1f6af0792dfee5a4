#pragma once

#include <string>

std::string MeasureFirstFrame();
