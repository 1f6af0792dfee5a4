#include "directgraphics/GsSprite.h"

#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/QuadStates.h"

namespace {

std::optional<SGsRectF> ToFloat(const std::optional<RECT>& rect) {
    return rect ? std::optional<SGsRectF>(*rect) : std::nullopt;
}

}  // namespace

HRESULT CGsSprite::Allocate(std::uint32_t quads) {
    if (quads == 0 || quads > MaxQuads) {
        return LogFail(E_INVALIDARG);
    }
    Free();
    m_quads.resize(quads);
    m_autoReset = true;
    return SetBlend(GsBlendNormal);
}

void CGsSprite::Free() {
    m_quads = {};
    Clear();
    SetTexture(nullptr);
}

void CGsSprite::SetTexture(const CVTexture* texture) {
    m_texture = texture;
    m_textureEdge = texture ? texture->GetEdge() : 0;
}

HRESULT CGsSprite::SetBlend(std::uint32_t index) {
    return GsFindBlendFunc(index, m_blend);
}

HRESULT CGsSprite::CheckAppend(bool hasSource, HRESULT whenFull) const {
    if (m_quads.empty() || !m_blend) {
        return LogFail(E_NOT_INITIALISED);
    }
    if (!m_texture && !hasSource) {
        return LogFail(E_INVALIDARG);
    }
    return m_count < m_quads.size() ? S_OK : whenFull;
}

SGsRectF CGsSprite::SourceTexels(const std::optional<SGsRectF>& source) const {
    const float edge = static_cast<float>(m_textureEdge);
    return source.value_or(SGsRectF{0, 0, edge, edge});
}

GsQuad<SGsSpriteVertex>& CGsSprite::Append(const SGsRectF& corners, const SGsRectF& texels, COLORREF color,
                                           std::uint16_t alpha) {
    const float part = m_textureEdge != 0 ? 1 / static_cast<float>(m_textureEdge) : 1;
    GsQuad<SGsSpriteVertex>& quad = m_quads[m_count++];
    quad = GsMakeQuad<SGsSpriteVertex>(corners, texels.Scaled(part), m_blend->PackColor(color, alpha));
    return quad;
}

HRESULT CGsSprite::AddQuad(std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height,
                           const std::optional<RECT>& source, COLORREF color, std::uint16_t alpha) {
    return AddQuadF(static_cast<float>(x), static_cast<float>(y), static_cast<float>(width), static_cast<float>(height),
                    ToFloat(source), color, alpha);
}

HRESULT CGsSprite::AddQuadF(float x, float y, float width, float height, const std::optional<SGsRectF>& source,
                            COLORREF color, std::uint16_t alpha) {
    TRY(CheckAppend(source.has_value(), E_FAIL));
    const SGsRectF corners{x, y, x + width, y + height};
    Append(corners.Moved(GsPixelShift, GsPixelShift), SourceTexels(source), color, alpha);
    return S_OK;
}

HRESULT CGsSprite::AddSprite(std::int32_t x, std::int32_t y, const std::optional<RECT>& source,
                             const SGsTransform& transform, COLORREF color, std::uint16_t alpha) {
    TRY(CheckAppend(source.has_value(), E_NO_MORE_ITEMS));
    const SGsRectF texels = SourceTexels(ToFloat(source));
    const SGsRectF corners = GsPlaceSource(static_cast<float>(x), static_cast<float>(y), texels, transform, true);
    return AppendTransformed(corners.Moved(GsPixelShift, GsPixelShift), texels, transform, color, alpha);
}

HRESULT CGsSprite::AddSpriteF(float x, float y, const std::optional<SGsRectF>& source, const SGsTransform& transform,
                              COLORREF color, std::uint16_t alpha) {
    TRY(CheckAppend(source.has_value(), E_FAIL));
    const SGsRectF texels = SourceTexels(source);
    return AppendTransformed(GsPlaceSource(x, y, texels, transform, false), texels, transform, color, alpha);
}

HRESULT CGsSprite::AppendTransformed(const SGsRectF& corners, const SGsRectF& texels, const SGsTransform& transform,
                                     COLORREF color, std::uint16_t alpha) {
    if (!GsIsNonZeroScale(transform.scaleX) || !GsIsNonZeroScale(transform.scaleY)) {
        return S_FALSE;
    }
    GsRotateScaleQuad(Append(corners, texels, color, alpha), transform);
    return S_OK;
}

HRESULT CGsSprite::AddSimple(std::int32_t x, std::int32_t y, const std::optional<RECT>& source, std::uint16_t alpha) {
    TRY(LogHr(AddSprite(x, y, source, {}, White, alpha)));
    return S_OK;
}

HRESULT CGsSprite::Flush(IDirect3DDevice9* device, const std::optional<RECT>& clip) {
    if (!device) {
        return LogFail(E_INVALIDARG);
    }
    if (m_quads.empty() || !m_blend) {
        return LogFail(E_NOT_INITIALISED);
    }
    if (m_texture && m_texture->IsTemporarilyReleased()) {
        LogPrint(Here(), LogType::Error, u"テクスチャ 0x%08x \"%s\" は一時開放中です。",
                 reinterpret_cast<std::uintptr_t>(m_texture), u"");
        return E_WRONG_STATE;
    }
    if (m_count != 0) {
        constexpr std::uint32_t opaqueTexelsOnly = 255;
        TRY(GsDrawQuads(*device, clip, std::span(m_quads).first(m_count), m_texture ? m_texture->GetTexture() : nullptr,
                        *m_blend, opaqueTexelsOnly));
    }
    const HRESULT drawn = m_count != 0 ? S_OK : S_FALSE;
    if (m_autoReset) {
        Clear();
        SetTexture(nullptr);
    }
    return drawn;
}

HRESULT CGsSprite::FlushTo(CGraphics& graphics, const std::optional<RECT>& clip) {
    TRY(LogHr(Flush(graphics.GetDevice(), clip)));
    return S_OK;
}
