// The first steps of the root task: they load what every screen needs while the wait screen shows, and hand over to the
// logo. A second row of steps starts a game.
#pragma once

#include "tasksystem/TaskInfo.h"

STaskResult InitialFirstProc(CTaskInfo& root);

/// From the title, or from a running adventure: the saved game of TheRestoreSlot, or the story from its
/// beginning.
STaskResult InitialRestartProc(CTaskInfo& root);
