// What the program wants of a table's rows, beyond names that exist.
#pragma once

#include "KnownNames.h"
#include "TableText.h"

/// Throws std::runtime_error or SourceMistake for rows with which the game couldn't begin or go on.
void CheckTableRows(const TextTable& table, const KnownNames& known);
