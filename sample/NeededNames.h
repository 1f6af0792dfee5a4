// What the program looks for by itself, without a script or a table that names it.
#pragma once

#include <filesystem>

#include "KnownNames.h"
#include "NamedTable.h"
#include "TableText.h"

/// Tables of quests, which the program reads at its start. Those that nobody wrote are empty.
CTableNames QuestTableNames();

/// Throws std::runtime_error for what is missing.
void CheckNeededNames(const std::filesystem::path& sources, const KnownNames& known);

/// Throws SourceMistake for a table that nothing would ever open.
void CheckTableIsNeeded(const TextTable& table);
