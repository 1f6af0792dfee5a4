#pragma once

#include <filesystem>

/// The light of the tower sweeps over the harbour.
void WriteSampleMovie(const std::filesystem::path& data);
