#pragma once

#include <string>

/// The user's folder for settings of programs, without a separator at its end.
std::string ConfigFolder();
