// First stage of start-up: the log, the folders that the installer recorded, and the place for saves.
#pragma once

#include "files/File.h"

/// False when the installation can't be used; the player has then been told why, or the exit error is recorded.
bool AppStartup();

// The steps of AppStartup, for tests.
bool AppReadRegistry();
bool AppGetSaveFolder();
bool AppCreateSaveFolder();
