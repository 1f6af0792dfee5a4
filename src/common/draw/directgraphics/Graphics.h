// The one drawing device with its window and full-screen modes, and everything that belongs to it directly.
//
// Rendering, presentation, states, captures and mode changes belong to the thread that made the device; others get
// E_WRONG_STATE. Textures and surfaces may be made and released on any thread.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string_view>
#include <vector>

#include "base/Geometry.h"
#include "direct3d/Direct3D.h"
#include "directgraphics/DeviceCaps.h"
#include "directgraphics/Surface.h"
#include "directgraphics/Texture.h"

class GameWindow;

enum class DisplayMode : std::int32_t { Window = 0, FullScreen = 1 };

/// What the player chose for the device.
struct SGraphicsSettings {
    std::uint32_t adapter = 0;
    D3DDEVTYPE deviceType = D3DDEVTYPE_HAL;
    std::uint32_t behaviourFlags = D3DCREATE_SOFTWARE_VERTEXPROCESSING | D3DCREATE_MULTITHREADED;
    D3DPRESENT_PARAMETERS presentParams;  ///< The back buffer's size must be set.
    D3DFORMAT fullScreenFormat = D3DFMT_UNKNOWN;
    D3DFORMAT defaultTextureFormat = D3DFMT_A8R8G8B8;
    std::uint32_t filterIndex = 0;
    bool mipmapsEnabled = true;
    D3DMULTISAMPLE_TYPE multiSampleType = D3DMULTISAMPLE_NONE;
    bool windowedOnly = false;  ///< The adapter offers no full-screen mode.
};

class CGraphics {
public:
    using DeviceCallback = std::function<bool(CGraphics&)>;

    CGraphics() = default;
    ~CGraphics();
    CGraphics(const CGraphics&) = delete;
    CGraphics& operator=(const CGraphics&) = delete;

    /// The calling thread becomes the device's. Starts in the mode that ChangeDisplayMode recorded before.
    HRESULT Create(IDirect3D9& direct3D, GameWindow& window, const SGraphicsSettings& settings);
    void Release();

    // The window and the display mode.
    void SetWindowPosition(POINT position);
    void ApplyWindowMode(GameWindow& window, DisplayMode mode, bool show);
    /// Without a device the mode is only recorded (E_NOT_INITIALISED). With keepWindow the window is left alone.
    HRESULT ChangeDisplayMode(DisplayMode mode, bool keepWindow);
    DisplayMode GetDisplayMode() const { return m_displayMode; }
    D3DFORMAT GetFullScreenFormat() const { return m_fullScreenFormat; }
    bool IsWindowedOnly() const { return m_windowedOnly; }

    // A lost device.
    HRESULT TestCooperativeLevel();
    /// Resets a device that can be reset; S_OK also while it still has to wait. Without force a windowed device is not
    /// examined.
    HRESULT CheckDeviceState(bool force);
    /// Stays true until the device has been reset.
    bool IsDeviceLost() const { return m_deviceLost; }
    /// Marks the device as lost though it doesn't say so, and the next check resets it: after the computer slept,
    /// pictures may be gone.
    void LoseDevice();
    bool WasDeviceReset() const { return m_deviceWasReset; }
    void ClearDeviceReset() { m_deviceWasReset = false; }
    /// Called before and after every reset, under the object's lock. False makes the reset fail. Both may be
    /// empty.
    void SetDeviceCallbacks(DeviceCallback lost, DeviceCallback reset);

    // Textures that asked for a temporary release lose their video memory once a frame, after drawing.
    void SetTemporaryReleasePending(bool pending);
    bool IsTemporaryReleasePending() const { return m_temporaryReleasePending; }
    HRESULT ProcessTemporaryReleases();

    // Scenes never nest: every draw function begins and ends its own.
    HRESULT BeginScene();
    HRESULT EndScene();
    HRESULT Present();
    HRESULT Clear();
    void SetClearColor(COLORREF color);
    /// With anti-aliasing: copies the frame into the back buffer.
    HRESULT ResolveMultiSampleTarget();

    // States.
    bool SetFullViewport();
    void SetDefaultTransforms();
    void ApplyDefaultStates();
    HRESULT SetPointSampling(std::uint32_t stage);
    HRESULT SetConfiguredSampling(std::uint32_t stage);
    HRESULT SetMipFilter(std::uint32_t stage, bool enable);
    void EnableMultiSampleAntialias(bool enable);
    void DisableMultiSampleAntialias();

    // What the device is.
    /// Null without a device.
    IDirect3DDevice9* GetDevice() const { return m_device.get(); }
    GameWindow* GetWindow() const { return m_window; }
    std::uint32_t GetWidth() const { return m_presentParams.BackBufferWidth; }
    std::uint32_t GetHeight() const { return m_presentParams.BackBufferHeight; }
    D3DFORMAT GetBackBufferFormat() const { return m_presentParams.BackBufferFormat; }
    const D3DCAPS9& GetCaps() const { return m_caps; }
    D3DTEXTUREFILTERTYPE GetMinFilter() const { return m_sampling.minFilter; }
    bool IsMultiSampled() const { return m_multiSampleType != D3DMULTISAMPLE_NONE; }
    bool IsOwnerThread() const;
    bool IsVSyncEnabled() const;
    bool GetVertexProcessingFlag() const { return m_hardwareVertices; }
    bool IsMipmapDisabled() const { return !m_mipmapsEnabled; }
    D3DFORMAT ResolveTextureFormat(D3DFORMAT format) const;
    D3DFORMAT ResolveSurfaceFormat(D3DFORMAT format) const;

    // Video memory. The name is for the log.
    /// Levels: 0 for a full chain where mipmaps are enabled.
    HRESULT CreateVTexture(std::unique_ptr<CVTexture>& texture, std::uint32_t edge, std::uint32_t levels,
                           D3DFORMAT format, bool renderTarget, std::u16string_view name = {});
    /// As large as the source and linked to it; with `upload` also filled from it.
    HRESULT CreateVTextureFromImage(std::unique_ptr<CVTexture>& texture, CSTexture& source, std::uint32_t levels = 1,
                                    bool renderTarget = false, std::u16string_view name = {}, bool upload = true);
    HRESULT CreateVSurface(std::unique_ptr<CVSurface>& surface, std::uint32_t width, std::uint32_t height,
                           D3DFORMAT format, bool renderTarget, bool lockable, std::u16string_view name = {});
    /// The same as deleting it. False, and nothing happens, for one that this object did not make.
    bool ReleaseVTexture(std::unique_ptr<CVTexture>& texture);
    bool ReleaseVSurface(std::unique_ptr<CVSurface>& surface);

    // The frame as drawn so far.
    /// Converts where the formats differ.
    HRESULT CopyBackBufferToSurface(IDirect3DSurface9* destination);
    /// Into a surface of the screen's size and format.
    HRESULT CaptureBackBuffer(IDirect3DSurface9* destination);
    HRESULT CaptureBackBufferToTexture(const CVTexture& texture);

private:
    friend class CVideoMemRes;
    using Lock = std::lock_guard<std::recursive_mutex>;

    HRESULT CreateDevice(IDirect3D9& direct3D, GameWindow& window, const SGraphicsSettings& settings);
    HRESULT CheckDevice() const;  ///< The caller's thread, then the device itself.
    HRESULT CreateMultiSampleTarget();
    HRESULT BindMultiSampleTarget();
    HRESULT UnbindMultiSampleTarget();
    HRESULT CaptureDefaultStates();
    void PaintWindowBackground();
    void FillPresentParams(DisplayMode mode, D3DPRESENT_PARAMETERS& parameters) const;
    HRESULT SwitchMode(bool keepWindow);
    HRESULT ResetDevice();
    bool OnDeviceLost();
    bool OnDeviceReset();
    HRESULT SetSampling(std::uint32_t stage, const SSamplerFilter& filter);
    HRESULT GetDrawnFrame(std::shared_ptr<IDirect3DSurface9>& surface);

    HRESULT CreateVSurfaceAs(std::unique_ptr<CVSurface>& surface, const CSurface::Description& description,
                             std::u16string_view name);
    void Register(CVideoMemRes& resource);
    void Unregister(CVideoMemRes& resource);

    mutable std::recursive_mutex m_lock;
    std::atomic<std::uint32_t> m_deviceThread = NoThread;
    std::shared_ptr<IDirect3DDevice9> m_device;
    GameWindow* m_window = nullptr;
    POINT m_windowPosition;
    DisplayMode m_displayMode = DisplayMode::Window;
    D3DPRESENT_PARAMETERS m_presentParams;  ///< With what the device chose.
    D3DFORMAT m_fullScreenFormat = D3DFMT_UNKNOWN;
    D3DFORMAT m_defaultTextureFormat = D3DFMT_UNKNOWN;
    D3DCAPS9 m_caps;
    SSamplerFilter m_sampling;
    bool m_hardwareVertices = false;
    bool m_mipmapsEnabled = false;
    bool m_windowedOnly = false;

    bool m_changingMode = false;
    bool m_deviceLost = false;
    bool m_deviceWasReset = false;
    bool m_temporaryReleasePending = false;

    std::shared_ptr<IDirect3DStateBlock9> m_defaultStates;
    D3DCOLOR m_clearColor = D3DCOLOR::From(Black, 255);
    DeviceCallback m_lostCallback;
    DeviceCallback m_resetCallback;

    std::vector<CVideoMemRes*> m_resources;  ///< In the order in which they were made.

    // With anti-aliasing every frame is drawn into a target of its own; the swap chain's surfaces wait here.
    D3DMULTISAMPLE_TYPE m_multiSampleType = D3DMULTISAMPLE_NONE;
    std::shared_ptr<IDirect3DSurface9> m_savedBackBuffer;
    std::shared_ptr<IDirect3DSurface9> m_savedDepthSurface;
    std::unique_ptr<CVSurface> m_multiSampleTarget;
    std::unique_ptr<CVSurface> m_multiSampleDepth;

    static constexpr std::uint32_t NoThread = 0xFFFFFFFF;
};

extern CGraphics TheGraphics;

/// Maps a point through two matrices, a view and a projection, to pixels of the 800 x 600 screen, with z = 0.
D3DMATRIX MakeScreenTransform(const D3DMATRIX& view, const D3DMATRIX& projection);
