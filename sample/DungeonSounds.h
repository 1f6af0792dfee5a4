#pragma once

#include <filesystem>

/// The dungeon's own sounds, and the one that takes the place of what is missing.
void WriteDungeonSounds(const std::filesystem::path& data);
