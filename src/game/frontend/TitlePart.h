#pragma once

#include "tasksystem/TaskInfo.h"

/// First step of the title with its menu.
STaskResult TitlePartEntry(CTaskInfo& root);
