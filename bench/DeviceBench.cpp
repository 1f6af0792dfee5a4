#include "DeviceBench.h"

#include <SDL2/SDL_video.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>

#include "BareQuads.h"
#include "Counters.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/GsSprite.h"
#include "window/GameWindow.h"

namespace {

constexpr std::size_t BatchCount = 10;
constexpr std::size_t QuadsInBatch = 100;
constexpr int FramesInRun = 20;
constexpr int Runs = 100;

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

/// The device draws when the picture is needed: one pixel of it is enough.
class PictureNeeded {
public:
    explicit PictureNeeded(IDirect3DDevice9& device) : m_device(device) {
        device.GetBackBuffer(0, 0, D3DBACKBUFFER_TYPE_MONO, m_picture);
        device.CreateRenderTarget(1, 1, D3DFMT_X8R8G8B8, D3DMULTISAMPLE_NONE, 0, false, m_pixel);
    }
    void Draw() {
        constexpr RECT Pixel{0, 0, 1, 1};
        m_device.StretchRect(m_picture.get(), &Pixel, m_pixel.get(), &Pixel, D3DTEXF_NONE);
    }

private:
    IDirect3DDevice9& m_device;
    std::shared_ptr<IDirect3DSurface9> m_picture, m_pixel;
};

/// A frame that differs from the last one everywhere.
std::uint8_t NextBlue() {
    static std::uint8_t blue = 0;
    return ++blue;
}

/// Sets all the states of a batch each time, as the drawing code does.
class DeviceQuads {
public:
    explicit DeviceQuads(GameWindow& window) {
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
        m_picture.emplace(*m_device);
    }

    void Draw(const Batches& batches) {
        m_device->BeginScene();
        m_states->Apply();
        m_device->Clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, D3DCOLOR::Argb(255, 0, 0, NextBlue()), 1, 0);
        for (std::size_t batch = 0; batch < batches.size(); ++batch) {
            SetStates();
            m_device->SetTexture(0, m_textures[batch]);
            m_device->DrawPrimitiveUP(D3DPT_TRIANGLELIST, QuadsInBatch * 2, batches[batch].data(), sizeof(QuadVertex));
            m_device->SetTexture(0, nullptr);
        }
        m_device->EndScene();
        m_picture->Draw();
    }

    void Present() { m_device->Present(nullptr, nullptr); }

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

    std::shared_ptr<IDirect3DDevice9> m_device;
    std::shared_ptr<IDirect3DStateBlock9> m_states;
    std::optional<PictureNeeded> m_picture;
    std::vector<std::shared_ptr<IDirect3DTexture9>> m_textures;
};

/// Appends every quad anew in each frame, as the screens do.
class SpriteQuads {
public:
    explicit SpriteQuads(GameWindow& window) {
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
        m_picture.emplace(*m_graphics.GetDevice());
    }

    void Draw(const Batches& batches) {
        m_graphics.BeginScene();
        m_graphics.ApplyDefaultStates();
        m_graphics.SetClearColor(COLORREF::Rgb(0, 0, NextBlue()));
        m_graphics.Clear();
        for (std::size_t batch = 0; batch < batches.size(); ++batch) {
            m_sprite.SetTexture(m_textures[batch].get());
            for (std::size_t corner = 0; corner < batches[batch].size(); corner += VerticesPerQuad) {
                const QuadVertex& topLeft = batches[batch][corner];
                m_sprite.AddQuad(std::int32_t(topLeft.x + 0.5f), std::int32_t(topLeft.y + 0.5f), 4, 4, std::nullopt);
            }
            m_sprite.FlushTo(m_graphics);
        }
        m_graphics.EndScene();
        m_picture->Draw();
    }

    void Present() { m_graphics.Present(); }

private:
    CGraphics m_graphics;
    std::optional<PictureNeeded> m_picture;
    std::vector<std::unique_ptr<CVTexture>> m_textures;
    CGsSprite m_sprite;
};

double ThreadCpuSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

/// Without presenting: there a software driver fills the pixels, which is the same work for everybody.
template <typename Quads>
double CpuSecondsOfFrames(Quads& quads, const Batches& batches) {
    double seconds = 0;
    for (int frame = 0; frame < FramesInRun; ++frame) {
        const double start = ThreadCpuSeconds();
        quads.Draw(batches);
        seconds += ThreadCpuSeconds() - start;
        quads.Present();
    }
    return seconds;
}

/// The frame's time against bare OpenGL, and what it makes when nothing changes.
template <typename Quads>
std::string MeasureAgainstOpenGl() {
    setenv("LP_NUM_THREADS", "0", 1);  // A software driver's threads would be woken at its own moments.
    const std::unique_ptr<GameWindow> window = GameWindow::Create(u"Bench", {0, 0});
    if (window == nullptr) {
        return "no screen; SDL_VIDEODRIVER=offscreen does without";
    }
    const Batches batches = MakeBatches();
    Quads quads(*window);
    CpuSecondsOfFrames(quads, batches);
    std::size_t objects = CountGlObjects();
    std::size_t allocations = CountAllocations();
    CpuSecondsOfFrames(quads, batches);
    objects = CountGlObjects() - objects;
    allocations = CountAllocations() - allocations;

    // In turn, so that a busy machine troubles both alike. Each begins by making its own context current.
    const SDL_GLContext context = SDL_GL_CreateContext(window->Native());
    SDL_GL_SetSwapInterval(0);
    BareQuads bareQuads(window->Native(), BatchCount);
    double ours = 1e30, bare = 1e30;
    for (int run = 0; run < Runs; ++run) {
        SDL_GL_MakeCurrent(window->Native(), context);
        bare = std::min(bare, CpuSecondsOfFrames(bareQuads, batches));
        ours = std::min(ours, CpuSecondsOfFrames(quads, batches));
    }
    SDL_GL_DeleteContext(context);
    char text[128];
    std::snprintf(text, sizeof text, "%.2f (%.0f us a frame; %zu allocations, %zu GL objects in %d frames)",
                  ours / bare, ours / FramesInRun * 1e6, allocations, objects, FramesInRun);
    return text;
}

}  // namespace

std::string MeasureQuads() {
    return MeasureAgainstOpenGl<DeviceQuads>();
}

std::string MeasureSpriteQuads() {
    return MeasureAgainstOpenGl<SpriteQuads>();
}
