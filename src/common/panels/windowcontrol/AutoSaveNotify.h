#pragma once

#include "base/Result.h"
#include "savecontrol/SaveWriter.h"

class CSSurface;

/// Once `written` is ready, a notice at the upper edge tells the player for some seconds that the game was saved. One
/// that is still shown starts anew. It needs the art of the system buttons (SystemTrayLoadArt).
HRESULT AutoSaveNotifyShow(const CSaveWriter::Result& written);
/// Saves automatically, with this picture, and tells the player whether it worked. The game goes on in either case.
void AutoSaveWithNotice(CSSurface& thumbnail);
