#pragma once

#include <string>

/// From the key until the menu of a full party can be seen, at 60 frames a second.
std::string MeasureStatusMenu();
