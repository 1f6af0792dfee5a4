#include "directgraphics/Graphics.h"

#include <bit>

#include "app/Log.h"
#include "direct3d/Direct3DX.h"
#include "threads/Threads.h"
#include "window/GameWindow.h"

CGraphics TheGraphics;

namespace {

constexpr std::uint32_t HardwareVertexFlags = D3DCREATE_HARDWARE_VERTEXPROCESSING | D3DCREATE_MIXED_VERTEXPROCESSING;

}  // namespace

CGraphics::~CGraphics() {
    Release();
}

HRESULT CGraphics::Create(IDirect3D9& direct3D, GameWindow& window, const SGraphicsSettings& settings) {
    const Lock lock(m_lock);
    SSamplerFilter sampling;
    TRY(FilterIndexToSamplerStates(settings.filterIndex, sampling));
    Release();
    m_sampling = sampling;
    m_deviceThread = CurrentThreadId();

    HRESULT hr = CreateDevice(direct3D, window, settings);
    if (Succeeded(hr) && IsMultiSampled()) {
        hr = CreateMultiSampleTarget();
    }
    if (Succeeded(hr)) {
        hr = CaptureDefaultStates();
    }
    if (Failed(hr)) {
        Release();
        return hr;
    }
    PaintWindowBackground();
    SetDefaultTransforms();
    return S_OK;
}

HRESULT CGraphics::CreateDevice(IDirect3D9& direct3D, GameWindow& window, const SGraphicsSettings& settings) {
    m_fullScreenFormat = settings.fullScreenFormat;
    m_presentParams = settings.presentParams;
    if (!m_presentParams.Windowed) {
        m_presentParams.BackBufferFormat = m_fullScreenFormat;
    }
    ApplyWindowMode(window, m_displayMode, true);
    TRY(LogHr(direct3D.CreateDevice(settings.adapter, settings.deviceType, window, settings.behaviourFlags,
                                    m_presentParams, m_device)));
    m_window = &window;
    m_presentParams.hDeviceWindow = &window;
    m_defaultTextureFormat = settings.defaultTextureFormat;
    m_hardwareVertices = (settings.behaviourFlags & HardwareVertexFlags) != 0;
    m_mipmapsEnabled = settings.mipmapsEnabled;
    m_windowedOnly = settings.windowedOnly;
    m_multiSampleType = settings.multiSampleType;
    LogHr(m_device->GetDeviceCaps(m_caps));
    return S_OK;
}

HRESULT CGraphics::CreateMultiSampleTarget() {
    const CSurface::Description target{.width = GetWidth(),
                                       .height = GetHeight(),
                                       .format = BackBufferFormat,
                                       .renderTarget = true,
                                       .multiSample = m_multiSampleType};
    const CSurface::Description depth{.width = GetWidth(),
                                      .height = GetHeight(),
                                      .format = D3DFMT_D16,
                                      .depthStencil = true,
                                      .multiSample = m_multiSampleType};
    TRY(CreateVSurfaceAs(m_multiSampleTarget, target, {}));
    TRY(CreateVSurfaceAs(m_multiSampleDepth, depth, {}));
    return BindMultiSampleTarget();
}

HRESULT CGraphics::BindMultiSampleTarget() {
    TRY(LogHr(m_device->GetBackBuffer(0, 0, D3DBACKBUFFER_TYPE_MONO, m_savedBackBuffer)));
    TRY(LogHr(m_device->GetDepthStencilSurface(m_savedDepthSurface)));
    TRY(LogHr(m_device->SetRenderTarget(0, m_multiSampleTarget->GetSurface())));
    TRY(LogHr(m_device->SetDepthStencilSurface(m_multiSampleDepth->GetSurface())));
    return S_OK;
}

HRESULT CGraphics::UnbindMultiSampleTarget() {
    HRESULT hr = S_OK;
    if (m_savedBackBuffer) {
        hr = m_device->SetRenderTarget(0, m_savedBackBuffer);
        m_savedBackBuffer.reset();
    }
    if (m_savedDepthSurface && Succeeded(hr)) {
        hr = m_device->SetDepthStencilSurface(m_savedDepthSurface);
    }
    m_savedDepthSurface.reset();
    return Failed(hr) ? LogHr(hr) : S_OK;
}

HRESULT CGraphics::CaptureDefaultStates() {
    DisableMultiSampleAntialias();
    TRY(LogHr(m_device->CreateStateBlock(D3DSBT_ALL, m_defaultStates)));
    TRY(LogHr(m_defaultStates->Capture()));
    return S_OK;
}

void CGraphics::Release() {
    const Lock lock(m_lock);
    if (m_device) {
        MayFail(UnbindMultiSampleTarget());
    }
    m_multiSampleTarget.reset();
    m_multiSampleDepth.reset();
    m_defaultStates.reset();
    for (CVideoMemRes* resource : m_resources) {
        resource->ReleaseForGood();
        resource->m_owner = nullptr;
    }
    m_resources.clear();
    m_device.reset();
    m_deviceThread = NoThread;
    m_window = nullptr;
    m_presentParams = {};
    m_multiSampleType = D3DMULTISAMPLE_NONE;
    m_changingMode = m_deviceLost = m_deviceWasReset = m_temporaryReleasePending = false;
}

void CGraphics::SetWindowPosition(POINT position) {
    const Lock lock(m_lock);
    if (!IsOwnerThread()) {
        return;
    }
    m_windowPosition = position;
    if (m_window && m_displayMode != DisplayMode::FullScreen) {
        ApplyWindowMode(*m_window, m_displayMode, true);
    }
}

void CGraphics::ApplyWindowMode(GameWindow& window, DisplayMode mode, bool show) {
    const Lock lock(m_lock);
    if (!window.SetFullScreen(mode == DisplayMode::FullScreen)) {
        LogFail(E_FAIL);
    }
    if (mode == DisplayMode::Window) {
        window.SetPosition(m_windowPosition);
    }
    window.Show(show);
}

void CGraphics::PaintWindowBackground() {
    HRESULT hr = m_device->Clear(D3DCLEAR_TARGET, D3DCOLOR::From(Black, 255), 0, 0);
    if (Succeeded(hr)) {
        hr = m_device->Present(nullptr, nullptr);
    }
    if (Failed(hr)) {
        LogHr(hr);
    }
}

HRESULT CGraphics::BeginScene() {
    const Lock lock(m_lock);
    if (!IsOwnerThread()) {
        return LogFail(E_WRONG_STATE);
    }
    if (!m_device) {
        return LogFail(E_FAIL);
    }
    const HRESULT hr = m_device->BeginScene();
    if (Failed(hr) && !m_deviceLost) {
        MayFail(TestCooperativeLevel());
    }
    return hr;
}

HRESULT CGraphics::EndScene() {
    const Lock lock(m_lock);
    if (!IsOwnerThread()) {
        return LogFail(E_WRONG_STATE);
    }
    return m_device ? m_device->EndScene() : LogFail(E_FAIL);
}

HRESULT CGraphics::ResolveMultiSampleTarget() {
    const Lock lock(m_lock);
    TRY(CheckDevice());
    if (!IsMultiSampled()) {
        return S_OK;
    }
    TRY(LogHr(m_device->StretchRect(m_multiSampleTarget->GetSurface().get(), nullptr, m_savedBackBuffer.get(), nullptr,
                                    D3DTEXF_LINEAR)));
    return S_OK;
}

HRESULT CGraphics::Present() {
    const Lock lock(m_lock);
    TRY(ResolveMultiSampleTarget());
    TRY(LogHr(m_device->Present(nullptr, nullptr)));
    return S_OK;
}

HRESULT CGraphics::Clear() {
    const Lock lock(m_lock);
    TRY(CheckDevice());
    return LogHr(m_device->Clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, m_clearColor, 1, 0));
}

void CGraphics::SetClearColor(COLORREF color) {
    const Lock lock(m_lock);
    m_clearColor = D3DCOLOR::From(color, 255);
}

bool CGraphics::SetFullViewport() {
    const Lock lock(m_lock);
    if (Failed(CheckDevice())) {
        return false;
    }
    return Succeeded(m_device->SetViewport({0, 0, GetWidth(), GetHeight(), 0, 1}));
}

void CGraphics::SetDefaultTransforms() {
    constexpr float fieldOfView = 0.7853982f;

    const Lock lock(m_lock);
    if (!IsOwnerThread() || !m_device) {
        return;
    }
    const float aspect = static_cast<float>(GetWidth()) / static_cast<float>(GetHeight());
    m_device->SetTransform(D3DTS_VIEW, D3DXMatrixLookAtLH({0, 0, -10}, {0, 0, 0}, {0, 1, 0}));
    m_device->SetTransform(D3DTS_PROJECTION, D3DXMatrixPerspectiveFovLH(fieldOfView, aspect, 1, 1000));
    for (const D3DTRANSFORMSTATETYPE state :
         {D3DTS_TEXTURE0, D3DTS_TEXTURE1, D3DTS_TEXTURE2, D3DTS_TEXTURE3, D3DTS_WORLD}) {
        m_device->SetTransform(state, D3DXMatrixIdentity());
    }
}

void CGraphics::ApplyDefaultStates() {
    const Lock lock(m_lock);
    if (!IsOwnerThread() || !m_defaultStates) {
        return;
    }
    MayFail(m_defaultStates->Apply());
    if (m_hardwareVertices) {
        m_device->SetSoftwareVertexProcessing(true);
    }
}

HRESULT CGraphics::SetPointSampling(std::uint32_t stage) {
    return SetSampling(stage, {});
}

HRESULT CGraphics::SetConfiguredSampling(std::uint32_t stage) {
    return SetSampling(stage, m_sampling);
}

HRESULT CGraphics::SetSampling(std::uint32_t stage, const SSamplerFilter& filter) {
    const Lock lock(m_lock);
    TRY(CheckDevice());
    const std::pair<D3DSAMPLERSTATETYPE, std::uint32_t> states[] = {
        {D3DSAMP_MAGFILTER, filter.magFilter},
        {D3DSAMP_MINFILTER, filter.minFilter},
        {D3DSAMP_MAXANISOTROPY, filter.maxAnisotropy},
    };
    for (const auto& [state, value] : states) {
        m_device->SetSamplerState(stage, state, value);
    }
    return S_OK;
}

HRESULT CGraphics::SetMipFilter(std::uint32_t stage, bool enable) {
    constexpr float sharperLevels = -0.5f;

    const Lock lock(m_lock);
    TRY(CheckDevice());
    if (!enable || !m_mipmapsEnabled) {
        m_device->SetSamplerState(stage, D3DSAMP_MIPFILTER, D3DTEXF_NONE);
        return S_OK;
    }
    m_device->SetSamplerState(stage, D3DSAMP_MIPFILTER, D3DTEXF_LINEAR);
    if ((m_caps.RasterCaps & D3DPRASTERCAPS_MIPMAPLODBIAS) != 0) {
        m_device->SetSamplerState(stage, D3DSAMP_MIPMAPLODBIAS, std::bit_cast<std::uint32_t>(sharperLevels));
    }
    return S_OK;
}

void CGraphics::EnableMultiSampleAntialias(bool enable) {
    if (m_device && IsMultiSampled()) {
        m_device->SetRenderState(D3DRS_MULTISAMPLEANTIALIAS, enable);
    }
}

void CGraphics::DisableMultiSampleAntialias() {
    EnableMultiSampleAntialias(false);
}

bool CGraphics::IsOwnerThread() const {
    const std::uint32_t thread = m_deviceThread;
    if (thread == NoThread || thread == CurrentThreadId()) {
        return true;
    }
    LogFail(E_WRONG_STATE);
    return false;
}

HRESULT CGraphics::CheckDevice() const {
    if (!IsOwnerThread()) {
        return LogFail(E_WRONG_STATE);
    }
    return m_device ? S_OK : LogFail(E_NOT_INITIALISED);
}

bool CGraphics::IsVSyncEnabled() const {
    return m_presentParams.PresentationInterval != D3DPRESENT_INTERVAL_IMMEDIATE;
}

HRESULT CGraphics::GetDrawnFrame(std::shared_ptr<IDirect3DSurface9>& surface) {
    TRY(CheckDevice());
    if (IsMultiSampled()) {
        surface = m_multiSampleTarget->GetSurface();
        return S_OK;
    }
    TRY(LogHr(m_device->GetBackBuffer(0, 0, D3DBACKBUFFER_TYPE_MONO, surface)));
    return S_OK;
}

HRESULT CGraphics::CopyBackBufferToSurface(IDirect3DSurface9* destination) {
    const Lock lock(m_lock);
    if (!destination) {
        return LogFail(E_INVALIDARG);
    }
    std::shared_ptr<IDirect3DSurface9> frame;
    TRY(GetDrawnFrame(frame));
    TRY(LogHr(D3DXLoadSurfaceFromSurface(destination, frame.get(), D3DX_FILTER_NONE)));
    return S_OK;
}

HRESULT CGraphics::CaptureBackBuffer(IDirect3DSurface9* destination) {
    const Lock lock(m_lock);
    if (!destination) {
        return LogFail(E_INVALIDARG);
    }
    if (m_caps.DeviceType != D3DDEVTYPE_HAL || !(m_caps.DevCaps2 & D3DDEVCAPS2_CAN_STRETCHRECT_FROM_TEXTURES)) {
        return CopyBackBufferToSurface(destination);
    }
    std::shared_ptr<IDirect3DSurface9> frame;
    TRY(GetDrawnFrame(frame));
    D3DSURFACE_DESC desc;
    TRY(LogHr(destination->GetDesc(desc)));
    if (desc.Format != GetBackBufferFormat()) {
        return LogFail(E_INVALID_DATA);
    }
    const RECT whole{0, 0, static_cast<std::int32_t>(GetWidth()), static_cast<std::int32_t>(GetHeight())};
    TRY(LogHr(m_device->StretchRect(frame.get(), &whole, destination, &whole, D3DTEXF_NONE)));
    return S_OK;
}

HRESULT CGraphics::CaptureBackBufferToTexture(const CVTexture& texture) {
    if (!texture.IsCreated()) {
        return LogFail(E_INVALIDARG);
    }
    std::shared_ptr<IDirect3DSurface9> surface;
    TRY(texture.GetSurfaceLevel(0, surface));
    return CaptureBackBuffer(surface.get());
}

D3DMATRIX MakeScreenTransform(const D3DMATRIX& view, const D3DMATRIX& projection) {
    const D3DMATRIX toScreen = D3DXMatrixMultiply(D3DXMatrixTranslation(1, -1, 0), D3DXMatrixScaling(400, -300, 0));
    return D3DXMatrixMultiply(D3DXMatrixMultiply(view, projection), toScreen);
}
