// The map between the places of the story.
#pragma once

#include <cstdint>

#include "tasksystem/TaskInfo.h"

namespace FieldMapFlag {
inline constexpr std::uint32_t NoSave = 1, NoQuickSave = 2;
}

/// It is over when the slot is empty again. `byMouse` tells whether the player uses the mouse, before and afterwards.
HRESULT FieldMapTaskCreate(TaskSlot& slot, CTaskInfo& parent, bool& byMouse, std::uint32_t flags);
/// Whether it can be seen: from then on the story's scripts run beside it.
bool FieldMapIsFinished(const CTaskInfo* map);
HRESULT FieldMapSetInputEnable(CTaskInfo* map, bool enable);
