#include "DeviceBench.h"

#include <optional>

#include "BareQuads.h"
#include "FrameCost.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/GsSprite.h"
#include "window/GameWindow.h"

namespace {

constexpr std::size_t BatchCount = 10;
constexpr std::size_t QuadsInBatch = 100;

using Batches = std::vector<std::vector<QuadVertex>>;

/// Small quads, so that the drawing itself weighs little against the calls.
Batches MakeBatches() {
    Batches batches(BatchCount);
    for (std::size_t quad = 0; quad < BatchCount * QuadsInBatch; ++quad) {
        const float left = float(quad % 40) * 20 - 0.5f, top = float(quad / 40) * 20 - 0.5f;
        const float right = left + 4, bottom = top + 4;
        const QuadVertex corners[] = {{left, top, 0, 1, 0xFFFFFFFF, 0, 0},
                                      {right, top, 0, 1, 0xFFFFFFFF, 1, 0},
                                      {left, bottom, 0, 1, 0xFFFFFFFF, 0, 1},
                                      {right, bottom, 0, 1, 0xFFFFFFFF, 1, 1}};
        for (const std::size_t corner : {0, 1, 2, 1, 3, 2}) {
            batches[quad / QuadsInBatch].push_back(corners[corner]);
        }
    }
    return batches;
}

/// Sets all the states of a batch each time, as the drawing code does.
class DeviceQuads final : public IBenchFrame {
public:
    DeviceQuads(GameWindow& window, const Batches& batches) : m_batches(batches) {
        D3DPRESENT_PARAMETERS parameters{.EnableAutoDepthStencil = true,
                                         .AutoDepthStencilFormat = D3DFMT_D16,
                                         .PresentationInterval = D3DPRESENT_INTERVAL_IMMEDIATE};
        Direct3DCreate9()->CreateDevice(0, D3DDEVTYPE_HAL, window, 0, parameters, m_device);
        m_textures.resize(BatchCount);
        for (auto& texture : m_textures) {
            m_device->CreateTexture(64, 64, 1, 0, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT, texture);
            D3DXFillTexture(texture.get(), {1, 1, 1, 1});
        }
        m_device->CreateStateBlock(D3DSBT_ALL, m_states);
        m_draws.emplace(*m_device);
    }

    void Draw() override {
        m_device->BeginScene();
        m_states->Apply();
        m_device->Clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, D3DCOLOR::Argb(255, 0, 0, NextBlue()), 1, 0);
        for (std::size_t batch = 0; batch < m_batches.size(); ++batch) {
            SetStates();
            m_device->SetTexture(0, m_textures[batch]);
            m_device->DrawPrimitiveUP(D3DPT_TRIANGLELIST, QuadsInBatch * 2, m_batches[batch].data(),
                                      sizeof(QuadVertex));
            m_device->SetTexture(0, nullptr);
        }
        m_device->EndScene();
        m_draws->Draw();
    }

    void Present() override { m_device->Present(nullptr, nullptr); }

private:
    void SetStates() {
        static constexpr std::pair<D3DRENDERSTATETYPE, std::uint32_t> RenderStates[] = {
            {D3DRS_ALPHABLENDENABLE, 1},
            {D3DRS_SRCBLEND, D3DBLEND_SRCALPHA},
            {D3DRS_DESTBLEND, D3DBLEND_INVSRCALPHA},
            {D3DRS_BLENDOP, D3DBLENDOP_ADD},
            {D3DRS_ALPHATESTENABLE, 1},
            {D3DRS_ALPHAREF, 1},
            {D3DRS_ALPHAFUNC, D3DCMP_GREATEREQUAL},
            {D3DRS_CLIPPING, 1},
            {D3DRS_LIGHTING, 0},
            {D3DRS_ZENABLE, 0},
            {D3DRS_ZWRITEENABLE, 0},
            {D3DRS_CULLMODE, D3DCULL_NONE},
            {D3DRS_WRAP0, 0},
        };
        static constexpr std::pair<D3DTEXTURESTAGESTATETYPE, std::uint32_t> StageStates[] = {
            {D3DTSS_COLOROP, D3DTOP_MODULATE}, {D3DTSS_COLORARG1, D3DTA_TEXTURE}, {D3DTSS_COLORARG2, D3DTA_DIFFUSE},
            {D3DTSS_ALPHAOP, D3DTOP_MODULATE}, {D3DTSS_ALPHAARG1, D3DTA_TEXTURE}, {D3DTSS_ALPHAARG2, D3DTA_DIFFUSE},
        };
        m_device->SetFVF(D3DFVF_XYZRHW | D3DFVF_DIFFUSE | D3DFVF_TEX1);
        for (const auto& [state, value] : RenderStates) {
            m_device->SetRenderState(state, value);
        }
        for (const auto& [state, value] : StageStates) {
            m_device->SetTextureStageState(0, state, value);
        }
    }

    const Batches& m_batches;
    std::shared_ptr<IDirect3DDevice9> m_device;
    std::shared_ptr<IDirect3DStateBlock9> m_states;
    std::optional<DrawsNeeded> m_draws;
    std::vector<std::shared_ptr<IDirect3DTexture9>> m_textures;
};

/// Appends every quad anew in each frame, as the screens do.
class SpriteQuads final : public IBenchFrame {
public:
    SpriteQuads(GameWindow& window, const Batches& batches) : m_batches(batches) {
        SGraphicsSettings settings;
        settings.presentParams = {.BackBufferWidth = GameWindow::ClientWidth,
                                  .BackBufferHeight = GameWindow::ClientHeight,
                                  .EnableAutoDepthStencil = true,
                                  .AutoDepthStencilFormat = D3DFMT_D16,
                                  .PresentationInterval = D3DPRESENT_INTERVAL_IMMEDIATE};
        m_graphics.Create(*Direct3DCreate9(), window, settings);
        m_textures.resize(BatchCount);
        for (auto& texture : m_textures) {
            m_graphics.CreateVTexture(texture, 64, 1, DefaultTextureFormat, false);
            texture->FillColor(1, 1, 1, 1);
        }
        m_sprite.Allocate(QuadsInBatch);
        m_draws.emplace(*m_graphics.GetDevice());
    }

    void Draw() override {
        m_graphics.BeginScene();
        m_graphics.ApplyDefaultStates();
        m_graphics.SetClearColor(COLORREF::Rgb(0, 0, NextBlue()));
        m_graphics.Clear();
        for (std::size_t batch = 0; batch < m_batches.size(); ++batch) {
            m_sprite.SetTexture(m_textures[batch].get());
            for (std::size_t corner = 0; corner < m_batches[batch].size(); corner += VerticesPerQuad) {
                const QuadVertex& topLeft = m_batches[batch][corner];
                m_sprite.AddQuad(std::int32_t(topLeft.x + 0.5f), std::int32_t(topLeft.y + 0.5f), 4, 4, std::nullopt);
            }
            m_sprite.FlushTo(m_graphics);
        }
        m_graphics.EndScene();
        m_draws->Draw();
    }

    void Present() override { m_graphics.Present(); }

private:
    const Batches& m_batches;
    CGraphics m_graphics;
    std::optional<DrawsNeeded> m_draws;
    std::vector<std::unique_ptr<CVTexture>> m_textures;
    CGsSprite m_sprite;
};

template <typename Quads>
std::string MeasureAgainstOpenGl() {
    const Batches batches = MakeBatches();
    return CompareWithOpenGl([&](GameWindow& window) { return std::make_unique<Quads>(window, batches); },
                             [&](SDL_Window* window) { return std::make_unique<BareQuads>(window, batches); });
}

}  // namespace

std::string MeasureQuads() {
    return MeasureAgainstOpenGl<DeviceQuads>();
}

std::string MeasureSpriteQuads() {
    return MeasureAgainstOpenGl<SpriteQuads>();
}
