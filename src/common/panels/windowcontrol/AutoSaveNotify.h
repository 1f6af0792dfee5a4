#pragma once

#include "base/Result.h"

/// Tells the player at the upper edge, for some seconds, that the game was saved. Again: from the start. It needs the
/// art of the system buttons (SystemTrayLoadArt).
HRESULT AutoSaveNotifyShow();
