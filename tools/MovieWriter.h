// Writes movies.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

#include "PictureWriter.h"

struct MovieSource {
    SIZE size;
    int picturesPerSecond = 25;
    double seconds = 0;
    std::function<Picture(double time)> pictureAt;
    std::function<std::int16_t(double time)> sampleAt;  ///< Empty for a silent movie.
};

/// Throws std::runtime_error when the movie can't be written.
void WriteMovie(const std::filesystem::path& path, const MovieSource& source);
