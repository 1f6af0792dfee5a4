// The backlog: what the player has read, page by page, over the softened game. Choosing a page speaks it again.
#pragma once

#include "base/Result.h"

/// Holds the game until the player returns. The last page gets the focus, unless `byMouse` says that the player uses
/// the mouse. S_FALSE: another modal screen is about to open, and this one doesn't.
HRESULT BackLogOpen(bool byMouse);
/// At shutdown.
void BackLogReleaseTexture();
