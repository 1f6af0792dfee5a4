#pragma once

#include "StatusMenuQuests.h"

/// Those of the running game, out of the dungeon's record.
std::vector<SStatusMenuQuest> GetActiveQuests();
