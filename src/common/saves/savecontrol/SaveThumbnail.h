// The small pictures of the screen that saves carry. A screen that may save asks for the next frame before it opens;
// the picture is made from that frame when something is saved.
#pragma once

#include <cstdint>

#include "base/Result.h"
#include "directgraphics/Surface.h"
#include "files/File.h"

inline constexpr std::uint32_t SaveThumbnailWidth = 100;
inline constexpr std::uint32_t SaveThumbnailHeight = 75;

/// Keeps the next drawn frame, and its mosaic areas.
HRESULT SaveDataCaptureScreen();
/// Whether a frame has been asked for since the game began.
bool SaveDataHasCapture();
/// The kept frame, small, into the surface, or into SaveDataThumbnail() when it is null. What was mosaic on the screen
/// is so in the picture. E_NOT_INITIALISED when no frame was asked for.
HRESULT SaveDataMakeThumbnail(CSSurface* target = nullptr);
/// The last picture that was made without a target.
CSSurface& SaveDataThumbnail();
/// Black, in the size of thumbnails.
HRESULT SaveDataCreateThumbSurface(CSSurface& surface);
/// When a game ends, and at shutdown before the drawing device goes.
void SaveDataReleaseThumbnails();

/// The picture as a PNG, with its length in front.
HRESULT LocalSaveWriteThumbnail(File& file, CSSurface& surface);
/// Without a surface it only goes past the picture. E_INVALID_DATA for one that is larger than the surface.
HRESULT LocalSaveReadThumbnail(File& file, CSSurface* surface);
