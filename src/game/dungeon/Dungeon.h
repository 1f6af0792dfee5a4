// The dungeon: it runs below the story, and its own scripts run in the story's interpreter (AdvScriptContext.h).
#pragma once

#include <cstdint>

#include "tasksystem/TaskInfo.h"

/// What the dungeon asks of the story, its parent.
struct DungeonParentRequest : STaskEvent {
    enum Code : std::int32_t {
        TalkOpen = 0,  ///< The message window comes, for a talk.
        TalkClose = 1,
        TalkClear = 2,
        ScriptStoppedQuery = 3,  ///< Answered with 1 once the script that the dungeon runs has reached its end.
        ScriptStoppedReset = 4,
        BattleSceneClear = 5,  ///< A battle needs the screen.
        BattleSceneRestore = 6,
        ScriptHurry = 7,  ///< Texts pass without waiting.
        EndPlay = 8,
        EndPlayWith = 9,    ///< The slot is to be loaded.
        ChoicesQuery = 10,  ///< Answered with 1 while the player is to choose.
    };

    std::int32_t slot = 0;
};

/// Takes place and setting from the story's variables. Where they are 0, those of the last visit stay, and the
/// variables are set to them. False, with nothing changed, when there is no such dungeon.
bool DungeonChoose();
/// The visit is over when the slot is empty again.
HRESULT DungeonTaskCreate(CTaskInfo& parent, CTaskInfo& scenario, TaskSlot& slot);
