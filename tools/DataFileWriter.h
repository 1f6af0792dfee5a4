// Where all data writers put their bytes.
#pragma once

#include <cstddef>
#include <filesystem>
#include <span>

/// Writes the file and the folders above it; throws std::runtime_error when that fails.
void WriteDataFile(const std::filesystem::path& path, std::span<const std::byte> bytes);
