#pragma once

#include <string>

/// The transition that draws the most.
std::string MeasureTransition();
std::string MeasureFocusLines();
