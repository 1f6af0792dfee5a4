#pragma once

#include <cstdint>

#include "tasksystem/TaskInfo.h"

/// Plays a movie of the data folder over the whole screen, above the stage and its windows. It is over when the slot is
/// empty again. If it can't be played, the player is told so, and it is skipped.
HRESULT Movie2Create(TaskSlot& slot, CTaskInfo* parent, std::uint32_t number, bool isSkippable);
