#include "textcontrol/TextFieldCharRender.h"

#include <algorithm>

#include "app/Log.h"
#include "directgraphics/BlendFunc.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/LockedPixels.h"
#include "directgraphics/PixelFormat.h"
#include "directgraphics/QuadStates.h"
#include "textcontrol/TextField.h"

namespace {

constexpr std::uint32_t CharacterLimit = 2048;
constexpr std::uint32_t LayersPerCharacter = 3;

/// Coverage as white pixels of A8R8G8B8.
std::vector<D3DCOLOR> WhitePixels(const CAlphaSurface& image) {
    std::vector<D3DCOLOR> pixels;
    pixels.reserve(std::size_t{image.GetWidth()} * image.GetHeight());
    const std::uint8_t* row = image.GetRow0();
    for (std::uint32_t y = 0; y < image.GetHeight(); ++y, row += image.GetPitch()) {
        std::transform(row, row + image.GetWidth(), std::back_inserter(pixels),
                       [](std::uint8_t coverage) { return D3DCOLOR::From(White, coverage); });
    }
    return pixels;
}

std::uint8_t LayerAlpha(std::uint32_t layer, std::uint32_t draw) {
    return static_cast<std::uint8_t>(std::min(layer, 255u) * std::min(draw, 255u) / 255);
}

}  // namespace

HRESULT CTextFieldCharTexture::Create(CGraphics& graphics, std::uint32_t edge) {
    TRY(LogHr(m_image->CreateSystemMemory(graphics, edge)));
    return LogHr(graphics.CreateVTextureFromImage(m_texture, *m_image, 1, false, {}, false));
}

void CTextFieldCharTexture::Reset() {
    m_cursor = {};
    m_rowBottom = 0;
}

std::optional<POINT> CTextFieldCharTexture::FindPlace(std::int32_t width, std::int32_t height) const {
    const auto edge = static_cast<std::int32_t>(m_image->GetEdge());
    const POINT place = edge - m_cursor.x >= width ? m_cursor : POINT{0, m_rowBottom};
    if (edge < width || edge - place.y < height) {
        return {};
    }
    return place;
}

HRESULT CTextFieldCharTexture::Place(const STextCharaDrawInfo& info, POINT& position) {
    const std::optional<POINT> place =
        FindPlace(static_cast<std::int32_t>(info.width), static_cast<std::int32_t>(info.height));
    if (!place) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    position = m_cursor = *place;
    for (std::uint32_t n = 0; n < info.imageCount; ++n) {
        TRY(Write(*info.images[n], m_cursor));
        m_cursor.x += static_cast<std::int32_t>(info.images[n]->GetWidth());
    }
    m_rowBottom = std::max(m_rowBottom, position.y + static_cast<std::int32_t>(info.height));
    return S_OK;
}

HRESULT CTextFieldCharTexture::Write(const CAlphaSurface& glyph, POINT position) {
    const auto width = static_cast<std::int32_t>(glyph.GetWidth());
    const auto height = static_cast<std::int32_t>(glyph.GetHeight());
    const RECT rect{position.x, position.y, position.x + width, position.y + height};
    const LockedPixels locked(*m_image, &rect);
    if (Failed(locked.Result())) {
        return LogHr(locked.Result());
    }
    const std::vector<D3DCOLOR> pixels = WhitePixels(glyph);
    const bool copied = GsCopyPixelRows(
        locked.Bits(), locked.Pitch(), m_image->GetFormat(), reinterpret_cast<const std::byte*>(pixels.data()),
        width * static_cast<std::int32_t>(sizeof(D3DCOLOR)), D3DFMT_A8R8G8B8, width, height);
    return copied ? S_OK : LogFail(E_FAIL);
}

HRESULT CTextFieldCharTextureBuffer::Init(CGraphics& graphics, std::span<const std::uint32_t> edges) {
    if (edges.empty()) {
        return LogFail(E_INVALIDARG);
    }
    Release();
    std::vector<CTextFieldCharTexture> textures(edges.size());
    for (std::size_t n = 0; n < edges.size(); ++n) {
        TRY(textures[n].Create(graphics, edges[n]));
    }
    m_textures = std::move(textures);
    m_dirty = true;
    return S_OK;
}

void CTextFieldCharTextureBuffer::Release() {
    for (CTextField* const field : m_fields) {
        field->m_buffer = nullptr;
    }
    m_fields.clear();
    m_textures.clear();
    m_current = 0;
    m_dirty = true;
}

HRESULT CTextFieldCharTextureBuffer::Attach(CTextField& field) {
    if (field.m_buffer == this) {
        return S_FALSE;
    }
    if (field.m_buffer != nullptr) {
        return LogFail(E_FAIL);
    }
    m_fields.push_back(&field);
    field.m_buffer = this;
    m_dirty = true;
    return S_OK;
}

HRESULT CTextFieldCharTextureBuffer::Detach(CTextField& field) {
    if (field.m_buffer == nullptr) {
        return S_OK;
    }
    if (field.m_buffer != this) {
        return LogFail(E_INVALIDARG);
    }
    std::erase(m_fields, &field);
    field.m_buffer = nullptr;
    m_dirty = true;
    return S_OK;
}

HRESULT CTextFieldCharTextureBuffer::Rebuild() {
    if (m_rebuilding) {
        return S_OK;
    }
    if (!m_dirty) {
        return S_FALSE;
    }
    for (CTextFieldCharTexture& texture : m_textures) {
        texture.Reset();
    }
    m_current = 0;
    m_rebuilding = true;
    const HRESULT hr = PrepareFields();
    m_rebuilding = false;
    if (Failed(hr)) {
        return LogHr(hr);
    }
    m_dirty = false;
    return S_OK;
}

HRESULT CTextFieldCharTextureBuffer::PrepareFields() {
    for (CTextField* const field : m_fields) {
        TRY(field->Prepare());
    }
    for (const CTextFieldCharTexture& texture : m_textures) {
        TRY(texture.GetTexture().Update());
    }
    return S_OK;
}

const CVTexture* CTextFieldCharTextureBuffer::GetTexture(std::uint32_t index) const {
    if (index >= m_textures.size()) {
        LogFail(E_INVALIDARG);
        return nullptr;
    }
    return &m_textures[index].GetTexture();
}

HRESULT CTextFieldCharTextureBuffer::PlaceGlyph(STextAtlasPlace& place) {
    const auto width = static_cast<std::int32_t>(place.info.width);
    const auto height = static_cast<std::int32_t>(place.info.height);
    const auto found = std::find_if(m_textures.begin() + static_cast<std::ptrdiff_t>(m_current), m_textures.end(),
                                    [=](const CTextFieldCharTexture& texture) { return texture.Fits(width, height); });
    if (found == m_textures.end()) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    m_current = static_cast<std::size_t>(found - m_textures.begin());
    place.texture = static_cast<std::uint32_t>(m_current);
    return found->Place(place.info, place.position);
}

HRESULT CTextFieldCharTextureBuffer::ForEachTexture(HRESULT (CVTexture::*operation)()) {
    if (m_textures.empty()) {
        return LogFail(E_NOT_INITIALISED);
    }
    for (const CTextFieldCharTexture& texture : m_textures) {
        TRY(LogHr((texture.GetTexture().*operation)()));
    }
    return S_OK;
}

HRESULT CTextFieldCharTextureBuffer::RestoreTextures() {
    return ForEachTexture(&CVTexture::RestoreTemporaryRelease);
}

HRESULT CTextFieldCharTextureBuffer::RequestReleaseTextures() {
    return ForEachTexture(&CVTexture::RequestTemporaryRelease);
}

HRESULT CTextFieldCharTextureBuffer::ReleaseTextures() {
    return ForEachTexture(&CVTexture::ReleaseTemporarily);
}

HRESULT CTextFieldCharRender::Create(std::uint32_t characters, std::uint32_t runs) {
    if (characters == 0 || characters >= CharacterLimit || runs == 0) {
        return LogFail(E_INVALIDARG);
    }
    Release();
    m_capacity = characters;
    m_runCapacity = std::min(runs, characters);
    m_vertices.reserve(std::size_t{characters} * LayersPerCharacter * VerticesPerQuad);
    m_runs.reserve(m_runCapacity);
    return S_OK;
}

void CTextFieldCharRender::Release() {
    *this = {};
}

void CTextFieldCharRender::Begin() {
    m_count = 0;
    m_vertices.clear();
    m_runs.clear();
}

CTextFieldCharRender::SRun* CTextFieldCharRender::FindRun(const CVTexture& texture) {
    if (m_runs.empty() || m_runs.back().texture != &texture) {
        if (m_runs.size() >= m_runCapacity) {
            return nullptr;
        }
        m_runs.push_back({m_vertices.size(), m_vertices.size(), &texture});
    }
    return &m_runs.back();
}

HRESULT CTextFieldCharRender::AddChar(POINT position, const SGsTransform& transform, const STextCharStyle& style,
                                      const STextAtlasPlace& place, const CVTexture* texture, std::uint32_t alpha) {
    if (texture == nullptr) {
        return LogFail(E_INVALIDARG);
    }
    SRun* const run = m_count < m_capacity ? FindRun(*texture) : nullptr;
    if (run == nullptr) {
        return LogFail(E_FAIL);
    }
    const auto edge = static_cast<float>(texture->GetEdge());
    const auto add = [&](const STextCharaLayer& layer, COLORREF color, std::uint32_t layerAlpha) {
        AddLayer(position, transform, layer, place, edge, D3DCOLOR::From(color, LayerAlpha(layerAlpha, alpha)));
    };
    add(place.info.shadow, style.shadowColor, style.shadowAlpha);
    add(place.info.outline, style.outlineColor, style.outlineAlpha);
    add(place.info.glyph, style.color, 255);
    run->end = m_vertices.size();
    ++m_count;
    return S_OK;
}

void CTextFieldCharRender::AddLayer(POINT position, const SGsTransform& transform, const STextCharaLayer& layer,
                                    const STextAtlasPlace& place, float edge, D3DCOLOR color) {
    if (layer.width <= 0) {
        return;
    }
    const auto rectAt = [&layer](std::int32_t x, std::int32_t y) {
        return SGsRectF(RECT{x, y, x + layer.width, y + layer.height});
    };
    const SGsRectF corners = rectAt(position.x + layer.x, position.y + layer.y).Moved(GsPixelShift, GsPixelShift);
    const SGsRectF source = rectAt(place.position.x + layer.sourceX, place.position.y + layer.sourceY);
    auto quad = GsMakeQuad<SGsSpriteVertex>(corners, source.Scaled(1 / edge), color);
    SGsTransform about = transform;
    about.pivotX -= static_cast<float>(layer.x);
    about.pivotY -= static_cast<float>(layer.y);
    GsRotateScaleQuad(quad, about);
    m_vertices.insert(m_vertices.end(), quad.begin(), quad.end());
}

HRESULT CTextFieldCharRender::Flush(CGraphics& graphics, const std::optional<RECT>& clip) const {
    IDirect3DDevice9* const device = graphics.GetDevice();
    if (device == nullptr) {
        return LogFail(E_FAIL);
    }
    const GsBlendFunc& blend = *GsGetBlendFunc(GsBlendNormal);
    device->SetFVF(SGsSpriteVertex::Format);
    TRY(blend.SetRenderStates(device, 0));
    TRY(GsBlendFunc::SetStageStates(device, 0));
    GsSetQuadStates(*device);
    TRY(GsSetClip(*device, clip));
    for (const SRun& run : m_runs) {
        if (run.first == run.end) {
            continue;
        }
        device->SetTexture(0, run.texture->GetTexture());
        LogHr(device->DrawPrimitiveUP(D3DPT_TRIANGLELIST, static_cast<std::uint32_t>(run.end - run.first) / 3,
                                      &m_vertices[run.first], sizeof(SGsSpriteVertex)));
        device->SetTexture(0, nullptr);
    }
    return S_OK;
}
