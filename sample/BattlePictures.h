// The pictures of battles, in the containers that the program looks for.
#pragma once

#include <filesystem>

void WriteBattlePictures(const std::filesystem::path& folder);
