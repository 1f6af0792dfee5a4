// Decodes an entry of an opened container into a texture: what direct loads, background loads and texture arrays share.
#pragma once

#include "pictures/WagUtility.h"

/// Jobs answer with codes of their own when the picture doesn't fit. No lock may be held: the screen's format is asked
/// for, and a screen that changes its mode may be waiting for jobs. A texture made for a failed load is released again.
HRESULT WagLoadFrame(CGaf004Loader& reader, CSTexture& texture, SIZE* size, const WagFrame& frame,
                     const CancelPoll& cancelled, bool isJob = false);
