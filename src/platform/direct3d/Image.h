// The pixels behind textures and surfaces: in memory, on the device, or both, as the pool says.
//
// Images of the system and scratch pools are plain memory. Those of the default pool live on the device; they have
// memory only while they are locked, or when they were filled before the device first used them. Managed ones keep
// both and take over what changed before they are drawn.
#pragma once

#include <memory>
#include <vector>

#include "direct3d/Direct3D.h"
#include "direct3d/DirtyRegion.h"
#include "direct3d/GlContext.h"
#include "direct3d/PixelFormats.h"

namespace direct3d {

class Image {
public:
    /// Levels: 0 makes the full chain. The format must be known.
    Image(std::shared_ptr<GlContext> gl, std::weak_ptr<IDirect3DDevice9> device, const D3DSURFACE_DESC& desc,
          std::uint32_t levels);

    std::uint32_t LevelCount() const { return static_cast<std::uint32_t>(m_levels.size()); }
    D3DSURFACE_DESC Describe(std::uint32_t level) const;
    const FormatInfo& Format() const { return m_format; }
    RECT Area(std::uint32_t level) const;
    /// Everything for null; false for an area that is empty or leaves the level.
    bool FindArea(std::uint32_t level, const RECT* rect, RECT& area) const;
    std::shared_ptr<IDirect3DDevice9> Device() const { return m_device.lock(); }

    HRESULT Lock(std::uint32_t level, D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags);
    HRESULT Unlock(std::uint32_t level);
    HRESULT Fill(std::uint32_t level, D3DCOLOR color);

    /// What has changed since it was last copied to the device.
    DirtyRegion& Dirty(std::uint32_t level) { return m_levels[level].dirty; }
    /// The memory of a level that isn't in the default pool.
    PixelRows Memory(std::uint32_t level, const RECT& area);

    bool IsOnDevice() const { return m_desc.Pool == D3DPOOL_DEFAULT; }
    bool IsMultiSampled() const { return m_desc.MultiSampleType != D3DMULTISAMPLE_NONE; }

    // On the device's thread only; the OpenGL object is made when it is first needed.

    /// Ready for drawing from, mipmaps included.
    GLuint Texture();
    void Attach(GLenum framebuffer, GLenum attachment, std::uint32_t level);
    /// Takes pixels of the image's own format.
    void Write(std::uint32_t level, const RECT& area, const PixelRows& pixels);
    /// A plain twin that takes the averaged samples, for what OpenGL can't do with samples: stretching and reading.
    Image& Resolved();
    /// After any change of the pixels on the device.
    void MarkChanged();

    /// A number that this image has with this content only, and no other image ever; 0 as long as the device has
    /// nothing of it.
    std::uint64_t Version() const { return m_version; }
    /// From the upper left corner on, at least this much lets nothing through.
    SIZE OpaquePart() const { return m_opaquePart; }

    /// A copy out of another image, or of the samples of one.
    struct Copy {
        std::uint64_t source = 0;  ///< Its version.
        std::uint32_t fromLevel = 0, toLevel = 0;
        RECT from, to;
        bool isLinear = false;
        bool operator==(const Copy&) const = default;
    };
    /// Whether this copy was the last change to the image: then it needn't be made again.
    bool Holds(const Copy& copy) const { return m_copyVersion == m_version && m_copy == copy; }
    void MarkCopied(const Copy& copy);
    /// Tells the image whether draws that were put off need it as it is, or draw into it.
    void SetAwaited(bool isAwaited) { m_isAwaited = isAwaited; }
    /// The same for what is drawn into: how much of it will be opaque, nobody knows.
    void ExpectDrawing() {
        m_isAwaited = true;
        m_opaquePart = {};
    }
    /// Runs those draws: comes before any other use but drawing from it.
    void Settle();

private:
    struct Level {
        std::uint32_t width = 0, height = 0;
        std::vector<std::byte> memory{};
        DirtyRegion dirty{};
        std::uint32_t locks = 0;
        bool isWritten = false;  ///< By the lock that is held.
        RECT lockedArea{};
    };

    std::int32_t Pitch(const Level& level) const;
    bool FetchMemory(std::uint32_t level, const RECT& area);
    void MakeObject();
    void MakeTexture();
    void ClearTexture(std::uint32_t level) const;
    void MakeRenderbuffer();
    void TakeOverChanges();

    std::shared_ptr<GlContext> m_gl;
    std::weak_ptr<IDirect3DDevice9> m_device;
    D3DSURFACE_DESC m_desc;
    const FormatInfo& m_format;
    std::vector<Level> m_levels;
    bool m_makesMipmaps;
    bool m_mipmapsAreStale = false;
    bool m_isAwaited = false;
    std::uint64_t m_version = 0;
    SIZE m_opaquePart;
    Copy m_copy;
    std::uint64_t m_copyVersion = ~std::uint64_t{0};  ///< Of this image, after the copy.
    GlObject m_object;
    std::unique_ptr<Image> m_resolved;
};

/// One level of an image, as callers hold it.
class Surface final : public IDirect3DSurface9, public std::enable_shared_from_this<Surface> {
public:
    Surface(std::shared_ptr<Image> image, std::uint32_t level) : m_image(std::move(image)), m_level(level) {}

    HRESULT GetDesc(D3DSURFACE_DESC& desc) const override;
    HRESULT LockRect(D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags) override;
    HRESULT UnlockRect() override { return m_image->Unlock(m_level); }
    std::shared_ptr<IDirect3DDevice9> GetDevice() const override { return m_image->Device(); }

    Image& GetImage() const { return *m_image; }
    std::uint32_t GetLevel() const { return m_level; }
    RECT Area() const { return m_image->Area(m_level); }

private:
    std::shared_ptr<Image> m_image;
    std::uint32_t m_level;
};

class Texture final : public IDirect3DTexture9 {
public:
    explicit Texture(std::shared_ptr<Image> image);

    std::uint32_t GetLevelCount() const override { return m_image->LevelCount(); }
    HRESULT GetLevelDesc(std::uint32_t level, D3DSURFACE_DESC& desc) const override;
    HRESULT GetSurfaceLevel(std::uint32_t level, std::shared_ptr<IDirect3DSurface9>& surface) override;
    HRESULT LockRect(std::uint32_t level, D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags) override;
    HRESULT UnlockRect(std::uint32_t level) override;
    HRESULT AddDirtyRect(const RECT* rect) override;

    Image& GetImage() const { return *m_image; }

private:
    std::shared_ptr<Image> m_image;
    std::vector<std::shared_ptr<Surface>> m_surfaces;
};

}  // namespace direct3d
