#include "directgraphics/Surface.h"

#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/GsCopy.h"
#include "directgraphics/PixelFormat.h"

HRESULT CSurface::GetDesc(D3DSURFACE_DESC& desc) const {
    const std::lock_guard lock(m_lock);
    return m_surface ? m_surface->GetDesc(desc) : LogFail(E_INVALID_DATA);
}

HRESULT CSurface::LockRect(D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags) {
    const std::lock_guard lock(m_lock);
    if (!m_surface) {
        return LogFail(E_FAIL);
    }
    return LogHr(m_surface->LockRect(locked, rect, flags));
}

HRESULT CSurface::UnlockRect() {
    const std::lock_guard lock(m_lock);
    if (!m_surface) {
        return LogFail(E_FAIL);
    }
    return LogHr(m_surface->UnlockRect());
}

HRESULT CSurface::FillColor(D3DCOLOR color) {
    const std::lock_guard lock(m_lock);
    if (!m_surface) {
        return LogFail(E_FAIL);
    }
    if (m_description.pool == D3DPOOL_DEFAULT) {
        const std::shared_ptr<IDirect3DDevice9> device = m_surface->GetDevice();
        return LogHr(device ? device->ColorFill(m_surface.get(), nullptr, color) : E_FAIL);
    }
    if (!GetFormatPixelInfo(m_format)) {
        return LogFail(E_WRONG_STATE);
    }
    return GsFillSurfaceRect(m_surface.get(), color.WithoutAlpha(), color.Alpha());
}

HRESULT CSurface::CreateDeviceSurface(IDirect3DDevice9* device, const Description& description) {
    if (!device || (description.renderTarget && description.pool != D3DPOOL_DEFAULT)) {
        return LogFail(E_INVALIDARG);
    }
    const auto& [width, height, format, pool, renderTarget, lockable, depthStencil, multiSample] = description;
    std::shared_ptr<IDirect3DSurface9> surface;
    HRESULT hr = S_OK;
    if (depthStencil) {
        hr = device->CreateDepthStencilSurface(width, height, format, multiSample, 0, false, surface);
    } else if (renderTarget) {
        hr = device->CreateRenderTarget(width, height, format, multiSample, 0, lockable, surface);
    } else {
        hr = device->CreateOffscreenPlainSurface(width, height, format, pool, surface);
    }
    if (Failed(hr)) {
        LogHr(hr);
        if (renderTarget) {
            LogPrint(Here(), LogType::Error, u"w=%u, h=%u, f=%u(%s), lock=%s", width, height, format,
                     FormatDepthName(format), lockable ? u"yes" : u"no");
        } else if (!depthStencil) {
            LogPrint(Here(), LogType::Error, u"w=%u, h=%u, f=%u(%s), p=%u(%s)", width, height, format,
                     FormatDepthName(format), pool, PoolName(pool));
        }
        return hr;
    }
    D3DSURFACE_DESC desc;
    hr = surface->GetDesc(desc);
    if (Failed(hr)) {
        return LogHr(hr);
    }
    m_surface = std::move(surface);
    m_description = description;
    m_width = desc.Width;
    m_height = desc.Height;
    m_format = desc.Format;
    return S_OK;
}

void CSurface::ReleaseSurface() {
    const std::lock_guard lock(m_lock);
    m_surface.reset();
    m_description = {};
    m_width = 0;
    m_height = 0;
    m_format = D3DFMT_UNKNOWN;
}

HRESULT CSSurface::CreateSystemMemory(CGraphics& graphics, std::uint32_t width, std::uint32_t height,
                                      D3DFORMAT format) {
    const Description description{
        .width = width, .height = height, .format = graphics.ResolveSurfaceFormat(format), .pool = D3DPOOL_SYSTEMMEM};
    const std::lock_guard lock(m_lock);
    Release();
    return CreateDeviceSurface(graphics.GetDevice(), description);
}

CVSurface::~CVSurface() {
    LeaveRegistry();
}

HRESULT CVSurface::Create(CGraphics& graphics, const Description& description) {
    Description resolved = description;
    resolved.format = graphics.ResolveSurfaceFormat(description.format);
    const std::lock_guard lock(m_lock);
    m_asked = description;
    return CreateDeviceSurface(graphics.GetDevice(), resolved);
}

HRESULT CVSurface::OnLostDevice() {
    const std::lock_guard lock(m_lock);
    if (m_temporarilyReleased) {
        return S_FALSE;
    }
    m_surface.reset();
    return S_OK;
}

HRESULT CVSurface::OnResetDevice() {
    if (m_temporarilyReleased) {
        return S_FALSE;
    }
    TRY(LogHr(Create(*GetOwner(), m_asked)));
    if (!m_description.depthStencil) {
        MayFail(FillColor({}));
    }
    return S_OK;
}

HRESULT CVSurface::ReleaseTemporarily() {
    const std::lock_guard lock(m_lock);
    m_surface.reset();
    m_temporarilyReleased = true;
    return S_OK;
}

void CVSurface::ReleaseForGood() {
    ReleaseSurface();
    m_temporarilyReleased = false;
}
