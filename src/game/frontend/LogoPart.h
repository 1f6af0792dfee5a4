#pragma once

#include "tasksystem/TaskInfo.h"

/// First step of the logo, the first thing to be seen when everything is loaded. The title follows.
STaskResult LogoPartEntry(CTaskInfo& root);
