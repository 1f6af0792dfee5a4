// Single quads, drawn at once inside a scene. Many pictures of one texture go through a CGsSprite instead.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>

#include "directgraphics/BlendFunc.h"
#include "directgraphics/SpriteVertex.h"

class CGraphics;
class CTexture;

// A picture. Without a source the whole texture is drawn. A clip rectangle becomes the viewport, which isn't reset
// afterwards. S_FALSE: a scale of zero, nothing to draw.
/// Rounded down to whole pixels; the functions that end in F draw between them, too.
HRESULT GsDrawTexture(CGraphics& graphics, const std::optional<RECT>& clip, std::int32_t x, std::int32_t y,
                      const CTexture* image, const std::optional<RECT>& source, const SGsTransform& transform = {},
                      COLORREF color = White, std::uint16_t alpha = 255, std::uint32_t blend = GsBlendNormal);
HRESULT GsDrawTextureF(CGraphics& graphics, const std::optional<RECT>& clip, float x, float y, const CTexture* image,
                       const std::optional<RECT>& source, const SGsTransform& transform = {}, COLORREF color = White,
                       std::uint16_t alpha = 255, std::uint32_t blend = GsBlendNormal);
HRESULT GsDrawTexturedQuadBlend(IDirect3DDevice9* device, const std::optional<RECT>& clip, std::int32_t x,
                                std::int32_t y, const std::shared_ptr<IDirect3DTexture9>& texture,
                                const std::optional<RECT>& source, std::uint32_t edge,
                                const SGsTransform& transform = {}, COLORREF color = White, std::uint16_t alpha = 255,
                                std::uint32_t blend = GsBlendNormal);
HRESULT GsDrawTexturedQuadBlendF(IDirect3DDevice9* device, const std::optional<RECT>& clip, float x, float y,
                                 const std::shared_ptr<IDirect3DTexture9>& texture, const std::optional<RECT>& source,
                                 std::uint32_t edge, const SGsTransform& transform = {}, COLORREF color = White,
                                 std::uint16_t alpha = 255, std::uint32_t blend = GsBlendNormal);

/// A rectangle of one colour, or the whole screen. It is moved so that its pivot lies where its top-left corner was.
HRESULT GsFillRect(CGraphics& graphics, const std::optional<RECT>& rect, const SGsTransform& transform, COLORREF color,
                   std::uint16_t alpha = 255, std::uint32_t blend = GsBlendNormal);
HRESULT GsFillRectBlend(IDirect3DDevice9* device, const RECT& rect, const SGsTransform& transform, COLORREF color,
                        std::uint16_t alpha = 255, std::uint32_t blend = GsBlendNormal);

/// Finished quads of one picture, or of plain colours without a texture. Only AlphaKey looks at the reference.
HRESULT GsDrawQuads(IDirect3DDevice9& device, const std::optional<RECT>& clip,
                    std::span<const GsQuad<SGsSpriteVertex>> quads, const std::shared_ptr<IDirect3DTexture9>& texture,
                    const GsBlendFunc& blend, std::uint32_t alphaReference);

/// Shows a second texture, the map, through the alpha of an image. The map's area is stretched over the whole screen,
/// and the part of it that lies under the image is seen.
HRESULT GsDrawTwoTextureImages(CGraphics& graphics, const std::optional<RECT>& clip, float x, float y,
                               const CTexture* image, const std::optional<RECT>& source, const SGsTransform& transform,
                               std::uint16_t alpha, const CTexture* map, const SGsRectF& mapArea, bool snap);
/// The same for quads that already have coordinates in both textures.
HRESULT GsDrawMappedQuads(IDirect3DDevice9& device, const std::optional<RECT>& clip,
                          std::span<const GsQuad<SGsSpriteVertex2>> quads,
                          const std::shared_ptr<IDirect3DTexture9>& image,
                          const std::shared_ptr<IDirect3DTexture9>& map);
/// Gives each corner the place of the map that lies under it when the area covers the whole screen.
GsQuad<SGsSpriteVertex2> GsAddMapCoordinates(const GsQuad<SGsSpriteVertex>& quad, D3DCOLOR color,
                                             const SGsRectF& mapArea, std::uint32_t mapEdge);
/// Stage 1 takes its colour from the second texture and leaves alpha alone.
HRESULT GsSetTwoTextureStageStates(IDirect3DDevice9* device);
