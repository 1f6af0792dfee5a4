// The drawing device: a fixed-function device by its usual names, over OpenGL 3.3.
//
// Objects are shared through counted pointers; what needs a device that has gone answers a failure. Textures and
// surfaces may be made, locked and filled on any thread: their OpenGL objects appear on the device's thread at first
// use. From then on those of the default pool are locked only there. Everything that draws, copies on the device or
// presents belongs to the thread that made the device.
//
// Pixel centres lie on whole numbers, as callers expect who subtract 0.5 from screen coordinates; the device puts the
// half pixel back for OpenGL in one place. Vertices with D3DFVF_XYZRHW are screen pixels: transforms don't touch them
// and the viewport only clips them. Row 0 is the top row.
#pragma once

#include <memory>
#include <vector>

#include "direct3d/Direct3DTypes.h"

class GameWindow;
class IDirect3D9;
class IDirect3DDevice9;
class IDirect3DTexture9;

/// A picture: a level of a texture, a render target, a depth buffer or plain memory.
class IDirect3DSurface9 {
public:
    virtual ~IDirect3DSurface9() = default;

    virtual HRESULT GetDesc(D3DSURFACE_DESC& desc) const = 0;
    /// Null locks everything. A rectangle that leaves the surface is refused with D3DERR_INVALIDCALL.
    virtual HRESULT LockRect(D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags) = 0;
    virtual HRESULT UnlockRect() = 0;
    virtual std::shared_ptr<IDirect3DDevice9> GetDevice() const = 0;
};

class IDirect3DTexture9 {
public:
    virtual ~IDirect3DTexture9() = default;

    virtual std::uint32_t GetLevelCount() const = 0;
    virtual HRESULT GetLevelDesc(std::uint32_t level, D3DSURFACE_DESC& desc) const = 0;
    virtual HRESULT GetSurfaceLevel(std::uint32_t level, std::shared_ptr<IDirect3DSurface9>& surface) = 0;
    virtual HRESULT LockRect(std::uint32_t level, D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags) = 0;
    virtual HRESULT UnlockRect(std::uint32_t level) = 0;
    /// What the next UpdateTexture copies; null marks everything.
    virtual HRESULT AddDirtyRect(const RECT* rect) = 0;
};

class IDirect3DVertexBuffer9 {
public:
    virtual ~IDirect3DVertexBuffer9() = default;

    virtual HRESULT Lock(std::uint32_t offset, std::uint32_t size, void*& data, std::uint32_t flags) = 0;
    virtual HRESULT Unlock() = 0;
};

class IDirect3DIndexBuffer9 {
public:
    virtual ~IDirect3DIndexBuffer9() = default;

    virtual HRESULT Lock(std::uint32_t offset, std::uint32_t size, void*& data, std::uint32_t flags) = 0;
    virtual HRESULT Unlock() = 0;
};

/// All states, transforms, textures, lights and the viewport, as they were when captured.
class IDirect3DStateBlock9 {
public:
    virtual ~IDirect3DStateBlock9() = default;

    virtual HRESULT Capture() = 0;
    virtual HRESULT Apply() = 0;
};

class IDirect3DDevice9 {
public:
    virtual ~IDirect3DDevice9() = default;

    // The device and its modes.
    virtual HRESULT TestCooperativeLevel() = 0;
    /// States and targets start afresh, with a new back buffer. Writes back what was chosen.
    virtual HRESULT Reset(D3DPRESENT_PARAMETERS& parameters) = 0;
    virtual HRESULT Present(const RECT* source, const RECT* destination) = 0;
    /// In place of Present, once nobody will read the finished picture any more: what didn't need to be drawn never is.
    virtual void SkipFrame() = 0;
    virtual HRESULT GetDeviceCaps(D3DCAPS9& caps) const = 0;
    virtual std::shared_ptr<IDirect3D9> GetDirect3D() const = 0;
    virtual std::uint32_t GetAvailableTextureMem() const = 0;

    // Resources.
    virtual HRESULT CreateTexture(std::uint32_t width, std::uint32_t height, std::uint32_t levels, std::uint32_t usage,
                                  D3DFORMAT format, D3DPOOL pool, std::shared_ptr<IDirect3DTexture9>& texture) = 0;
    virtual HRESULT CreateRenderTarget(std::uint32_t width, std::uint32_t height, D3DFORMAT format,
                                       D3DMULTISAMPLE_TYPE multiSample, std::uint32_t quality, bool lockable,
                                       std::shared_ptr<IDirect3DSurface9>& surface) = 0;
    virtual HRESULT CreateDepthStencilSurface(std::uint32_t width, std::uint32_t height, D3DFORMAT format,
                                              D3DMULTISAMPLE_TYPE multiSample, std::uint32_t quality, bool discard,
                                              std::shared_ptr<IDirect3DSurface9>& surface) = 0;
    virtual HRESULT CreateOffscreenPlainSurface(std::uint32_t width, std::uint32_t height, D3DFORMAT format,
                                                D3DPOOL pool, std::shared_ptr<IDirect3DSurface9>& surface) = 0;
    virtual HRESULT CreateVertexBuffer(std::uint32_t size, std::uint32_t usage, std::uint32_t fvf, D3DPOOL pool,
                                       std::shared_ptr<IDirect3DVertexBuffer9>& buffer) = 0;
    virtual HRESULT CreateIndexBuffer(std::uint32_t size, std::uint32_t usage, D3DPOOL pool,
                                      std::shared_ptr<IDirect3DIndexBuffer9>& buffer) = 0;  ///< 16-bit indexes.
    virtual HRESULT CreateStateBlock(D3DSTATEBLOCKTYPE type, std::shared_ptr<IDirect3DStateBlock9>& block) = 0;

    // Copies. StretchRect converts between formats; X8R8G8B8 reads as opaque.
    virtual HRESULT UpdateTexture(IDirect3DTexture9* source, IDirect3DTexture9* destination) = 0;
    virtual HRESULT StretchRect(IDirect3DSurface9* source, const RECT* sourceRect, IDirect3DSurface9* destination,
                                const RECT* destinationRect, D3DTEXTUREFILTERTYPE filter) = 0;
    virtual HRESULT ColorFill(IDirect3DSurface9* surface, const RECT* rect, D3DCOLOR color) = 0;

    // Targets.
    virtual HRESULT GetBackBuffer(std::uint32_t swapChain, std::uint32_t index, D3DBACKBUFFER_TYPE type,
                                  std::shared_ptr<IDirect3DSurface9>& surface) = 0;
    virtual HRESULT SetRenderTarget(std::uint32_t index, const std::shared_ptr<IDirect3DSurface9>& surface) = 0;
    virtual HRESULT GetRenderTarget(std::uint32_t index, std::shared_ptr<IDirect3DSurface9>& surface) = 0;
    virtual HRESULT SetDepthStencilSurface(const std::shared_ptr<IDirect3DSurface9>& surface) = 0;
    virtual HRESULT GetDepthStencilSurface(std::shared_ptr<IDirect3DSurface9>& surface) = 0;
    /// Clears the whole viewport.
    virtual HRESULT Clear(std::uint32_t flags, D3DCOLOR color, float z, std::uint32_t stencil) = 0;

    // States.
    virtual void SetRenderState(D3DRENDERSTATETYPE state, std::uint32_t value) = 0;
    virtual HRESULT GetRenderState(D3DRENDERSTATETYPE state, std::uint32_t& value) const = 0;
    virtual void SetTextureStageState(std::uint32_t stage, D3DTEXTURESTAGESTATETYPE state, std::uint32_t value) = 0;
    virtual void SetSamplerState(std::uint32_t sampler, D3DSAMPLERSTATETYPE state, std::uint32_t value) = 0;
    virtual void SetTransform(D3DTRANSFORMSTATETYPE state, const D3DMATRIX& matrix) = 0;
    virtual HRESULT GetTransform(D3DTRANSFORMSTATETYPE state, D3DMATRIX& matrix) const = 0;
    virtual HRESULT SetViewport(const D3DVIEWPORT9& viewport) = 0;
    virtual HRESULT GetViewport(D3DVIEWPORT9& viewport) const = 0;
    virtual void SetMaterial(const D3DMATERIAL9& material) = 0;
    virtual void SetLight(std::uint32_t index, const D3DLIGHT9& light) = 0;
    virtual void LightEnable(std::uint32_t index, bool enable) = 0;
    virtual void SetClipPlane(std::uint32_t index, const float (&plane)[4]) = 0;
    virtual void SetTexture(std::uint32_t stage, const std::shared_ptr<IDirect3DTexture9>& texture) = 0;
    virtual void SetFVF(std::uint32_t fvf) = 0;
    /// Accepted and without effect: the device decides for itself.
    virtual void SetSoftwareVertexProcessing(bool software) = 0;

    // Drawing.
    virtual HRESULT BeginScene() = 0;
    virtual HRESULT EndScene() = 0;
    virtual HRESULT DrawPrimitiveUP(D3DPRIMITIVETYPE type, std::uint32_t primitives, const void* vertices,
                                    std::uint32_t stride) = 0;
    virtual HRESULT DrawIndexedPrimitiveUP(D3DPRIMITIVETYPE type, std::uint32_t vertexCount, std::uint32_t primitives,
                                           const std::uint16_t* indexes, const void* vertices,
                                           std::uint32_t stride) = 0;
    virtual void SetStreamSource(const std::shared_ptr<IDirect3DVertexBuffer9>& buffer, std::uint32_t offset,
                                 std::uint32_t stride) = 0;
    virtual void SetIndices(const std::shared_ptr<IDirect3DIndexBuffer9>& buffer) = 0;
    virtual HRESULT DrawPrimitive(D3DPRIMITIVETYPE type, std::uint32_t firstVertex, std::uint32_t primitives) = 0;
    virtual HRESULT DrawIndexedPrimitive(D3DPRIMITIVETYPE type, std::int32_t baseVertex, std::uint32_t firstIndex,
                                         std::uint32_t primitives) = 0;
};

/// The adapters and what they can do. There is one adapter.
class IDirect3D9 {
public:
    virtual ~IDirect3D9() = default;

    virtual std::uint32_t GetAdapterCount() const = 0;
    virtual HRESULT GetAdapterIdentifier(std::uint32_t adapter, D3DADAPTER_IDENTIFIER9& identifier) const = 0;
    virtual HRESULT GetAdapterDisplayMode(std::uint32_t adapter, D3DDISPLAYMODE& mode) const = 0;
    virtual std::uint32_t GetAdapterModeCount(std::uint32_t adapter, D3DFORMAT format) const = 0;
    virtual HRESULT EnumAdapterModes(std::uint32_t adapter, D3DFORMAT format, std::uint32_t index,
                                     D3DDISPLAYMODE& mode) const = 0;
    virtual HRESULT GetDeviceCaps(std::uint32_t adapter, D3DDEVTYPE type, D3DCAPS9& caps) const = 0;
    virtual HRESULT CheckDeviceFormat(std::uint32_t adapter, D3DDEVTYPE type, D3DFORMAT display, std::uint32_t usage,
                                      D3DRESOURCETYPE resource, D3DFORMAT format) const = 0;
    virtual HRESULT CheckDeviceFormatConversion(std::uint32_t adapter, D3DDEVTYPE type, D3DFORMAT from,
                                                D3DFORMAT to) const = 0;
    virtual HRESULT CheckDeviceMultiSampleType(std::uint32_t adapter, D3DDEVTYPE type, D3DFORMAT format, bool windowed,
                                               D3DMULTISAMPLE_TYPE multiSample) const = 0;
    /// The calling thread becomes the device's thread, and the window must live longer than the device. Writes back
    /// what was chosen.
    virtual HRESULT CreateDevice(std::uint32_t adapter, D3DDEVTYPE type, GameWindow& window,
                                 std::uint32_t behaviourFlags, D3DPRESENT_PARAMETERS& parameters,
                                 std::shared_ptr<IDirect3DDevice9>& device) = 0;
};

/// Null when the system offers no usable OpenGL.
std::shared_ptr<IDirect3D9> Direct3DCreate9();
