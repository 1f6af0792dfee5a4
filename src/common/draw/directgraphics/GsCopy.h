// Copies and fills by the processor, between surfaces and textures of any supported format. An area must lie inside its
// picture; without an area the whole picture is meant.
#pragma once

#include <optional>

#include "direct3d/Direct3D.h"

class CGraphics;
class CSurface;
class CTexture;

HRESULT GsCopySurfaceRect(IDirect3DSurface9* destination, std::int32_t x, std::int32_t y, IDirect3DSurface9* source,
                          const std::optional<RECT>& area = std::nullopt);
HRESULT GsCopySurfaceRect(const CSurface& destination, std::int32_t x, std::int32_t y, const CSurface& source,
                          const std::optional<RECT>& area = std::nullopt);
/// Between the first levels of two textures.
HRESULT GsCopyFromTextureLevel(const CTexture& destination, std::int32_t x, std::int32_t y, const CTexture& source,
                               const std::optional<RECT>& area = std::nullopt);
HRESULT GsCopySurfaceToTexture(const CTexture& destination, std::int32_t x, std::int32_t y, const CSurface& source,
                               const std::optional<RECT>& area = std::nullopt);

/// The frame as drawn so far. It reads the whole screen back: for an occasional capture, not for every frame.
HRESULT GsCopyFromBackBuffer(const CTexture& destination, std::int32_t x, std::int32_t y, CGraphics& graphics,
                             const std::optional<RECT>& area = std::nullopt);

/// Here the area may reach beyond the picture: it is clipped.
HRESULT GsFillSurfaceRect(IDirect3DSurface9* surface, COLORREF color, std::uint8_t alpha,
                          const std::optional<RECT>& area = std::nullopt);
HRESULT GsFillTextureRect(const CTexture& texture, COLORREF color, std::uint8_t alpha,
                          const std::optional<RECT>& area = std::nullopt);
