#include "pictures/WagFrameLoad.h"

#include <algorithm>
#include <bit>

#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/LockedPixels.h"
#include "directgraphics/PixelFormat.h"
#include "directgraphics/Texture.h"

namespace {

HRESULT CreateFor(CSTexture& texture, const SGaf004ImageInfo& picture, D3DFORMAT format) {
    const std::uint32_t edge = std::bit_ceil(std::max(picture.width, picture.height));
    return texture.CreateSystemMemory(TheGraphics, edge, format);
}

bool Fits(const CSTexture& texture, const SGaf004ImageInfo& picture, POINT at) {
    const std::int64_t edge = texture.GetEdge();
    return texture.IsCreated() && std::int64_t{at.x} + picture.width <= edge &&
           std::int64_t{at.y} + picture.height <= edge;
}

HRESULT Decode(CGaf004Loader& reader, CSTexture& texture, std::uint32_t entry, const RECT& area,
               const SGsPixelFormatInfo& format, const CancelPoll& cancelled) {
    const LockedPixels pixels(texture, &area);
    if (Failed(pixels.Result())) {
        return LogHr(pixels.Result());
    }
    const SGaf004Target target{.pitch = pixels.Pitch(),
                               .red = format.redMask,
                               .green = format.greenMask,
                               .blue = format.blueMask,
                               .alpha = format.alphaMask,
                               .bytesPerPixel = format.bytesPerPixel,
                               .base = pixels.Bits()};
    return WagErrorToHr(reader.DecodeEntryToSurfaces(entry, {&target, 1}, cancelled));
}

}  // namespace

HRESULT WagLoadFrame(CGaf004Loader& reader, CSTexture& texture, SIZE* size, const WagFrame& frame,
                     const CancelPoll& cancelled, bool isJob) {
    SGaf004EntryInfo info;
    if (const ImageResult result = reader.GetEntryInfo(frame.entry, info); result != ImageResult::Ok) {
        return LogHr(WagErrorToHr(result));
    }
    const SGaf004ImageInfo& picture = info.picture;
    const POINT at = frame.create ? POINT{} : frame.at;
    if (frame.create) {
        if (std::max(picture.width, picture.height) > frame.maxEdge) {
            return LogFail(E_FILE_CORRUPT);
        }
        TRY(LogHr(CreateFor(texture, picture, frame.format)));
    } else if (!Fits(texture, picture, at)) {
        return LogFail(isJob ? E_INVALIDARG : E_FAIL);
    }
    const auto width = static_cast<std::int32_t>(picture.width);
    const auto height = static_cast<std::int32_t>(picture.height);
    const std::optional<SGsPixelFormatInfo> format = GetFormatPixelInfo(texture.GetFormat());
    HRESULT hr = isJob ? E_INVALID_DATA : E_FAIL;
    if (format && format->bytesPerPixel != 0) {
        if (size) {
            *size = {width, height};
        }
        hr = Decode(reader, texture, frame.entry, {at.x, at.y, at.x + width, at.y + height}, *format, cancelled);
    }
    if (Failed(hr) && frame.create) {
        texture.Release();
    }
    return hr;
}
