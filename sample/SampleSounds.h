// The sounds of the sample game, made of plain tones.
#pragma once

#include <filesystem>

#include "Names.h"

/// Writes the packs of music and of effects into the data folder, and the voices into theirs. A name is an Ogg Vorbis
/// file in the folder "sounds"; without one, the sample's own tones are played.
void WriteSampleSounds(const SampleNames& names, const std::filesystem::path& sources,
                       const std::filesystem::path& data, const std::filesystem::path& voice);
