#include "directgraphics/GsCopy.h"

#include <algorithm>
#include <cstring>

#include "app/Log.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/LockedPixels.h"
#include "directgraphics/PixelFormat.h"

namespace {

HRESULT GetFirstLevel(const CTexture& texture, std::shared_ptr<IDirect3DSurface9>& surface) {
    return texture.IsCreated() ? texture.GetSurfaceLevel(0, surface) : LogFail(E_INVALIDARG);
}

void FillRow(std::byte* row, std::int32_t width, std::uint32_t pixel, std::uint32_t bytesPerPixel) {
    if (bytesPerPixel == 2) {
        std::fill_n(reinterpret_cast<std::uint16_t*>(row), width, static_cast<std::uint16_t>(pixel));
    } else {
        std::fill_n(reinterpret_cast<std::uint32_t*>(row), width, pixel);
    }
}

}  // namespace

HRESULT GsCopySurfaceRect(IDirect3DSurface9* destination, std::int32_t x, std::int32_t y, IDirect3DSurface9* source,
                          const std::optional<RECT>& area) {
    if (!destination || !source) {
        return LogFail(E_INVALIDARG);
    }
    D3DSURFACE_DESC to, from;
    TRY(LogHr(destination->GetDesc(to)));
    TRY(LogHr(source->GetDesc(from)));
    const RECT sourceRect =
        area.value_or(RECT{0, 0, static_cast<std::int32_t>(from.Width), static_cast<std::int32_t>(from.Height)});
    if (sourceRect.IsEmpty()) {
        return LogFail(E_INVALIDARG);
    }
    const RECT destinationRect{x, y, x + sourceRect.Width(), y + sourceRect.Height()};

    const LockedPixels toPixels(*destination, &destinationRect);
    if (Failed(toPixels.Result())) {
        return LogHr(toPixels.Result());
    }
    const LockedPixels fromPixels(*source, &sourceRect, D3DLOCK_READONLY);
    if (Failed(fromPixels.Result())) {
        return LogHr(fromPixels.Result());
    }
    const bool copied = GsCopyPixelRows(toPixels.Bits(), toPixels.Pitch(), to.Format, fromPixels.Bits(),
                                        fromPixels.Pitch(), from.Format, sourceRect.Width(), sourceRect.Height());
    return copied ? S_OK : LogFail(E_FAIL);
}

HRESULT GsCopySurfaceRect(const CSurface& destination, std::int32_t x, std::int32_t y, const CSurface& source,
                          const std::optional<RECT>& area) {
    return GsCopySurfaceRect(destination.GetSurface().get(), x, y, source.GetSurface().get(), area);
}

HRESULT GsCopyFromTextureLevel(const CTexture& destination, std::int32_t x, std::int32_t y, const CTexture& source,
                               const std::optional<RECT>& area) {
    std::shared_ptr<IDirect3DSurface9> to, from;
    TRY(GetFirstLevel(destination, to));
    TRY(GetFirstLevel(source, from));
    return GsCopySurfaceRect(to.get(), x, y, from.get(), area);
}

HRESULT GsCopySurfaceToTexture(const CTexture& destination, std::int32_t x, std::int32_t y, const CSurface& source,
                               const std::optional<RECT>& area) {
    std::shared_ptr<IDirect3DSurface9> to;
    TRY(GetFirstLevel(destination, to));
    return GsCopySurfaceRect(to.get(), x, y, source.GetSurface().get(), area);
}

HRESULT GsCopyFromBackBuffer(const CTexture& destination, std::int32_t x, std::int32_t y, CGraphics& graphics,
                             const std::optional<RECT>& area) {
    std::shared_ptr<IDirect3DSurface9> to;
    TRY(GetFirstLevel(destination, to));
    CSSurface frame;
    TRY(frame.CreateSystemMemory(graphics, graphics.GetWidth(), graphics.GetHeight()));
    TRY(graphics.CopyBackBufferToSurface(frame.GetSurface().get()));
    return GsCopySurfaceRect(to.get(), x, y, frame.GetSurface().get(), area);
}

HRESULT GsFillSurfaceRect(IDirect3DSurface9* surface, COLORREF color, std::uint8_t alpha,
                          const std::optional<RECT>& area) {
    if (!surface) {
        return LogFail(E_INVALIDARG);
    }
    D3DSURFACE_DESC desc;
    TRY(LogHr(surface->GetDesc(desc)));
    const std::optional<SGsPixelFormatInfo> info = GetFormatPixelInfo(desc.Format);
    if (!info || info->bytesPerPixel == 0) {
        return LogFail(E_FAIL);
    }
    RECT rect{0, 0, static_cast<std::int32_t>(desc.Width), static_cast<std::int32_t>(desc.Height)};
    if (area) {
        rect = RectIntersection(*area, rect);
    }
    if (rect.IsEmpty()) {
        return S_OK;
    }
    const LockedPixels pixels(*surface, &rect);
    if (Failed(pixels.Result())) {
        return LogHr(pixels.Result());
    }
    const std::uint32_t pixel = GsConvertColorRgb(desc.Format, color, alpha);
    for (std::int32_t y = 0; y < rect.Height(); ++y) {
        FillRow(pixels.Row(y), rect.Width(), pixel, info->bytesPerPixel);
    }
    return S_OK;
}

HRESULT GsFillTextureRect(const CTexture& texture, COLORREF color, std::uint8_t alpha,
                          const std::optional<RECT>& area) {
    std::shared_ptr<IDirect3DSurface9> surface;
    TRY(GetFirstLevel(texture, surface));
    return GsFillSurfaceRect(surface.get(), color, alpha, area);
}
