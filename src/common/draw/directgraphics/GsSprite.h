#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "directgraphics/BlendFunc.h"
#include "directgraphics/SpriteVertex.h"

class CGraphics;
class CVTexture;

/// A batch of quads of one texture, or of none, drawn with one call. Positions are in screen pixels, sources in texels;
/// no source means the whole texture. A screen allocates once and then, every frame, sets texture and blend mode, adds
/// quads and flushes. Sampling is the caller's to set.
class CGsSprite {
public:
    static constexpr std::uint32_t MaxQuads = 1000;

    /// Starts empty, without texture, with blend mode Normal.
    HRESULT Allocate(std::uint32_t quads);
    void Free();
    void Clear() { m_count = 0; }

    /// The texture must live until the batch is flushed or cleared of it.
    void SetTexture(const CVTexture* texture);
    /// To be set before quads are added: those in the batch are drawn with the new mode, but with colours that were
    /// packed for the old one.
    HRESULT SetBlend(std::uint32_t index);
    /// Whether a flush empties the batch and forgets the texture, as it does unless told otherwise.
    void SetAutoReset(bool autoReset) { m_autoReset = autoReset; }

    // Without a texture quads need a source: AddSprite takes their size from it.
    /// The source stretched over an area.
    HRESULT AddQuad(std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height,
                    const std::optional<RECT>& source, COLORREF color = White, std::uint16_t alpha = 255);
    HRESULT AddQuadF(float x, float y, float width, float height, const std::optional<SGsRectF>& source,
                     COLORREF color = White, std::uint16_t alpha = 255);
    /// The source in its own size, transformed. S_FALSE, and nothing added, for a scale of zero.
    HRESULT AddSprite(std::int32_t x, std::int32_t y, const std::optional<RECT>& source,
                      const SGsTransform& transform = {}, COLORREF color = White, std::uint16_t alpha = 255);
    /// The same at a position between pixels. Here a whole number is the centre of a pixel, not its edge.
    HRESULT AddSpriteF(float x, float y, const std::optional<SGsRectF>& source, const SGsTransform& transform = {},
                       COLORREF color = White, std::uint16_t alpha = 255);
    HRESULT AddSimple(std::int32_t x, std::int32_t y, const std::optional<RECT>& source, std::uint16_t alpha = 255);

    /// Inside a scene. A clip rectangle becomes the viewport, which isn't reset afterwards. S_FALSE: the batch was
    /// empty.
    HRESULT Flush(IDirect3DDevice9* device, const std::optional<RECT>& clip = std::nullopt);
    HRESULT FlushTo(CGraphics& graphics, const std::optional<RECT>& clip = std::nullopt);

    std::uint32_t GetCount() const { return m_count; }
    std::span<const GsQuad<SGsSpriteVertex>> GetQuads() const { return {m_quads.data(), m_count}; }

private:
    HRESULT CheckAppend(bool hasSource, HRESULT whenFull) const;
    SGsRectF SourceTexels(const std::optional<SGsRectF>& source) const;
    GsQuad<SGsSpriteVertex>& Append(const SGsRectF& corners, const SGsRectF& texels, COLORREF color,
                                    std::uint16_t alpha);
    HRESULT AppendTransformed(const SGsRectF& corners, const SGsRectF& texels, const SGsTransform& transform,
                              COLORREF color, std::uint16_t alpha);

    std::vector<GsQuad<SGsSpriteVertex>> m_quads;
    std::uint32_t m_count = 0;
    const GsBlendFunc* m_blend = nullptr;
    const CVTexture* m_texture = nullptr;
    std::uint32_t m_textureEdge = 0;
    bool m_autoReset = true;
};
