// Surfaces: pictures that are never drawn from as a texture, such as screen captures and save thumbnails.
#pragma once

#include <cstdint>
#include <memory>
#include <mutex>

#include "direct3d/Direct3D.h"
#include "directgraphics/VideoMemRes.h"

class CGraphics;

class CSurface {
public:
    /// What the device surface is made from, now and after a reset.
    struct Description {
        std::uint32_t width = 0, height = 0;
        D3DFORMAT format = D3DFMT_UNKNOWN;
        D3DPOOL pool = D3DPOOL_DEFAULT;
        bool renderTarget = false;
        bool lockable = false;
        bool depthStencil = false;
        D3DMULTISAMPLE_TYPE multiSample = D3DMULTISAMPLE_NONE;
    };

    CSurface(const CSurface&) = delete;
    CSurface& operator=(const CSurface&) = delete;

    bool IsCreated() const { return m_surface != nullptr; }
    const std::shared_ptr<IDirect3DSurface9>& GetSurface() const { return m_surface; }
    std::uint32_t GetWidth() const { return m_width; }
    std::uint32_t GetHeight() const { return m_height; }
    D3DFORMAT GetFormat() const { return m_format; }
    HRESULT GetDesc(D3DSURFACE_DESC& desc) const;

    HRESULT LockRect(D3DLOCKED_RECT& locked, const RECT* rect = nullptr, std::uint32_t flags = 0);
    HRESULT UnlockRect();

    HRESULT FillColor(D3DCOLOR color);
    HRESULT FillRGB(COLORREF color, std::uint8_t alpha) { return FillColor(D3DCOLOR::From(color, alpha)); }

protected:
    CSurface() = default;
    ~CSurface() = default;

    HRESULT CreateDeviceSurface(IDirect3DDevice9* device, const Description& description);
    void ReleaseSurface();

    mutable std::recursive_mutex m_lock;
    std::shared_ptr<IDirect3DSurface9> m_surface;
    Description m_description;
    std::uint32_t m_width = 0;
    std::uint32_t m_height = 0;
    D3DFORMAT m_format = D3DFMT_UNKNOWN;
};

/// A picture in system memory; no device loss touches it.
class CSSurface final : public CSurface {
public:
    CSSurface() = default;
    ~CSSurface() = default;

    /// Without a format it gets the back buffer's. What was there before goes.
    HRESULT CreateSystemMemory(CGraphics& graphics, std::uint32_t width, std::uint32_t height,
                               D3DFORMAT format = D3DFMT_UNKNOWN);
    void Release() { ReleaseSurface(); }
};

/// A picture in video memory, made by CGraphics. After a device reset it is transparent black.
class CVSurface final : public CSurface, public CVideoMemRes {
public:
    ~CVSurface();

    HRESULT OnLostDevice() override;
    HRESULT OnResetDevice() override;
    std::uint32_t GetVideoMemorySize() const override { return 0; }
    HRESULT ReleaseTemporarily() override;
    /// Only textures ask for a temporary release.
    bool IsReleaseRequested() const override { return false; }

private:
    friend class CGraphics;

    CVSurface() = default;
    /// With D3DFMT_UNKNOWN or BackBufferFormat it has the screen's format, even when a reset changes that.
    HRESULT Create(CGraphics& graphics, const Description& description);
    void ReleaseForGood() override;

    Description m_asked;
    bool m_temporarilyReleased = false;
};
