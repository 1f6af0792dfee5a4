// Decodes an entry of an opened container into a texture: what direct loads, background loads and texture arrays share.
#pragma once

#include "pictures/WagUtility.h"

/// With `isJob` the codes of some failures differ. The caller must not hold a lock: this takes that of CGraphics, under
/// which a change of the display mode calls tasks, and they may wait for jobs. After a failure a texture that was made
/// here is released again.
HRESULT WagLoadFrame(CGaf004Loader& reader, CSTexture& texture, SIZE* size, const WagFrame& frame,
                     const CancelPoll& cancelled, bool isJob = false);
