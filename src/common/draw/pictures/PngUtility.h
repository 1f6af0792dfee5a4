// PNG files into surfaces and textures, and surfaces into PNG files.
//
// With `create` the target is made to fit; without it a picture larger than the target is refused with
// E_INVALID_DATA. The picture lands in the top left corner, and the rest of the target isn't written. `size` may be
// null and receives the picture's size. `format` is the format argument of surfaces and textures, 0 for the usual one.
// Reading starts where the file stands, so a picture inside an archive is read in place.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/Geometry.h"
#include "direct3d/Direct3DTypes.h"
#include "files/File.h"
#include "user/wag/ImageCodec.h"

class CSSurface;
class CSTexture;
class CSurface;

/// Writes the part of the surface inside `area`, or all of it, at the file's position. The picture is opaque.
HRESULT SurfaceWritePng(File& file, CSurface& surface, const RECT* area = nullptr);

HRESULT PngLoadToSurface(CSSurface& surface, SIZE* size, File& file, D3DFORMAT format, bool create,
                         const CancelPoll& cancelled = {});
HRESULT PngLoadToTexture(CSTexture& texture, SIZE* size, File& file, D3DFORMAT format, bool create,
                         const CancelPoll& cancelled = {});
/// A loose file; the name is relative to the data folder.
HRESULT PngLoadFile(CSTexture& texture, SIZE* size, std::u16string_view name, D3DFORMAT format, bool create,
                    const CancelPoll& cancelled = {});
