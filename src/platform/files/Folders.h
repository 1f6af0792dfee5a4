// Where the system keeps things.
#pragma once

#include "files/File.h"

/// The running program's own file.
Path ProgramPath();
/// The user's documents folder, without a separator at its end.
Path DocumentsFolder();
