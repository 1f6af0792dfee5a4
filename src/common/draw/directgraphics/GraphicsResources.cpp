// Making and registering the textures and surfaces in video memory.
#include <algorithm>

#include "app/Log.h"
#include "app/StringUtility.h"
#include "directgraphics/Graphics.h"

namespace {

void LogTooLarge(std::uint32_t left, const CSurface::Description& wanted, std::u16string_view name) {
    const auto& [width, height, format, pool, renderTarget, lockable, depthStencil, multiSample] = wanted;
    if (depthStencil || multiSample != D3DMULTISAMPLE_NONE) {
        LogPrint(Here(), LogType::Error, u"Param : left=%ubyte, width=%u, height=%u, format=%u, sample=%s, name=\"%s\"",
                 left, width, height, format, MultiSampleName(multiSample), name);
        return;
    }
    LogPrint(Here(), LogType::Error,
             u"Param : left=%ubyte, width=%u, height=%u, format=%u, render=%s, lockable=%s, name=\"%s\"", left, width,
             height, format, YesNoText(renderTarget), YesNoText(lockable), name);
}

}  // namespace

D3DFORMAT CGraphics::ResolveTextureFormat(D3DFORMAT format) const {
    const Lock lock(m_lock);
    return format == DefaultTextureFormat ? m_defaultTextureFormat : ResolveSurfaceFormat(format);
}

D3DFORMAT CGraphics::ResolveSurfaceFormat(D3DFORMAT format) const {
    const Lock lock(m_lock);
    return format == D3DFMT_UNKNOWN || format == BackBufferFormat ? m_presentParams.BackBufferFormat : format;
}

HRESULT CGraphics::CreateVTexture(std::unique_ptr<CVTexture>& texture, std::uint32_t edge, std::uint32_t levels,
                                  D3DFORMAT format, bool renderTarget, std::u16string_view name) {
    const Lock lock(m_lock);
    if (!m_device) {
        return LogFail(E_FAIL);
    }
    std::unique_ptr<CVTexture> made(new CVTexture);
    const HRESULT hr = made->Create(*this, edge, levels, format, renderTarget);
    if (Failed(hr)) {
        LogHr(hr);
        if (hr == D3DERR_OUTOFVIDEOMEMORY) {
            LogPrint(Here(), LogType::Error,
                     u"Param : left=%ubyte, size=%u, levels=%u, format=%u, render=%s, name=\"%s\"",
                     m_device->GetAvailableTextureMem(), edge, levels, format, YesNoText(renderTarget), name);
        }
        return hr;
    }
    Register(*made);
    texture = std::move(made);
    return S_OK;
}

HRESULT CGraphics::CreateVTextureFromImage(std::unique_ptr<CVTexture>& texture, CSTexture& source, std::uint32_t levels,
                                           bool renderTarget, std::u16string_view name, bool upload) {
    TRY(LogHr(CreateVTexture(texture, source.GetEdge(), levels, DefaultTextureFormat, renderTarget, name)));
    TRY(LogHr(texture->SetSource(&source)));
    if (upload) {
        TRY(LogHr(texture->Update(true)));
    }
    return S_OK;
}

HRESULT CGraphics::CreateVSurface(std::unique_ptr<CVSurface>& surface, std::uint32_t width, std::uint32_t height,
                                  D3DFORMAT format, bool renderTarget, bool lockable, std::u16string_view name) {
    return CreateVSurfaceAs(
        surface,
        {.width = width, .height = height, .format = format, .renderTarget = renderTarget, .lockable = lockable}, name);
}

HRESULT CGraphics::CreateVSurfaceAs(std::unique_ptr<CVSurface>& surface, const CSurface::Description& description,
                                    std::u16string_view name) {
    const Lock lock(m_lock);
    if (!m_device) {
        return LogFail(E_FAIL);
    }
    std::unique_ptr<CVSurface> made(new CVSurface);
    const HRESULT hr = made->Create(*this, description);
    if (Failed(hr)) {
        LogHr(hr);
        if (hr == D3DERR_OUTOFVIDEOMEMORY) {
            LogTooLarge(m_device->GetAvailableTextureMem(), description, name);
        }
        return hr;
    }
    Register(*made);
    surface = std::move(made);
    return S_OK;
}

bool CGraphics::ReleaseVTexture(std::unique_ptr<CVTexture>& texture) {
    if (!texture || texture->GetOwner() != this) {
        return false;
    }
    texture.reset();
    return true;
}

bool CGraphics::ReleaseVSurface(std::unique_ptr<CVSurface>& surface) {
    if (!surface || surface->GetOwner() != this) {
        return false;
    }
    surface.reset();
    return true;
}

void CGraphics::Register(CVideoMemRes& resource) {
    resource.m_owner = this;
    m_resources.push_back(&resource);
}

void CGraphics::Unregister(CVideoMemRes& resource) {
    const Lock lock(m_lock);
    std::erase(m_resources, &resource);
    resource.m_owner = nullptr;
}
