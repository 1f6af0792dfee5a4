#pragma once

#include <filesystem>

/// The four places, as battles call them.
inline constexpr const char* DungeonStages[] = {"du01", "du02", "du03", "du04"};

/// The corridors and battlefields of the four places, what stands there, and the pictures of the map and of the fades.
void WriteDungeonScenes(const std::filesystem::path& texts, const std::filesystem::path& data);
