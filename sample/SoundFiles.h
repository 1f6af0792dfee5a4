#pragma once

#include <filesystem>
#include <string>

/// The sounds that lie in files of their own: the dungeon's, and those of animations.
void WriteSoundFiles(const std::filesystem::path& data);

/// Throws std::runtime_error for one that no animation can call.
void CheckAnimationSound(const std::string& name);
