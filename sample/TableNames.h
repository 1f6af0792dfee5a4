#pragma once

#include <filesystem>
#include <span>

/// Tables call each other's records by name: throws for a name that no record in these folders has, with file and line.
void CheckTableNames(std::span<const std::filesystem::path> folders);
