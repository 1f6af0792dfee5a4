// Decodes an entry of an opened container into a texture: what direct loads, background loads and texture arrays share.
#pragma once

#include "pictures/WagUtility.h"

class IThreadJobHandlerInterface;

/// With a job's handler the texture is made under its lock, and the decoding stops when the job is cancelled.
/// A texture made for a failed load is released again.
HRESULT WagLoadFrame(CGaf004Loader& reader, CSTexture& texture, SIZE* size, const WagFrame& frame,
                     const CancelPoll& cancelled, IThreadJobHandlerInterface* handler = nullptr);
