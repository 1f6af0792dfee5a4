#pragma once

#include <filesystem>

/// The corridors of the four places, what stands in them, and the pictures of the map and of the dungeon's fades.
void WriteDungeonScenes(const std::filesystem::path& texts, const std::filesystem::path& data);
