#include "windowcontrol/WindowRender.h"

#include <algorithm>

#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "systemoption/SystemInf.h"
#include "windowcontrol/PolyWindow.h"
#include "windowcontrol/SkinInfo.h"
#include "windowcontrol/SkinTextures.h"

namespace AdvWindow {

/// Where a window is, and how opaque.
struct SWindowLayout {
    RECT area;
    std::int32_t alpha = 0;
    std::int32_t baseOpacity = 0;
};

class CWindowLayerRender {
public:
    virtual ~CWindowLayerRender() = default;
    virtual HRESULT Layout(const SWindowLayout& window) = 0;
    virtual HRESULT Draw(const SScreenMask& mask, const std::optional<RECT>& clip) = 0;
};

namespace {

std::uint8_t LayerAlpha(std::int32_t opacity, const SWindowLayout& window) {
    std::int32_t own = CWindowRender::MaxAlpha;
    if (opacity == SkinOpacity::Base) {
        own = window.baseOpacity;
    } else if (opacity >= SkinOpacity::FixedOpacity && opacity < SkinOpacity::Count) {
        own = opacity - SkinOpacity::FixedOpacity;
    }
    return static_cast<std::uint8_t>(own * window.alpha / CWindowRender::MaxAlpha);
}

/// A frame that takes the size of the window.
class CWindowRender_VariableLayer : public CWindowLayerRender {
public:
    CWindowRender_VariableLayer(const SSkinVariableLayer& layer, std::shared_ptr<const CVTexture> texture)
        : m_layer(layer), m_texture(std::move(texture)) {}

    HRESULT Init() {
        return m_frame.SetSkin({.borders = m_layer.borders,
                                .centre = m_layer.centre,
                                .parts = m_layer.parts,
                                .cells = m_layer.statusOffsets,
                                .minSize = m_layer.minSize,
                                .maxSize = m_layer.maxSize,
                                .insets = {},
                                .texture = m_texture.get()});
    }

    HRESULT Layout(const SWindowLayout& window) override {
        const RECT& area = window.area;
        const std::int32_t right = SkinResolveAlign(area.left, area.right, m_layer.right);
        const std::int32_t bottom = SkinResolveAlign(area.top, area.bottom, m_layer.bottom);
        const std::int32_t left = std::min(SkinResolveAlign(area.left, area.right, m_layer.left), right);
        const std::int32_t top = std::min(SkinResolveAlign(area.top, area.bottom, m_layer.top), bottom);
        m_frame.SetPosition({left, top});
        m_frame.SetSize({right - left, bottom - top});
        m_frame.SetAlpha(LayerAlpha(m_layer.opacity, window));
        m_maskAlpha = static_cast<std::uint8_t>(window.alpha);
        return S_OK;
    }

    HRESULT Draw(const SScreenMask& mask, const std::optional<RECT>& clip) override {
        TRY(m_frame.SetMask(mask.texture, mask.area, m_maskAlpha));
        return m_frame.Draw(TheGraphics, clip);
    }

private:
    SSkinVariableLayer m_layer;
    std::shared_ptr<const CVTexture> m_texture;
    CPolyWindow m_frame;
    std::uint8_t m_maskAlpha = 0;
};

/// A picture in its own size.
class CWindowRender_FixedLayer : public CWindowLayerRender {
public:
    CWindowRender_FixedLayer(const SSkinFixedLayer& layer, std::shared_ptr<const CVTexture> texture)
        : m_layer(layer), m_texture(std::move(texture)) {}

    HRESULT Layout(const SWindowLayout& window) override {
        m_position = {SkinResolveAlign(window.area.left, window.area.right, m_layer.left),
                      SkinResolveAlign(window.area.top, window.area.bottom, m_layer.top)};
        m_alpha = LayerAlpha(m_layer.opacity, window);
        m_maskAlpha = static_cast<std::uint8_t>(window.alpha);
        return S_OK;
    }

    HRESULT Draw(const SScreenMask& mask, const std::optional<RECT>& clip) override {
        TheGraphics.ApplyDefaultStates();
        TRY(TheGraphics.SetPointSampling(0));
        const RECT area = RectAt(m_layer.source, m_layer.size);
        if (mask.texture && m_maskAlpha != 0) {
            TRY(TheGraphics.SetConfiguredSampling(1));
            TRY(GsDrawTwoTextureImages(TheGraphics, clip, static_cast<float>(m_position.x),
                                       static_cast<float>(m_position.y), m_texture.get(), area, {}, m_maskAlpha,
                                       mask.texture, SGsRectF(mask.area), true));
            TheGraphics.ApplyDefaultStates();
            TRY(TheGraphics.SetPointSampling(0));
        }
        return GsDrawTexture(TheGraphics, clip, m_position.x, m_position.y, m_texture.get(), area, {}, White, m_alpha,
                             static_cast<std::uint32_t>(m_layer.blend));
    }

private:
    SSkinFixedLayer m_layer;
    std::shared_ptr<const CVTexture> m_texture;
    POINT m_position;
    std::uint8_t m_alpha = 0;
    std::uint8_t m_maskAlpha = 0;
};

HRESULT CreateLayer(const SSkinVariableLayer& layer, const CSkinVTextureList& textures,
                    std::unique_ptr<CWindowLayerRender>& render) {
    std::shared_ptr<const CVTexture> texture;
    TRY(textures.GetTexture(layer.image, texture));
    auto created = std::make_unique<CWindowRender_VariableLayer>(layer, std::move(texture));
    TRY(created->Init());
    render = std::move(created);
    return S_OK;
}

HRESULT CreateLayer(const SSkinFixedLayer& layer, const CSkinVTextureList& textures,
                    std::unique_ptr<CWindowLayerRender>& render) {
    std::shared_ptr<const CVTexture> texture;
    TRY(textures.GetTexture(layer.image, texture));
    render = std::make_unique<CWindowRender_FixedLayer>(layer, std::move(texture));
    return S_OK;
}

}  // namespace

CWindowRender::CWindowRender() = default;
CWindowRender::~CWindowRender() = default;

HRESULT CWindowRender::Build(const CWindowSkinInfo& skin, const CSkinVTextureList& textures) {
    Clear();
    for (const SkinLayer& layer : skin.layers) {
        std::unique_ptr<CWindowLayerRender> render;
        const HRESULT hr = std::visit([&](const auto& kind) { return CreateLayer(kind, textures, render); }, layer);
        if (Failed(hr)) {
            Clear();
            return LogHr(hr);
        }
        m_layers.push_back(std::move(render));
    }
    return S_OK;
}

void CWindowRender::Clear() {
    m_layers.clear();
    m_changed = true;
}

HRESULT CWindowRender::SetSize(SIZE size) {
    if (size.cx < 0 || size.cy < 0) {
        return LogFail(E_INVALIDARG);
    }
    Change(m_size, size);
    return S_OK;
}

void CWindowRender::SetAlpha(std::int32_t alpha) {
    Change(m_alpha, std::min(alpha, MaxAlpha));
}

HRESULT CWindowRender::UpdateLayout() {
    const std::uint32_t opacity = std::min<std::uint32_t>(TheSystemInf.GetWindowOpacity(), MaxAlpha);
    if (!m_changed && opacity == m_opacity) {
        return S_OK;
    }
    const SWindowLayout layout{
        .area = RectAt(m_position, m_size), .alpha = m_alpha, .baseOpacity = static_cast<std::int32_t>(opacity)};
    for (const auto& layer : m_layers) {
        TRY(LogHr(layer->Layout(layout)));
    }
    m_opacity = opacity;
    m_changed = false;
    return S_OK;
}

HRESULT CWindowRender::Draw(const SScreenMask& mask, const std::optional<RECT>& clip) {
    if (m_alpha == 0) {
        return S_OK;
    }
    TRY(UpdateLayout());
    for (const auto& layer : m_layers) {
        TRY(LogHr(layer->Draw(mask, clip)));
    }
    return S_OK;
}

}  // namespace AdvWindow
