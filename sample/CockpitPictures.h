// What the dungeon's cockpit shows: its pictures, the party that walks in it, and what is played there.
#pragma once

#include <filesystem>
#include <vector>

#include "Fighters.h"

void WriteCockpit(const std::filesystem::path& sources, const std::filesystem::path& data,
                  const std::vector<Fighter>& fighters);
