#pragma once

#include <cstdint>

#include "tasksystem/TaskInfo.h"

/// The scheduler's quit hook: asks whether to end the game while the screen darkens. `confirmed` becomes 1 at once when
/// the player doesn't want to be asked.
HRESULT QuitConfirmationCreate(TaskSlot& slot, int& confirmed);
