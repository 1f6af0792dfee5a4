// The dungeon: it runs below the story, and its own scripts run in the story's interpreter (AdvScriptContext.h).
#pragma once

#include "tasksystem/TaskInfo.h"

/// It is over when the slot is empty again.
HRESULT DungeonTaskCreate(CTaskInfo& parent, CTaskInfo& scenario, TaskSlot& slot);
