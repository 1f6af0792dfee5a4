// The device itself: its modes, its screen and what it makes.
#include "direct3d/Device.h"

#include <SDL2/SDL_timer.h>
#include <unistd.h>

#include <algorithm>
#include <limits>
#include <new>

#include "threads/Clock.h"
#include "window/GameWindow.h"

namespace direct3d {

namespace {

class StateBlock final : public IDirect3DStateBlock9 {
public:
    explicit StateBlock(std::weak_ptr<Device> device) : m_device(std::move(device)) { MayFail(Capture()); }

    HRESULT Capture() override {
        const std::shared_ptr<Device> device = m_device.lock();
        if (device == nullptr) {
            return D3DERR_INVALIDCALL;
        }
        m_state = device->State();
        return D3D_OK;
    }

    HRESULT Apply() override {
        const std::shared_ptr<Device> device = m_device.lock();
        if (device == nullptr) {
            return D3DERR_INVALIDCALL;
        }
        device->SetState(m_state);
        return D3D_OK;
    }

private:
    std::weak_ptr<Device> m_device;
    FullDeviceState m_state;
};

/// Where an area of the picture lies in the window, when the whole picture lies at `onWindow`.
RECT Project(const RECT& area, const RECT& picture, const RECT& onWindow) {
    const auto across = [&](std::int32_t x) { return onWindow.left + x * onWindow.Width() / picture.Width(); };
    const auto down = [&](std::int32_t y) { return onWindow.top + y * onWindow.Height() / picture.Height(); };
    return {across(area.left), down(area.top), across(area.right), down(area.bottom)};
}

/// ms from one picture to the next on the window's screen, or a little less: whoever comes later than the screen misses
/// one of its pictures now and then.
std::uint64_t ScreenInterval(SDL_Window* window) {
    constexpr int UsualRate = 60, AlmostASecond = 999;
    SDL_DisplayMode mode{};
    const bool isKnown =
        SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0 && mode.refresh_rate > 0;
    return static_cast<std::uint64_t>(AlmostASecond / (isKnown ? mode.refresh_rate : UsualRate));
}

}  // namespace

Device::Device(std::shared_ptr<IDirect3D9> direct3d, const GameWindow& window, std::shared_ptr<GlContext> gl,
               const D3DCAPS9& caps)
    : m_direct3d(std::move(direct3d)),
      m_window(window),
      m_gl(std::move(gl)),
      m_caps(caps),
      m_pipeline(m_gl),
      m_input(m_gl) {
    m_gl->runPutOff = [this] { RunPutOff(); };
}

Device::~Device() {
    m_gl->runPutOff = [] {};
    m_gl->Close();
}

HRESULT Device::Reset(D3DPRESENT_PARAMETERS& parameters) {
    if (!m_gl->Enter()) {
        return D3DERR_INVALIDCALL;
    }
    D3DPRESENT_PARAMETERS chosen = parameters;
    chosen.BackBufferWidth = chosen.BackBufferWidth == 0 ? GameWindow::ClientWidth : chosen.BackBufferWidth;
    chosen.BackBufferHeight = chosen.BackBufferHeight == 0 ? GameWindow::ClientHeight : chosen.BackBufferHeight;
    chosen.BackBufferFormat = chosen.BackBufferFormat == D3DFMT_UNKNOWN ? D3DFMT_X8R8G8B8 : chosen.BackBufferFormat;
    chosen.BackBufferCount = 1;
    chosen.MultiSampleType = D3DMULTISAMPLE_NONE;

    std::shared_ptr<IDirect3DSurface9> backBuffer, depth;
    HRESULT hr = CreateRenderTarget(chosen.BackBufferWidth, chosen.BackBufferHeight, chosen.BackBufferFormat,
                                    chosen.MultiSampleType, 0, true, backBuffer);
    if (Succeeded(hr) && chosen.EnableAutoDepthStencil) {
        hr = CreateDepthStencilSurface(chosen.BackBufferWidth, chosen.BackBufferHeight, chosen.AutoDepthStencilFormat,
                                       chosen.MultiSampleType, 0, false, depth);
    }
    if (Failed(hr)) {
        return hr;
    }
    parameters = chosen;
    m_backBuffer = std::static_pointer_cast<Surface>(backBuffer);
    SetState(FullDeviceState(DeviceState::Initial(chosen.BackBufferWidth, chosen.BackBufferHeight)));
    TRY(SetRenderTarget(0, backBuffer));
    TRY(SetDepthStencilSurface(depth));
    m_state.render[D3DRS_ZENABLE] = chosen.EnableAutoDepthStencil;
    m_isInScene = false;
    m_waitsForScreen = chosen.PresentationInterval != D3DPRESENT_INTERVAL_IMMEDIATE;
    SDL_GL_SetSwapInterval(m_waitsForScreen ? 1 : 0);
    m_shown = {};
    return D3D_OK;
}

HRESULT Device::Present(const RECT* source, const RECT* destination) {
    RECT from, to;
    if (!m_gl->Enter() || !m_backBuffer->GetImage().FindArea(0, source, from) ||
        !m_backBuffer->GetImage().FindArea(0, destination, to)) {
        return D3DERR_INVALIDCALL;
    }
    RunPutOff();
    BeginNextFrame();
    m_isSkipping = false;
    SIZE window;
    SDL_GL_GetDrawableSize(m_gl->Window(), &window.cx, &window.cy);
    const RECT onWindow = Project(to, m_backBuffer->GetImage().Area(0), m_window.GetPictureArea());
    const Shown shown{m_backBuffer->GetImage().Version(), from, onWindow, window, m_window.CountExposures()};
    const std::uint64_t now = SDL_GetTicks64();
    if (shown.exposures != m_shown.exposures) {
        m_exposedAt = now;
    }
    constexpr std::uint64_t Settling = 1000;  // ms; some desktops lose what is shown just after a change of size
    if (shown != m_shown || now - m_exposedAt < Settling) {
        Show(from, onWindow, window);
        m_shown = shown;
    }
    WaitForScreen();
    m_shownAt = SDL_GetTicks64();
    DeleteDiscarded();
    return D3D_OK;
}

/// A frame that clears all that it draws into is dropped undrawn: the next one clears it as well.
void Device::SkipFrame() {
    if (!m_gl->Enter()) {
        return;
    }
    const bool isDrawn = m_stepsRun == m_frame.Steps().size();
    RunPutOff(!m_frame.CoversAll());
    BeginNextFrame();
    m_isSkipping = true;
    if (!isDrawn) {
        m_target->GetImage().MarkChanged();  // it doesn't show what the last frame's list says
    }
    DeleteDiscarded();
}

void Device::DeleteDiscarded() {
    if (m_gl->DeleteDiscarded()) {
        m_input.Forget();
    }
}

void Device::Show(const RECT& from, const RECT& onWindow, SIZE window) {
    GlStates& gl = m_gl->states;
    gl.DrawInto(0);
    gl.Scissor({0, 0, window.cx, window.cy});
    if (onWindow != RECT{0, 0, window.cx, window.cy}) {
        gl.ColorMask(true, true, true, true);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    gl.ReadFrom(m_gl->SourceFramebuffer());
    m_backBuffer->GetImage().Attach(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, 0);
    // The window's rows count from the bottom.
    const bool isStretched = onWindow.Width() != from.Width() || onWindow.Height() != from.Height();
    glBlitFramebuffer(from.left, from.top, from.right, from.bottom, onWindow.left, window.cy - onWindow.top,
                      onWindow.right, window.cy - onWindow.bottom, GL_COLOR_BUFFER_BIT,
                      isStretched ? GL_LINEAR : GL_NEAREST);
    SDL_GL_SwapWindow(m_gl->Window());
}

/// Showing a picture has waited already, unless it was the last one again or the driver doesn't wait, whatever it says.
void Device::WaitForScreen() const {
    if (!m_waitsForScreen || Clock::IsStepping()) {
        return;
    }
    const std::uint64_t interval = ScreenInterval(m_gl->Window()), spent = SDL_GetTicks64() - m_shownAt;
    if (spent < interval) {
        SDL_Delay(static_cast<Uint32>(interval - spent));
    }
}

HRESULT Device::GetDeviceCaps(D3DCAPS9& caps) const {
    caps = m_caps;
    return D3D_OK;
}

/// OpenGL doesn't say; textures are kept by the driver in the machine's memory first of all.
std::uint32_t Device::GetAvailableTextureMem() const {
    const auto pages = static_cast<std::uint64_t>(std::max(sysconf(_SC_AVPHYS_PAGES), 0L));
    const auto pageSize = static_cast<std::uint64_t>(std::max(sysconf(_SC_PAGESIZE), 0L));
    return static_cast<std::uint32_t>(
        std::min<std::uint64_t>(pages * pageSize, std::numeric_limits<std::uint32_t>::max()));
}

HRESULT Device::MakeImage(const D3DSURFACE_DESC& desc, std::uint32_t levels, std::shared_ptr<Image>& image) {
    if (desc.Width == 0 || desc.Height == 0 || desc.Width > m_caps.MaxTextureWidth ||
        desc.Height > m_caps.MaxTextureHeight || FindFormat(desc.Format) == nullptr) {
        return D3DERR_INVALIDCALL;
    }
    try {
        image = std::make_shared<Image>(m_gl, weak_from_this(), desc, levels);
        return D3D_OK;
    } catch (const std::bad_alloc&) {
        return E_OUTOFMEMORY;
    }
}

HRESULT Device::MakeSurface(const D3DSURFACE_DESC& desc, std::shared_ptr<IDirect3DSurface9>& surface) {
    std::shared_ptr<Image> image;
    const HRESULT hr = MakeImage(desc, 1, image);
    if (Succeeded(hr)) {
        surface = std::make_shared<Surface>(std::move(image), 0);
    }
    return hr;
}

HRESULT Device::CreateTexture(std::uint32_t width, std::uint32_t height, std::uint32_t levels, std::uint32_t usage,
                              D3DFORMAT format, D3DPOOL pool, std::shared_ptr<IDirect3DTexture9>& texture) {
    const bool isDrawnInto = (usage & D3DUSAGE_RENDERTARGET) != 0;
    if (IsDepthFormat(format) || (isDrawnInto && pool != D3DPOOL_DEFAULT)) {
        return D3DERR_INVALIDCALL;
    }
    std::shared_ptr<Image> image;
    const HRESULT hr =
        MakeImage({.Format = format, .Usage = usage, .Pool = pool, .Width = width, .Height = height}, levels, image);
    if (Succeeded(hr)) {
        texture = std::make_shared<Texture>(std::move(image));
    }
    return hr;
}

HRESULT Device::CreateRenderTarget(std::uint32_t width, std::uint32_t height, D3DFORMAT format,
                                   D3DMULTISAMPLE_TYPE multiSample, std::uint32_t, bool,
                                   std::shared_ptr<IDirect3DSurface9>& surface) {
    if (IsDepthFormat(format)) {
        return D3DERR_INVALIDCALL;
    }
    return MakeSurface({.Format = format,
                        .Usage = D3DUSAGE_RENDERTARGET,
                        .MultiSampleType = multiSample,
                        .Width = width,
                        .Height = height},
                       surface);
}

HRESULT Device::CreateDepthStencilSurface(std::uint32_t width, std::uint32_t height, D3DFORMAT format,
                                          D3DMULTISAMPLE_TYPE multiSample, std::uint32_t, bool,
                                          std::shared_ptr<IDirect3DSurface9>& surface) {
    if (!IsDepthFormat(format)) {
        return D3DERR_INVALIDCALL;
    }
    return MakeSurface({.Format = format,
                        .Usage = D3DUSAGE_DEPTHSTENCIL,
                        .MultiSampleType = multiSample,
                        .Width = width,
                        .Height = height},
                       surface);
}

HRESULT Device::CreateOffscreenPlainSurface(std::uint32_t width, std::uint32_t height, D3DFORMAT format, D3DPOOL pool,
                                            std::shared_ptr<IDirect3DSurface9>& surface) {
    if (IsDepthFormat(format)) {
        return D3DERR_INVALIDCALL;
    }
    return MakeSurface({.Format = format, .Pool = pool, .Width = width, .Height = height}, surface);
}

HRESULT Device::CreateVertexBuffer(std::uint32_t size, std::uint32_t, std::uint32_t, D3DPOOL,
                                   std::shared_ptr<IDirect3DVertexBuffer9>& buffer) {
    if (size == 0) {
        return D3DERR_INVALIDCALL;
    }
    buffer = std::make_shared<VertexBuffer>(m_gl, size);
    return D3D_OK;
}

HRESULT Device::CreateIndexBuffer(std::uint32_t size, std::uint32_t, D3DPOOL,
                                  std::shared_ptr<IDirect3DIndexBuffer9>& buffer) {
    if (size == 0) {
        return D3DERR_INVALIDCALL;
    }
    buffer = std::make_shared<IndexBuffer>(m_gl, size);
    return D3D_OK;
}

HRESULT Device::CreateStateBlock(D3DSTATEBLOCKTYPE, std::shared_ptr<IDirect3DStateBlock9>& block) {
    block = std::make_shared<StateBlock>(weak_from_this());
    return D3D_OK;
}

}  // namespace direct3d
