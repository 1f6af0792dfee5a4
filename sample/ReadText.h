#pragma once

#include <filesystem>
#include <string>

/// Throws std::runtime_error for a file that can't be read.
std::string ReadText(const std::filesystem::path& path);
