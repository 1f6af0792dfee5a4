// Writes the file that names all variables of the story. Its source has a line for each:
//
//     # a comment
//     global nCleared      a value that all games share
//     local rv             a value of one game
//
// The order gives the variables their places; new ones go to the end of their kind, so that scripts which were compiled
// before stay right.
#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

#include "scenariocontrol/TevVariableDataBase.h"

/// Throws std::runtime_error with the line of a mistake.
CTevVariableDataBase ParseVariableSource(std::string_view source);
std::vector<std::byte> WriteVariableFile(const CTevVariableDataBase& variables);
