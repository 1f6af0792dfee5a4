#pragma once

#include <cstdint>

#include "tasksystem/TaskInfo.h"

/// Plays a movie of the data folder over the whole screen, behind figures and windows. It is over when the slot is
/// empty again. One that can't be played is skipped once the player knows it.
HRESULT Movie2Create(TaskSlot& slot, CTaskInfo* parent, std::uint32_t number, bool isSkippable);
