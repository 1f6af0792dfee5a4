#pragma once

#include "StatusMenuQuests.h"

/// Those of the running game: its mission, and those that the party has accepted.
std::vector<SStatusMenuQuest> GetActiveQuests();
