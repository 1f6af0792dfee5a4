#pragma once

#include <cstdint>

#include "tasksystem/TaskInfo.h"

/// The scheduler's quit hook: asks whether to end the game while the screen darkens. `confirmed` becomes 1 when the
/// player agrees, or at once when he doesn't want to be asked.
HRESULT QuitConfirmationCreate(TaskSlot& slot, int& confirmed);
