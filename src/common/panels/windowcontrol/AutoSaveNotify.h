#pragma once

#include "base/Result.h"
#include "savecontrol/SaveWriter.h"

class CSSurface;

/// Tells the player at the upper edge, for some seconds, that the game was saved, once it is. Again: from the start. It
/// needs the art of the system buttons (SystemTrayLoadArt).
HRESULT AutoSaveNotifyShow(const CSaveWriter::Result& written);
/// Saves automatically, with this picture, and tells the player. Nothing stops when it fails; then he is told so.
void AutoSaveWithNotice(CSSurface& thumbnail);
