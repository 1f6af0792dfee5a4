// Square textures: images in system memory and the video textures that are drawn from.
//
// A loader fills a CSTexture, on any thread while nothing is linked to it. A CVTexture linked to it by SetSource takes
// the picture over with Update, and gets it back by itself after a device reset or a temporary release.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

#include "direct3d/Direct3D.h"
#include "directgraphics/VideoMemRes.h"

class CGraphics;
class CVTexture;

/// Stands for a format in the functions that make textures and surfaces.
inline constexpr D3DFORMAT DefaultTextureFormat = D3DFMT_UNKNOWN;                  ///< As chosen in the settings.
inline constexpr D3DFORMAT BackBufferFormat = static_cast<D3DFORMAT>(0xFFFFFFFF);  ///< Whatever the screen has.

class CTexture {
public:
    CTexture(const CTexture&) = delete;
    CTexture& operator=(const CTexture&) = delete;

    bool IsCreated() const { return m_texture != nullptr; }
    const std::shared_ptr<IDirect3DTexture9>& GetTexture() const { return m_texture; }
    std::uint32_t GetEdge() const { return m_edge; }  ///< Width and height of level 0; 0 when never created.
    D3DFORMAT GetFormat() const { return m_format; }
    /// Bytes of level 0.
    std::uint32_t GetMemorySize() const;
    /// S_FALSE and an empty description without a device texture.
    HRESULT GetLevelDesc(D3DSURFACE_DESC& desc) const;
    HRESULT GetSurfaceLevel(std::uint32_t level, std::shared_ptr<IDirect3DSurface9>& surface) const;

    /// Every texel of every level.
    HRESULT FillColor(float red, float green, float blue, float alpha);

protected:
    CTexture() = default;
    ~CTexture() = default;

    HRESULT CreateDeviceTexture(IDirect3DDevice9* device, std::uint32_t edge, std::uint32_t levels, std::uint32_t usage,
                                D3DFORMAT format, D3DPOOL pool);
    HRESULT LockLevel(std::uint32_t level, D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags);
    HRESULT UnlockLevel(std::uint32_t level);
    void ReleaseTexture();

    mutable std::recursive_mutex m_lock;
    std::shared_ptr<IDirect3DTexture9> m_texture;
    std::uint32_t m_edge = 0;
    D3DFORMAT m_format = D3DFMT_UNKNOWN;
    std::uint32_t m_levels = 0;
    std::uint32_t m_usage = 0;
    D3DPOOL m_pool = D3DPOOL_DEFAULT;
    std::atomic<std::uint32_t> m_lockCount = 0;  ///< Of locked areas.
};

/// An image in system memory; no device loss touches it.
class CSTexture : public CTexture {
public:
    CSTexture() = default;
    ~CSTexture();

    /// One level. What was there before goes, and with it every link.
    HRESULT CreateSystemMemory(CGraphics& graphics, std::uint32_t edge, D3DFORMAT format = DefaultTextureFormat);
    void Release();

    /// Linked images are locked on the device's thread only (D3DERR_INVALIDCALL).
    HRESULT LockRect(D3DLOCKED_RECT& locked, const RECT* rect = nullptr, std::uint32_t flags = 0);
    HRESULT UnlockRect();

    /// Links are kept in the order in which they were made. Null when there is no n-th.
    CVTexture* GetLinkedVTexture(std::size_t n) const;
    HRESULT UnlinkVTexture(CVTexture& texture);
    void UnlinkAllVTextures();
    bool AreLinkedOnOwnerThread() const;

private:
    friend class CVTexture;
    std::vector<CVTexture*> m_linkedTextures;
};

/// A texture in video memory. CGraphics::CreateVTexture makes it; deleting it takes it out of the device's registry.
class CVTexture final : public CTexture, public CVideoMemRes {
public:
    ~CVTexture();

    /// Links an image of the same edge and format (E_INVALID_DATA otherwise). Nothing is copied before Update.
    HRESULT SetSource(CSTexture* source);
    void DetachSource();
    CSTexture* GetSource() const;
    /// Copies what changed in the source, or all of it. S_FALSE when there is nothing to copy from or to, off the
    /// device's thread, and while either of the two is locked.
    HRESULT Update(bool markAllDirty = false);

    /// Frees the video memory at the end of the frame, until RestoreTemporaryRelease.
    HRESULT RequestTemporaryRelease();
    HRESULT ReleaseTemporarily() override;
    HRESULT RestoreTemporaryRelease();
    bool IsTemporarilyReleased() const { return m_temporarilyReleased; }
    bool IsReleaseRequested() const override { return m_releaseRequested; }

    HRESULT OnLostDevice() override;
    HRESULT OnResetDevice() override;
    std::uint32_t GetVideoMemorySize() const override { return GetMemorySize(); }

private:
    friend class CGraphics;
    friend class CSTexture;

    CVTexture() = default;
    HRESULT Create(CGraphics& graphics, std::uint32_t edge, std::uint32_t levels, D3DFORMAT format, bool renderTarget);
    HRESULT Restore();
    void ReleaseForGood() override;
    bool IsOnDeviceThread() const;

    CSTexture* m_source = nullptr;
    bool m_temporarilyReleased = false;
    bool m_releaseRequested = false;
    D3DFORMAT m_formatArgument = DefaultTextureFormat;  ///< As asked for: a reset may resolve it differently.
};
