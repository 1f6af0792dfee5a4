// The environment settings from inside the game, which stands still behind them.
#pragma once

#include "base/Result.h"

/// E_ROOT_PENDING, and nothing happens, while another screen is about to open.
HRESULT ConfigModeStart();
