#pragma once

#include <filesystem>
#include <string_view>

/// Reads a field map as the program will, and looks for what it shows beside it. Throws what is wrong with its source.
void CheckMap(std::string_view source, const std::filesystem::path& map);
