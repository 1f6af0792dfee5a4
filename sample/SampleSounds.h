// The sounds of the sample game, made of plain tones.
#pragma once

#include <filesystem>

/// Writes the packs of music and of effects into the data folder, and the voices into theirs.
void WriteSampleSounds(const std::filesystem::path& data, const std::filesystem::path& voice);
