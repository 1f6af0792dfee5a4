#pragma once

#include "base/Result.h"

class CSSurface;

/// Tells the player at the upper edge, for some seconds, that the game was saved. Again: from the start. It needs the
/// art of the system buttons (SystemTrayLoadArt).
HRESULT AutoSaveNotifyShow();
/// Saves automatically, with this picture, and tells the player. Nothing stops when it fails; then he was told so.
void AutoSaveWithNotice(CSSurface& thumbnail);
