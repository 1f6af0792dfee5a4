#pragma once

#include <string>

/// Starts the program itself on the sample game, without a screen.
std::string MeasureStart();
