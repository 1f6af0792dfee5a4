// The quests that the party has accepted, as the quest page shows them. The dungeon keeps them, which this room can't
// see: start-up sets the function that lists them.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct SStatusMenuQuest {
    /// What the quest wants, and how far it has come.
    struct SCount {
        std::u16string name;
        std::int32_t done = 0, wanted = 0;
    };

    std::u16string title, client, text;
    std::vector<SCount> counts;
    bool isCompleted = false;
};

extern std::vector<SStatusMenuQuest> (*ListActiveQuests)();
