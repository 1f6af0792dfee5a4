#pragma once

#include <filesystem>
#include <span>

#include "KnownNames.h"

/// Tables call each other's records by name: throws for one that nothing has, with file and line.
void CheckTableNames(std::span<const std::filesystem::path> folders, const KnownNames& known);
