// Where all data writers put their bytes.
#pragma once

#include <algorithm>
#include <cstddef>
#include <filesystem>
#include <span>
#include <string_view>
#include <vector>

#include "text/Format.h"

/// Writes the file and the folders above it; throws std::runtime_error when that fails.
void WriteDataFile(const std::filesystem::path& path, std::span<const std::byte> bytes);

/// Spreads the things over numbered files, `perFile` in each; `name` is a format that takes the file's number. The
/// first file is written even without things. make(file name, things) gives a file's content.
template <typename Thing, typename Make>
void WriteNumberedFiles(const std::filesystem::path& folder, std::u16string_view name, std::size_t perFile,
                        const std::vector<Thing>& things, Make make) {
    std::size_t first = 0;
    do {
        const std::u16string file = Format(name, first / perFile);
        const std::size_t count = std::min(perFile, things.size() - first);
        WriteDataFile(folder / file, make(file, std::span(things).subspan(first, count)));
        first += count;
    } while (first < things.size());
}
