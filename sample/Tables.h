#pragma once

#include <filesystem>

/// The archive of the game's tables: every one that the texts describe, and the others empty.
void WriteGameTables(const std::filesystem::path& texts, const std::filesystem::path& archive);
