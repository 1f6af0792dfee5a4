// The sounds of the sample game, made of plain tones.
#pragma once

#include <filesystem>

/// Writes the packs of music and of effects into the data folder.
void WriteSampleSounds(const std::filesystem::path& data);
