// The part that plays the story. The root task only follows its outcome; the adventure itself is a task below
// (AdvWork.h), which other parts can start, too: at a file and label, to show a scene again.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "tasksystem/TaskInfo.h"

/// First step of the adventure. The story goes on where the game state stands.
STaskResult AdvPartEntry(CTaskInfo& root);

struct SAdvStartParam {
    std::u16string_view file;
    std::u16string_view label;
};

/// Where the next game that is loaded, or restarted, goes on instead of where it was saved. The title leads to the
/// epilogue this way. Usually empty.
struct SPendingStart {
    std::u16string file;
    std::u16string label;
};
extern SPendingStart ThePendingStart;

/// What the adventure tells its parent when it has ended. It then stands still until the parent ends it.
struct SAdvPartResult : STaskEvent {
    enum Kind : std::int32_t { LoadSlot = 0, Restart = 1, ReturnToTitle = 2 };

    std::uint32_t slot = 0;  ///< With LoadSlot: the one to be loaded.
};

/// Without a start the story goes on where the game state stands.
HRESULT AdvPartStartAdventureTask(TaskSlot& slot, CTaskInfo& parent, std::uint32_t movePriority,
                                  const SAdvStartParam* start = nullptr);
