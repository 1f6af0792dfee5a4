#include "directgraphics/Texture.h"

#include <algorithm>

#include "app/Log.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/PixelFormat.h"

namespace {

/// Guards every link between a CVTexture and its source, on both sides. Always the last lock to be taken: whoever holds
/// it must not lock a texture.
std::mutex Links;

}  // namespace

std::uint32_t CTexture::GetMemorySize() const {
    const std::lock_guard lock(m_lock);
    if (!m_texture) {
        return 0;
    }
    const std::optional<SGsPixelFormatInfo> info = GetFormatPixelInfo(m_format);
    return info ? m_edge * m_edge * info->bytesPerPixel : 0;
}

HRESULT CTexture::GetLevelDesc(D3DSURFACE_DESC& desc) const {
    const std::lock_guard lock(m_lock);
    if (!m_texture) {
        desc = {};
        return S_FALSE;
    }
    return m_texture->GetLevelDesc(0, desc);
}

HRESULT CTexture::GetSurfaceLevel(std::uint32_t level, std::shared_ptr<IDirect3DSurface9>& surface) const {
    const std::lock_guard lock(m_lock);
    if (!m_texture) {
        return LogFail(E_PENDING);
    }
    return LogHr(m_texture->GetSurfaceLevel(level, surface));
}

HRESULT CTexture::FillColor(float red, float green, float blue, float alpha) {
    const std::lock_guard lock(m_lock);
    if (!m_texture) {
        return LogFail(E_FAIL);
    }
    return LogHr(D3DXFillTexture(m_texture.get(), {red, green, blue, alpha}));
}

HRESULT CTexture::CreateDeviceTexture(IDirect3DDevice9* device, std::uint32_t edge, std::uint32_t levels,
                                      std::uint32_t usage, D3DFORMAT format, D3DPOOL pool) {
    if (!device) {
        return LogFail(E_INVALIDARG);
    }
    std::shared_ptr<IDirect3DTexture9> texture;
    HRESULT hr = device->CreateTexture(edge, edge, levels, usage, format, pool, texture);
    if (Failed(hr)) {
        LogHr(hr);
        LogPrint(Here(), LogType::Error, u"w=%u, h=%u, lv=%u, us=0x%08x, f=%u(%s), p=%u(%s)", edge, edge, levels, usage,
                 format, FormatDepthName(format), pool, PoolName(pool));
        return hr;
    }
    D3DSURFACE_DESC desc;
    hr = texture->GetLevelDesc(0, desc);
    if (Failed(hr)) {
        return LogHr(hr);
    }
    m_texture = std::move(texture);
    m_edge = desc.Width;
    m_format = desc.Format;
    m_levels = levels;
    m_usage = usage;
    m_pool = pool;
    m_lockCount = 0;
    return S_OK;
}

HRESULT CTexture::LockLevel(std::uint32_t level, D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags) {
    if (!m_texture) {
        return LogFail(E_FAIL);
    }
    const HRESULT hr = m_texture->LockRect(level, locked, rect, flags);
    if (Failed(hr)) {
        return LogHr(hr);
    }
    ++m_lockCount;
    return hr;
}

HRESULT CTexture::UnlockLevel(std::uint32_t level) {
    if (!m_texture) {
        return LogFail(E_FAIL);
    }
    TRY(LogHr(m_texture->UnlockRect(level)));
    if (m_lockCount > 0) {
        --m_lockCount;
    }
    return S_OK;
}

void CTexture::ReleaseTexture() {
    const std::lock_guard lock(m_lock);
    m_texture.reset();
    m_edge = 0;
    m_format = D3DFMT_UNKNOWN;
    m_levels = 0;
    m_usage = 0;
    m_pool = D3DPOOL_DEFAULT;
    m_lockCount = 0;
}

CSTexture::~CSTexture() {
    UnlinkAllVTextures();
}

HRESULT CSTexture::CreateSystemMemory(CGraphics& graphics, std::uint32_t edge, D3DFORMAT format) {
    const D3DFORMAT resolved = graphics.ResolveTextureFormat(format);
    const std::lock_guard lock(m_lock);
    Release();
    return CreateDeviceTexture(graphics.GetDevice(), edge, 1, 0, resolved, D3DPOOL_SYSTEMMEM);
}

void CSTexture::Release() {
    UnlinkAllVTextures();
    ReleaseTexture();
}

HRESULT CSTexture::LockRect(D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags) {
    const std::lock_guard lock(m_lock);
    if (!AreLinkedOnOwnerThread()) {
        return LogFail(D3DERR_INVALIDCALL);
    }
    return LockLevel(0, locked, rect, flags);
}

HRESULT CSTexture::UnlockRect() {
    const std::lock_guard lock(m_lock);
    return UnlockLevel(0);
}

CVTexture* CSTexture::GetLinkedVTexture(std::size_t n) const {
    const std::lock_guard lock(Links);
    return n < m_linkedTextures.size() ? m_linkedTextures[n] : nullptr;
}

HRESULT CSTexture::UnlinkVTexture(CVTexture& texture) {
    const std::lock_guard lock(Links);
    if (std::erase(m_linkedTextures, &texture) == 0) {
        return LogFail(E_NOT_FOUND);
    }
    texture.m_source = nullptr;
    return S_OK;
}

void CSTexture::UnlinkAllVTextures() {
    const std::lock_guard lock(Links);
    for (CVTexture* texture : m_linkedTextures) {
        texture->m_source = nullptr;
    }
    m_linkedTextures.clear();
}

bool CSTexture::AreLinkedOnOwnerThread() const {
    const std::lock_guard lock(Links);
    return std::all_of(m_linkedTextures.begin(), m_linkedTextures.end(),
                       [](const CVTexture* texture) { return texture->IsOnDeviceThread(); });
}

CVTexture::~CVTexture() {
    LeaveRegistry();
    DetachSource();
}

HRESULT CVTexture::Create(CGraphics& graphics, std::uint32_t edge, std::uint32_t levels, D3DFORMAT format,
                          bool renderTarget) {
    const D3DFORMAT resolved = graphics.ResolveTextureFormat(format);
    std::uint32_t usage = renderTarget ? D3DUSAGE_RENDERTARGET : 0;
    if (levels != 1 && !graphics.IsMipmapDisabled()) {
        usage |= D3DUSAGE_AUTOGENMIPMAP;
    } else {
        levels = 1;
    }
    const std::lock_guard lock(m_lock);
    m_formatArgument = format;
    return CreateDeviceTexture(graphics.GetDevice(), edge, levels, usage, resolved, D3DPOOL_DEFAULT);
}

HRESULT CVTexture::SetSource(CSTexture* source) {
    const std::lock_guard lock(m_lock);
    if (!source || !source->IsCreated()) {
        return LogFail(E_INVALIDARG);
    }
    if (m_edge == 0) {
        return LogFail(E_NOT_INITIALISED);
    }
    if (m_edge != source->GetEdge() || m_format != source->GetFormat()) {
        return LogFail(E_INVALID_DATA);
    }
    DetachSource();
    TRY(source->GetTexture()->AddDirtyRect(nullptr));
    const std::lock_guard links(Links);
    m_source = source;
    source->m_linkedTextures.push_back(this);
    return S_OK;
}

void CVTexture::DetachSource() {
    const std::lock_guard lock(Links);
    if (m_source) {
        std::erase(m_source->m_linkedTextures, this);
        m_source = nullptr;
    }
}

CSTexture* CVTexture::GetSource() const {
    const std::lock_guard lock(Links);
    return m_source;
}

HRESULT CVTexture::Update(bool markAllDirty) {
    const std::lock_guard lock(m_lock);
    const CSTexture* source = GetSource();
    if (!m_texture || !source) {
        return S_FALSE;
    }
    const std::shared_ptr<IDirect3DTexture9> image = source->GetTexture();
    if (!image) {
        return LogFail(E_NOT_INITIALISED);
    }
    if (!IsOnDeviceThread() || m_lockCount != 0 || source->m_lockCount != 0) {
        return LogFail(S_FALSE);
    }
    if (markAllDirty) {
        TRY(image->AddDirtyRect(nullptr));
    }
    return LogHr(GetOwner()->GetDevice()->UpdateTexture(image.get(), m_texture.get()));
}

HRESULT CVTexture::Restore() {
    if (!m_texture) {
        TRY(LogHr(CreateDeviceTexture(GetOwner()->GetDevice(), m_edge, m_levels, m_usage, m_format, m_pool)));
    }
    TRY(LogHr(GetSource() ? Update(true) : FillColor(0, 0, 0, 0)));
    return S_OK;
}

HRESULT CVTexture::RequestTemporaryRelease() {
    if (!GetOwner()) {
        return LogFail(E_NOT_INITIALISED);
    }
    {
        const std::lock_guard lock(m_lock);
        if (m_temporarilyReleased) {
            return S_FALSE;
        }
        m_releaseRequested = true;
    }
    GetOwner()->SetTemporaryReleasePending(true);
    return S_OK;
}

HRESULT CVTexture::ReleaseTemporarily() {
    const std::lock_guard lock(m_lock);
    if (!m_temporarilyReleased) {
        m_texture.reset();
        m_temporarilyReleased = true;
        m_releaseRequested = false;
    }
    return S_OK;
}

HRESULT CVTexture::RestoreTemporaryRelease() {
    const std::lock_guard lock(m_lock);
    if (!m_temporarilyReleased) {
        return S_OK;
    }
    TRY(LogHr(Restore()));
    m_temporarilyReleased = false;
    m_releaseRequested = false;
    return S_OK;
}

HRESULT CVTexture::OnLostDevice() {
    const std::lock_guard lock(m_lock);
    if (m_temporarilyReleased) {
        return S_FALSE;
    }
    m_texture.reset();
    return S_OK;
}

HRESULT CVTexture::OnResetDevice() {
    const D3DFORMAT format = GetOwner()->ResolveTextureFormat(m_formatArgument);
    const std::lock_guard lock(m_lock);
    m_format = format;
    return m_temporarilyReleased ? S_FALSE : Restore();
}

void CVTexture::ReleaseForGood() {
    DetachSource();
    ReleaseTexture();
    m_temporarilyReleased = false;
    m_releaseRequested = false;
}

bool CVTexture::IsOnDeviceThread() const {
    return GetOwner() && GetOwner()->IsOwnerThread();
}
