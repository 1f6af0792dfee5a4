// The drawing device. States are kept as they are set, and what callers draw is put off until the frame is presented or
// somebody needs the picture. Where the frame equals the last one, nothing is drawn again.
#pragma once

#include "direct3d/Copies.h"
#include "direct3d/DeviceState.h"
#include "direct3d/DrawList.h"
#include "direct3d/Pipeline.h"
#include "direct3d/VertexInput.h"

namespace direct3d {

class Device final : public IDirect3DDevice9, public std::enable_shared_from_this<Device> {
public:
    /// The window must live longer. Reset must follow: images know their device, so a constructor can't make any.
    Device(std::shared_ptr<IDirect3D9> direct3d, const GameWindow& window, std::shared_ptr<GlContext> gl,
           const D3DCAPS9& caps);
    ~Device() override;

    HRESULT TestCooperativeLevel() override { return D3D_OK; }
    HRESULT Reset(D3DPRESENT_PARAMETERS& parameters) override;
    HRESULT Present(const RECT* source, const RECT* destination) override;
    void SkipFrame() override;
    HRESULT GetDeviceCaps(D3DCAPS9& caps) const override;
    std::shared_ptr<IDirect3D9> GetDirect3D() const override { return m_direct3d; }
    std::uint32_t GetAvailableTextureMem() const override;

    HRESULT CreateTexture(std::uint32_t width, std::uint32_t height, std::uint32_t levels, std::uint32_t usage,
                          D3DFORMAT format, D3DPOOL pool, std::shared_ptr<IDirect3DTexture9>& texture) override;
    HRESULT CreateRenderTarget(std::uint32_t width, std::uint32_t height, D3DFORMAT format,
                               D3DMULTISAMPLE_TYPE multiSample, std::uint32_t quality, bool lockable,
                               std::shared_ptr<IDirect3DSurface9>& surface) override;
    HRESULT CreateDepthStencilSurface(std::uint32_t width, std::uint32_t height, D3DFORMAT format,
                                      D3DMULTISAMPLE_TYPE multiSample, std::uint32_t quality, bool discard,
                                      std::shared_ptr<IDirect3DSurface9>& surface) override;
    HRESULT CreateOffscreenPlainSurface(std::uint32_t width, std::uint32_t height, D3DFORMAT format, D3DPOOL pool,
                                        std::shared_ptr<IDirect3DSurface9>& surface) override;
    HRESULT CreateVertexBuffer(std::uint32_t size, std::uint32_t usage, std::uint32_t fvf, D3DPOOL pool,
                               std::shared_ptr<IDirect3DVertexBuffer9>& buffer) override;
    HRESULT CreateIndexBuffer(std::uint32_t size, std::uint32_t usage, D3DPOOL pool,
                              std::shared_ptr<IDirect3DIndexBuffer9>& buffer) override;
    HRESULT CreateStateBlock(D3DSTATEBLOCKTYPE type, std::shared_ptr<IDirect3DStateBlock9>& block) override;

    HRESULT UpdateTexture(IDirect3DTexture9* source, IDirect3DTexture9* destination) override;
    HRESULT StretchRect(IDirect3DSurface9* source, const RECT* sourceRect, IDirect3DSurface9* destination,
                        const RECT* destinationRect, D3DTEXTUREFILTERTYPE filter) override;
    HRESULT ColorFill(IDirect3DSurface9* surface, const RECT* rect, D3DCOLOR color) override;
    /// Copies between surfaces of any pool: the common area, or everything stretched. Memory to memory works on any
    /// thread when nothing is stretched.
    HRESULT LoadSurface(IDirect3DSurface9& source, IDirect3DSurface9& destination, bool stretches);

    HRESULT GetBackBuffer(std::uint32_t swapChain, std::uint32_t index, D3DBACKBUFFER_TYPE type,
                          std::shared_ptr<IDirect3DSurface9>& surface) override;
    HRESULT SetRenderTarget(std::uint32_t index, const std::shared_ptr<IDirect3DSurface9>& surface) override;
    HRESULT GetRenderTarget(std::uint32_t index, std::shared_ptr<IDirect3DSurface9>& surface) override;
    HRESULT SetDepthStencilSurface(const std::shared_ptr<IDirect3DSurface9>& surface) override;
    HRESULT GetDepthStencilSurface(std::shared_ptr<IDirect3DSurface9>& surface) override;
    HRESULT Clear(std::uint32_t flags, D3DCOLOR color, float z, std::uint32_t stencil) override;

    void SetRenderState(D3DRENDERSTATETYPE state, std::uint32_t value) override;
    HRESULT GetRenderState(D3DRENDERSTATETYPE state, std::uint32_t& value) const override;
    void SetTextureStageState(std::uint32_t stage, D3DTEXTURESTAGESTATETYPE state, std::uint32_t value) override;
    void SetSamplerState(std::uint32_t sampler, D3DSAMPLERSTATETYPE state, std::uint32_t value) override;
    void SetTransform(D3DTRANSFORMSTATETYPE state, const D3DMATRIX& matrix) override;
    HRESULT GetTransform(D3DTRANSFORMSTATETYPE state, D3DMATRIX& matrix) const override;
    HRESULT SetViewport(const D3DVIEWPORT9& viewport) override;
    HRESULT GetViewport(D3DVIEWPORT9& viewport) const override;
    void SetMaterial(const D3DMATERIAL9& material) override;
    void SetLight(std::uint32_t index, const D3DLIGHT9& light) override;
    void LightEnable(std::uint32_t index, bool enable) override;
    void SetClipPlane(std::uint32_t index, const float (&plane)[4]) override;
    void SetTexture(std::uint32_t stage, const std::shared_ptr<IDirect3DTexture9>& texture) override;
    void SetFVF(std::uint32_t fvf) override;
    void SetSoftwareVertexProcessing(bool) override {}

    HRESULT BeginScene() override;
    HRESULT EndScene() override;
    HRESULT DrawPrimitiveUP(D3DPRIMITIVETYPE type, std::uint32_t primitives, const void* vertices,
                            std::uint32_t stride) override;
    HRESULT DrawIndexedPrimitiveUP(D3DPRIMITIVETYPE type, std::uint32_t vertexCount, std::uint32_t primitives,
                                   const std::uint16_t* indexes, const void* vertices, std::uint32_t stride) override;
    void SetStreamSource(const std::shared_ptr<IDirect3DVertexBuffer9>& buffer, std::uint32_t offset,
                         std::uint32_t stride) override;
    void SetIndices(const std::shared_ptr<IDirect3DIndexBuffer9>& buffer) override;
    HRESULT DrawPrimitive(D3DPRIMITIVETYPE type, std::uint32_t firstVertex, std::uint32_t primitives) override;
    HRESULT DrawIndexedPrimitive(D3DPRIMITIVETYPE type, std::int32_t baseVertex, std::uint32_t firstIndex,
                                 std::uint32_t primitives) override;

    const FullDeviceState& State() const { return m_state; }
    void SetState(const FullDeviceState& state);

private:
    HRESULT MakeImage(const D3DSURFACE_DESC& desc, std::uint32_t levels, std::shared_ptr<Image>& image);
    HRESULT MakeSurface(const D3DSURFACE_DESC& desc, std::shared_ptr<IDirect3DSurface9>& surface);
    template <typename Value>
    void Store(Value& stored, const Value& value, std::uint32_t changes);
    void StretchAnywhere(const Place& source, const Place& destination);
    TargetSize Target() const;
    bool HasDepth(const Surface& target) const;
    bool CanGoOnIn(const Surface& target, const RECT& area) const;
    void BindTarget();
    void LeaveTarget();
    // PutOff adds a step to m_frame, and RunPutOff runs the steps that haven't run yet. While the targets still show
    // m_lastFrame, it draws only inside the area in which the two differ.
    void PutOff(DrawList::Step step, const void* vertices);
    void RunPutOff(bool isNeeded = true);
    void RunSteps(const RECT& area);
    void RunStep(const DrawList::Step& step, const RECT& area);
    void RunCopy(const DrawList::Step& step);
    void CopyExcerpt(const Place& from, const Place& to, const std::shared_ptr<Surface>& surface, bool isLinear);
    void BeginNextFrame();
    void DeleteDiscarded();
    void PutOffKept(DrawList::Step step);
    void DrawKept(const DrawList::Step& step);
    void Show(const RECT& from, const RECT& onWindow, SIZE window);
    void WaitForScreen() const;

    std::shared_ptr<IDirect3D9> m_direct3d;
    const GameWindow& m_window;
    std::shared_ptr<GlContext> m_gl;
    D3DCAPS9 m_caps;
    Pipeline m_pipeline;
    VertexInput m_input;

    FullDeviceState m_state;
    std::uint32_t m_changes = ChangeAll;  ///< Since the last draw was asked for.

    std::vector<std::byte> m_unfolded;  ///< Vertices of an indexed draw, one for each index.

    DrawList m_frame, m_lastFrame;
    bool m_isFrameComplete = true;       ///< Nothing but its steps was drawn since it began.
    std::size_t m_stepsRun = 0;          ///< Of this frame.
    std::uint32_t m_unsent = ChangeAll;  ///< Changes that steps brought and OpenGL hasn't heard of.

    /// A copy out of the unfinished picture. Message windows take one in each frame, of what lies below them.
    struct Excerpt {
        std::shared_ptr<IDirect3DSurface9> surface;
        std::uint64_t version = 0;  ///< Of the copy.
        std::size_t steps = 0;      ///< What had been drawn of the frame.
        RECT from, to;
        bool isLinear = false;
        bool isOfThisFrame = false;
    };
    Excerpt m_excerpt;
    bool m_isSkipping = false;  ///< Nobody saw the last frame.

    /// What Present showed last, and where. The same again needn't be shown.
    struct Shown {
        std::uint64_t version = 0;
        RECT from, onWindow;
        SIZE window;
        std::uint32_t exposures = 0;
        bool operator==(const Shown&) const = default;
    };
    Shown m_shown;
    std::uint64_t m_shownAt = 0;    ///< ms
    std::uint64_t m_exposedAt = 0;  ///< ms; when the window had last lost what it showed.
    bool m_waitsForScreen = false;

    std::shared_ptr<Surface> m_backBuffer, m_target, m_depth;
    bool m_isTargetBound = false;
    bool m_isInScene = false;
};

}  // namespace direct3d
