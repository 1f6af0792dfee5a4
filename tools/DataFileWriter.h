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

/// As many files as the program looks for, `perFile` things in each and their number in `name`. The first one is there
/// without things, too. make(file name, things) gives their content.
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
