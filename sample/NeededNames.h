// What the program looks for by itself, without a script or a table that names it.
#pragma once

#include <filesystem>

#include "KnownNames.h"
#include "TableText.h"

/// Throws std::runtime_error for what is missing.
void CheckNeededNames(const std::filesystem::path& sources, const KnownNames& known);

/// Throws SourceMistake for a table that nothing would ever open.
void CheckTableIsNeeded(const TextTable& table);
