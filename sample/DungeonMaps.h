#pragma once

#include <filesystem>

/// The floors that are drawn by hand, as loose files of the dungeon's archive.
void WriteDungeonMaps(const std::filesystem::path& texts, const std::filesystem::path& folder);
