// Mode changes and lost devices: every resource in video memory goes before a reset and comes back after it.
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "threads/Clock.h"

void CGraphics::FillPresentParams(DisplayMode mode, D3DPRESENT_PARAMETERS& parameters) const {
    parameters.Windowed = mode == DisplayMode::Window;
    parameters.BackBufferFormat = parameters.Windowed ? D3DFMT_UNKNOWN : m_fullScreenFormat;
    parameters.FullScreen_RefreshRateInHz = 0;
    parameters.BackBufferCount = 1;
}

HRESULT CGraphics::ChangeDisplayMode(DisplayMode mode, bool keepWindow) {
    const Lock lock(m_lock);
    if (!IsOwnerThread()) {
        return LogFail(E_WRONG_STATE);
    }
    if (m_changingMode) {
        return S_OK;  // The window's own events lead here while it changes.
    }
    m_displayMode = mode;
    if (!m_device) {
        return E_NOT_INITIALISED;
    }
    m_changingMode = true;
    const HRESULT hr = SwitchMode(keepWindow);
    m_changingMode = false;
    return hr;
}

HRESULT CGraphics::SwitchMode(bool keepWindow) {
    FillPresentParams(m_displayMode, m_presentParams);
    if (!OnDeviceLost()) {
        return LogFail(E_FAIL);
    }
    // The window covers the screen before the reset and gets its frame back after it.
    if (!keepWindow && m_displayMode == DisplayMode::FullScreen) {
        ApplyWindowMode(*m_window, m_displayMode, true);
    }
    TRY(LogHr(ResetDevice()));
    if (m_fullScreenFormat == D3DFMT_UNKNOWN) {
        m_fullScreenFormat = m_presentParams.BackBufferFormat;
    }
    PaintWindowBackground();
    LogHr(m_device->GetDeviceCaps(m_caps));
    if (!keepWindow && m_displayMode == DisplayMode::Window) {
        ApplyWindowMode(*m_window, m_displayMode, true);
    }
    if (!OnDeviceReset()) {
        return LogFail(E_FAIL);
    }
    PaintWindowBackground();
    m_deviceLost = false;
    m_deviceWasReset = true;
    return S_OK;
}

HRESULT CGraphics::ResetDevice() {
    constexpr int maxAttempts = 10;
    HRESULT hr = S_OK;
    for (int attempt = 0; attempt < maxAttempts; ++attempt) {
        Clock::Sleep(1);
        hr = m_device->Reset(m_presentParams);
        if (hr != D3DERR_DEVICELOST) {
            break;
        }
    }
    return hr;
}

bool CGraphics::OnDeviceLost() {
    for (std::uint32_t stage = 0; stage < m_caps.MaxSimultaneousTextures; ++stage) {
        m_device->SetTexture(stage, nullptr);
    }
    if (Failed(UnbindMultiSampleTarget())) {
        return false;
    }
    for (CVideoMemRes* resource : m_resources) {
        if (const HRESULT hr = resource->OnLostDevice(); Failed(hr)) {
            LogHr(hr);
            return false;
        }
    }
    m_defaultStates.reset();
    if (m_lostCallback && !m_lostCallback(*this)) {
        LogFail(E_FAIL);
        return false;
    }
    return true;
}

bool CGraphics::OnDeviceReset() {
    if (Failed(CaptureDefaultStates())) {
        return false;
    }
    for (CVideoMemRes* resource : m_resources) {
        if (const HRESULT hr = resource->OnResetDevice(); Failed(hr)) {
            LogHr(hr);
            return false;
        }
    }
    if (IsMultiSampled() && Failed(BindMultiSampleTarget())) {
        return false;
    }
    if (m_resetCallback && !m_resetCallback(*this)) {
        LogFail(E_FAIL);
        return false;
    }
    return true;
}

HRESULT CGraphics::TestCooperativeLevel() {
    const Lock lock(m_lock);
    if (!IsOwnerThread()) {
        return LogFail(E_WRONG_STATE);
    }
    if (!m_device || m_changingMode) {
        return S_OK;
    }
    const HRESULT hr = m_device->TestCooperativeLevel();
    m_deviceLost |= Failed(hr);
    return hr;
}

void CGraphics::LoseDevice() {
    const Lock lock(m_lock);
    m_deviceLost = m_device != nullptr;
}

HRESULT CGraphics::CheckDeviceState(bool force) {
    const Lock lock(m_lock);
    if (!IsOwnerThread()) {
        return LogFail(E_WRONG_STATE);
    }
    if (!m_device || m_changingMode || (!force && m_displayMode == DisplayMode::Window)) {
        return S_OK;
    }
    const HRESULT state = TestCooperativeLevel();
    if (state == D3DERR_DEVICELOST) {
        return S_OK;  // It can't be reset yet; the caller asks again.
    }
    if (!m_deviceLost) {
        return state;
    }
    return LogHr(ChangeDisplayMode(m_displayMode, true));
}

void CGraphics::SetDeviceCallbacks(DeviceCallback lost, DeviceCallback reset) {
    const Lock lock(m_lock);
    m_lostCallback = std::move(lost);
    m_resetCallback = std::move(reset);
}

void CGraphics::SetTemporaryReleasePending(bool pending) {
    const Lock lock(m_lock);
    if (IsOwnerThread()) {
        m_temporaryReleasePending = pending;
    }
}

HRESULT CGraphics::ProcessTemporaryReleases() {
    const Lock lock(m_lock);
    if (!IsOwnerThread()) {
        return LogFail(E_WRONG_STATE);
    }
    for (CVideoMemRes* resource : m_resources) {
        if (!resource->IsReleaseRequested()) {
            continue;
        }
        TRY(LogHr(resource->ReleaseTemporarily()));
    }
    m_temporaryReleasePending = false;
    return S_OK;
}
