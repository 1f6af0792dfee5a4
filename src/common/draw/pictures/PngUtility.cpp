#include "pictures/PngUtility.h"

#include <algorithm>
#include <bit>
#include <vector>

#include "AppFolders.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/LockedPixels.h"
#include "directgraphics/PixelFormat.h"
#include "directgraphics/Surface.h"
#include "directgraphics/Texture.h"
#include "user/wag/Gaf004Utility.h"
#include "user/wag/PngLoader.h"
#include "user/wag/PngWriter.h"

namespace {

bool Fits(const CSSurface& surface, std::uint32_t width, std::uint32_t height) {
    return surface.GetWidth() >= width && surface.GetHeight() >= height;
}

bool Fits(const CSTexture& texture, std::uint32_t width, std::uint32_t height) {
    return texture.GetEdge() >= std::max(width, height);
}

/// Keeps the surface that is there when it has this size and format.
HRESULT CreateFor(CSSurface& surface, std::uint32_t width, std::uint32_t height, D3DFORMAT format) {
    if (surface.GetWidth() == width && surface.GetHeight() == height &&
        surface.GetFormat() == TheGraphics.ResolveSurfaceFormat(format)) {
        return S_OK;
    }
    return surface.CreateSystemMemory(TheGraphics, width, height, format);
}

HRESULT CreateFor(CSTexture& texture, std::uint32_t width, std::uint32_t height, D3DFORMAT format) {
    const std::uint32_t edge = std::bit_ceil(std::max(width, height));
    if (texture.GetEdge() == edge && texture.GetFormat() == TheGraphics.ResolveTextureFormat(format)) {
        return S_OK;
    }
    return texture.CreateSystemMemory(TheGraphics, edge, format);
}

template <typename Picture>
HRESULT Decode(CPngLoader& png, Picture& picture, const CancelPoll& cancelled) {
    const std::optional<SGsPixelFormatInfo> format = GetFormatPixelInfo(picture.GetFormat());
    if (!format || format->bytesPerPixel == 0) {
        return LogFail(E_FAIL);
    }
    const LockedPixels pixels(picture);
    if (Failed(pixels.Result())) {
        return LogHr(pixels.Result());
    }
    const SImageTarget target{.base = pixels.Bits(),
                              .pitch = pixels.Pitch(),
                              .bytesPerPixel = format->bytesPerPixel,
                              .redMask = format->redMask,
                              .greenMask = format->greenMask,
                              .blueMask = format->blueMask,
                              .alphaMask = format->alphaMask};
    return WagErrorToHr(LogResult(png.DecodeToSurface({&target, 1}, cancelled)));
}

template <typename Picture>
HRESULT Load(Picture& picture, SIZE* size, File& file, D3DFORMAT format, bool create, const CancelPoll& cancelled) {
    FileImageSource source(file);
    TRY(LogHr(source.Begin()));
    CPngLoader png;
    png.Init(&source);
    if (const ImageResult result = png.ReadHeader(); result != ImageResult::Ok) {
        return WagErrorToHr(LogResult(result));
    }
    const std::uint32_t width = png.GetWidth(), height = png.GetHeight();
    if (create) {
        if (std::max(width, height) > MaxImageEdge) {
            return LogFail(E_FILE_CORRUPT);
        }
        TRY(LogHr(CreateFor(picture, width, height, format)));
    } else if (!Fits(picture, width, height)) {
        return LogFail(E_INVALID_DATA);
    }
    if (size) {
        *size = {static_cast<std::int32_t>(width), static_cast<std::int32_t>(height)};
    }
    const HRESULT hr = Decode(png, picture, cancelled);
    if (Failed(hr) && create) {
        picture.Release();
    }
    return hr;
}

/// The surface's pixels as 0xAARRGGBB numbers, row by row.
HRESULT ReadPixels(CSurface& surface, std::vector<std::uint32_t>& argb) {
    const auto width = static_cast<std::int32_t>(surface.GetWidth());
    const auto height = static_cast<std::int32_t>(surface.GetHeight());
    const LockedPixels pixels(surface, nullptr, D3DLOCK_READONLY);
    if (Failed(pixels.Result())) {
        return LogHr(pixels.Result());
    }
    argb.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    const bool copied = GsCopyPixelRows(reinterpret_cast<std::byte*>(argb.data()), width * 4, D3DFMT_A8R8G8B8,
                                        pixels.Bits(), pixels.Pitch(), surface.GetFormat(), width, height);
    return copied ? S_OK : LogFail(E_INVALID_DATA);
}

}  // namespace

HRESULT SurfaceWritePng(File& file, CSurface& surface, const RECT* area) {
    const auto width = static_cast<std::int32_t>(surface.GetWidth());
    const auto height = static_cast<std::int32_t>(surface.GetHeight());
    RECT part{0, 0, width, height};
    if (area) {
        part = RectIntersection(*area, part);
    }
    if (part.IsEmpty()) {
        return LogFail(E_INVALID_DATA);
    }
    std::vector<std::uint32_t> argb;
    TRY(ReadPixels(surface, argb));
    CPngWriter writer;
    writer.Init([&file](std::span<const std::byte> bytes) {
        return Failed(file.Write(bytes.data(), bytes.size())) ? LogFail(ImageResult::WriteFailed) : ImageResult::Ok;
    });
    const auto pixelAt = [&](SImageWritePixel& pixel) {
        const std::size_t row = static_cast<std::size_t>(part.top) + pixel.y;
        const D3DCOLOR color{argb[row * surface.GetWidth() + static_cast<std::size_t>(part.left) + pixel.x]};
        pixel.red = color.Red();
        pixel.green = color.Green();
        pixel.blue = color.Blue();
        pixel.alpha = 255;
    };
    return WagErrorToHr(LogResult(writer.Write(part, pixelAt, PngColorType::Rgba)));
}

HRESULT PngLoadToSurface(CSSurface& surface, SIZE* size, File& file, D3DFORMAT format, bool create,
                         const CancelPoll& cancelled) {
    return Load(surface, size, file, format, create, cancelled);
}

HRESULT PngLoadToTexture(CSTexture& texture, SIZE* size, File& file, D3DFORMAT format, bool create,
                         const CancelPoll& cancelled) {
    return Load(texture, size, file, format, create, cancelled);
}

HRESULT PngLoadFile(CSTexture& texture, SIZE* size, std::u16string_view name, D3DFORMAT format, bool create,
                    const CancelPoll& cancelled) {
    File file;
    TRY(LogHr(file.Open(AppFolders().data + std::u16string(name), FileMode::Read)));
    return PngLoadToTexture(texture, size, file, format, create, cancelled);
}
