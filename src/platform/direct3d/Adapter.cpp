// The adapters: one, which is whatever OpenGL draws with.
#include <SDL2/SDL.h>

#include <algorithm>
#include <bit>
#include <optional>

#include "direct3d/Device.h"
#include "window/GameWindow.h"

namespace direct3d {

namespace {

constexpr std::uint32_t OnlyAdapter = 0;
constexpr D3DFORMAT DesktopFormat = D3DFMT_X8R8G8B8;
constexpr std::uint32_t PixelShader3 = 0xFFFF0300;
constexpr std::uint32_t VertexShader3 = 0xFFFE0300;

/// What a context tells about the machine.
struct Abilities {
    std::u16string vendor, renderer, version;
    GLint textureEdge = 0;
    GLint samples = 0;
    GLfloat anisotropy = 1;
};

std::u16string Text(GLenum name) {
    const auto* text = reinterpret_cast<const char*>(glGetString(name));
    return text == nullptr ? std::u16string() : std::u16string(text, text + std::char_traits<char>::length(text));
}

Abilities AskCurrentContext() {
    Abilities abilities{.vendor = Text(GL_VENDOR), .renderer = Text(GL_RENDERER), .version = Text(GL_VERSION)};
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &abilities.textureEdge);
    glGetIntegerv(GL_MAX_SAMPLES, &abilities.samples);
    if (epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) {
        glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &abilities.anisotropy);
    }
    return abilities;
}

/// Asks a context of a small hidden window, which goes again; the one that was current stays so.
std::optional<Abilities> AskOpenGl() {
    if (!StartVideo()) {
        return std::nullopt;
    }
    SDL_Window* const windowBefore = SDL_GL_GetCurrentWindow();
    const SDL_GLContext contextBefore = SDL_GL_GetCurrentContext();
    std::optional<Abilities> abilities;
    SDL_Window* const window = SDL_CreateWindow("", 0, 0, 16, 16, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    if (window != nullptr) {
        if (const SDL_GLContext context = SDL_GL_CreateContext(window); context != nullptr) {
            abilities = AskCurrentContext();
            SDL_GL_DeleteContext(context);
        }
        SDL_DestroyWindow(window);
    }
    if (contextBefore != nullptr) {
        SDL_GL_MakeCurrent(windowBefore, contextBefore);
    }
    return abilities;
}

D3DCAPS9 Describe(const Abilities& abilities) {
    const auto edge = static_cast<std::uint32_t>(abilities.textureEdge);
    return {
        .DeviceType = D3DDEVTYPE_HAL,
        .DevCaps = D3DDEVCAPS_HWTRANSFORMANDLIGHT,
        .DevCaps2 = D3DDEVCAPS2_CAN_STRETCHRECT_FROM_TEXTURES,
        .PrimitiveMiscCaps = D3DPMISCCAPS_BLENDOP,
        .RasterCaps = D3DPRASTERCAPS_MIPMAPLODBIAS,
        .TextureCaps = D3DPTEXTURECAPS_MIPMAP,
        .TextureFilterCaps = D3DPTFILTERCAPS_MINFPOINT | D3DPTFILTERCAPS_MINFLINEAR | D3DPTFILTERCAPS_MAGFPOINT |
                             D3DPTFILTERCAPS_MAGFLINEAR |
                             (abilities.anisotropy > 1 ? D3DPTFILTERCAPS_MINFANISOTROPIC : 0),
        .MaxAnisotropy = static_cast<std::uint32_t>(abilities.anisotropy),
        .MaxTextureWidth = edge,
        .MaxTextureHeight = edge,
        .MaxTextureBlendStages = StageCount,
        .MaxSimultaneousTextures = StageCount,
        .MaxStreams = 1,
        .MaxStreamStride = 255,
        .NumSimultaneousRTs = 1,
        .MaxActiveLights = LightCount,
        .MaxUserClipPlanes = ClipPlaneCount,
        .VertexShaderVersion = VertexShader3,
        .PixelShaderVersion = PixelShader3,
    };
}

class Adapter final : public IDirect3D9, public std::enable_shared_from_this<Adapter> {
public:
    explicit Adapter(Abilities abilities) : m_abilities(std::move(abilities)), m_caps(Describe(m_abilities)) {}

    std::uint32_t GetAdapterCount() const override { return 1; }

    HRESULT GetAdapterIdentifier(std::uint32_t adapter, D3DADAPTER_IDENTIFIER9& identifier) const override {
        if (adapter != OnlyAdapter) {
            return D3DERR_INVALIDCALL;
        }
        identifier = {.Driver = m_abilities.vendor,
                      .Description = m_abilities.renderer,
                      .DeviceName = u"OpenGL " + m_abilities.version};
        return D3D_OK;
    }

    HRESULT GetAdapterDisplayMode(std::uint32_t adapter, D3DDISPLAYMODE& mode) const override {
        if (adapter != OnlyAdapter) {
            return D3DERR_INVALIDCALL;
        }
        SDL_DisplayMode desktop{};
        const bool hasSize = SDL_GetDesktopDisplayMode(0, &desktop) == 0 && desktop.w > 0 && desktop.h > 0;
        mode = OurMode();
        if (hasSize) {
            mode.Width = static_cast<std::uint32_t>(desktop.w);
            mode.Height = static_cast<std::uint32_t>(desktop.h);
            mode.RefreshRate = static_cast<std::uint32_t>(desktop.refresh_rate);
        }
        return D3D_OK;
    }

    /// Full screen covers the desktop with a picture of our own size, so that size is always to be had.
    std::uint32_t GetAdapterModeCount(std::uint32_t adapter, D3DFORMAT format) const override {
        return adapter == OnlyAdapter && format == DesktopFormat ? 1 : 0;
    }

    HRESULT EnumAdapterModes(std::uint32_t adapter, D3DFORMAT format, std::uint32_t index,
                             D3DDISPLAYMODE& mode) const override {
        if (index >= GetAdapterModeCount(adapter, format)) {
            return D3DERR_INVALIDCALL;
        }
        mode = OurMode();
        return D3D_OK;
    }

    HRESULT GetDeviceCaps(std::uint32_t adapter, D3DDEVTYPE type, D3DCAPS9& caps) const override {
        const HRESULT hr = Check(adapter, type);
        if (Succeeded(hr)) {
            caps = m_caps;
        }
        return hr;
    }

    HRESULT CheckDeviceFormat(std::uint32_t adapter, D3DDEVTYPE type, D3DFORMAT display, std::uint32_t usage,
                              D3DRESOURCETYPE resource, D3DFORMAT format) const override {
        const bool isDepth = IsDepthFormat(format);
        const bool fits = isDepth ? resource == D3DRTYPE_SURFACE && (usage & D3DUSAGE_RENDERTARGET) == 0
                                  : (usage & D3DUSAGE_DEPTHSTENCIL) == 0;
        const HRESULT hr = Check(adapter, type);
        return Failed(hr) || (display == DesktopFormat && fits && FindFormat(format) != nullptr) ? hr
                                                                                                 : D3DERR_NOTAVAILABLE;
    }

    HRESULT CheckDeviceFormatConversion(std::uint32_t adapter, D3DDEVTYPE type, D3DFORMAT from,
                                        D3DFORMAT to) const override {
        const bool isPossible =
            FindFormat(from) != nullptr && FindFormat(to) != nullptr && IsDepthFormat(from) == IsDepthFormat(to);
        const HRESULT hr = Check(adapter, type);
        return Failed(hr) || isPossible ? hr : D3DERR_NOTAVAILABLE;
    }

    HRESULT CheckDeviceMultiSampleType(std::uint32_t adapter, D3DDEVTYPE type, D3DFORMAT format, bool,
                                       D3DMULTISAMPLE_TYPE multiSample) const override {
        const auto samples = static_cast<std::uint32_t>(multiSample);
        const bool isOffered = samples == D3DMULTISAMPLE_NONE || (samples > 1 && std::has_single_bit(samples) &&
                                                                  samples <= std::uint32_t(m_abilities.samples));
        const HRESULT hr = Check(adapter, type);
        return Failed(hr) || (isOffered && FindFormat(format) != nullptr) ? hr : D3DERR_NOTAVAILABLE;
    }

    HRESULT CreateDevice(std::uint32_t adapter, D3DDEVTYPE type, GameWindow& window, std::uint32_t,
                         D3DPRESENT_PARAMETERS& parameters, std::shared_ptr<IDirect3DDevice9>& device) override {
        TRY(Check(adapter, type));
        std::shared_ptr<GlContext> gl = GlContext::Create(window.Native());
        if (gl == nullptr) {
            return D3DERR_NOTAVAILABLE;
        }
        const auto made = std::make_shared<Device>(shared_from_this(), window, std::move(gl), m_caps);
        const HRESULT hr = made->Reset(parameters);
        if (Succeeded(hr)) {
            device = made;
        }
        return hr;
    }

private:
    static HRESULT Check(std::uint32_t adapter, D3DDEVTYPE type) {
        if (adapter != OnlyAdapter) {
            return D3DERR_INVALIDCALL;
        }
        return type == D3DDEVTYPE_HAL ? D3D_OK : D3DERR_NOTAVAILABLE;
    }

    static D3DDISPLAYMODE OurMode() {
        return {.Width = GameWindow::ClientWidth, .Height = GameWindow::ClientHeight, .Format = DesktopFormat};
    }

    Abilities m_abilities;
    D3DCAPS9 m_caps;
};

}  // namespace

}  // namespace direct3d

std::shared_ptr<IDirect3D9> Direct3DCreate9() {
    std::optional<direct3d::Abilities> abilities = direct3d::AskOpenGl();
    return abilities ? std::make_shared<direct3d::Adapter>(std::move(*abilities)) : nullptr;
}
