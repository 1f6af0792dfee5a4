#pragma once

#include <filesystem>

/// The sounds that lie in files of their own: the dungeon's, and those of animations.
void WriteSoundFiles(const std::filesystem::path& data);
