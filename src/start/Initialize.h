// Second stage of start-up: settings and saves, the desktop, the window and the drawing interface.
#pragma once

#include "Program.h"
#include "base/Result.h"

/// E_CANCELLED when the player chose not to go on, or was told that there is no screen.
HRESULT AppInitialize(SProgram& program);
/// The program was started only for its settings.
void AppSettingsOnly();
