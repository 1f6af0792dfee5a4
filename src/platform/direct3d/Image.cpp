#include "direct3d/Image.h"

#include <algorithm>
#include <atomic>
#include <bit>
#include <functional>
#include <numeric>

#include "direct3d/Copies.h"

namespace direct3d {

namespace {

std::uint32_t FullChain(const D3DSURFACE_DESC& desc) {
    return static_cast<std::uint32_t>(std::bit_width(std::max(desc.Width, desc.Height)));
}

/// How much lets nothing through, from the upper left corner on.
SIZE FindOpaquePart(const PixelRows& pixels, const RECT& area) {
    const std::uint32_t alpha = pixels.format.alphaMask;
    const SIZE all{area.Width(), area.Height()};
    if (alpha == 0 || pixels.format.bytesPerPixel != sizeof alpha) {
        return alpha == 0 ? all : SIZE{};
    }
    const auto row = [&](std::int32_t y) {
        return reinterpret_cast<const std::uint32_t*>(pixels.bits + static_cast<std::ptrdiff_t>(y) * pixels.pitch);
    };
    const auto width =
        std::find_if(row(0), row(0) + all.cx, [&](std::uint32_t pixel) { return (pixel & alpha) != alpha; }) - row(0);
    std::int32_t height = 0;
    while (width > 0 && height < all.cy &&
           (std::reduce(row(height), row(height) + width, alpha, std::bit_and<>()) & alpha) == alpha) {
        ++height;
    }
    return {static_cast<std::int32_t>(width), height};
}

}  // namespace

Image::Image(std::shared_ptr<GlContext> gl, std::weak_ptr<IDirect3DDevice9> device, const D3DSURFACE_DESC& desc,
             std::uint32_t levels)
    : m_gl(std::move(gl)),
      m_device(std::move(device)),
      m_desc(desc),
      m_format(*FindFormat(desc.Format)),
      m_makesMipmaps((desc.Usage & D3DUSAGE_AUTOGENMIPMAP) != 0) {
    const std::uint32_t full = FullChain(desc);
    const std::uint32_t count = m_makesMipmaps ? 1 : levels == 0 ? full : std::min(levels, full);
    for (std::uint32_t level = 0; level < count; ++level) {
        m_levels.push_back({.width = std::max(desc.Width >> level, 1u), .height = std::max(desc.Height >> level, 1u)});
        if (!IsOnDevice()) {
            Level& made = m_levels.back();
            made.memory.resize(std::size_t{made.height} * Pitch(made));
            made.dirty.Add(Area(level));
        }
    }
}

D3DSURFACE_DESC Image::Describe(std::uint32_t level) const {
    D3DSURFACE_DESC desc = m_desc;
    desc.Width = m_levels[level].width;
    desc.Height = m_levels[level].height;
    return desc;
}

RECT Image::Area(std::uint32_t level) const {
    const Level& from = m_levels[level];
    return {0, 0, static_cast<std::int32_t>(from.width), static_cast<std::int32_t>(from.height)};
}

bool Image::FindArea(std::uint32_t level, const RECT* rect, RECT& area) const {
    const RECT all = Area(level);
    area = rect == nullptr ? all : *rect;
    return area.left >= 0 && area.top >= 0 && area.left < area.right && area.top < area.bottom &&
           area.right <= all.right && area.bottom <= all.bottom;
}

std::int32_t Image::Pitch(const Level& level) const {
    return static_cast<std::int32_t>(level.width * m_format.bytesPerPixel);
}

PixelRows Image::Memory(std::uint32_t level, const RECT& area) {
    Level& from = m_levels[level];
    const std::int32_t pitch = Pitch(from);
    const std::size_t offset =
        std::size_t(area.top) * std::size_t(pitch) + std::size_t(area.left) * m_format.bytesPerPixel;
    return {m_format, from.memory.data() + offset, pitch};
}

HRESULT Image::Lock(std::uint32_t level, D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags) {
    RECT area;
    if (level >= LevelCount() || !FindArea(level, rect, area)) {
        return D3DERR_INVALIDCALL;
    }
    Level& target = m_levels[level];
    if (IsOnDevice() && (target.locks != 0 || !FetchMemory(level, area))) {
        return D3DERR_INVALIDCALL;
    }
    target.isWritten = (flags & D3DLOCK_READONLY) == 0;
    if (target.isWritten && (IsOnDevice() || (flags & D3DLOCK_NO_DIRTY_UPDATE) == 0)) {
        target.dirty.Add(area);
    }
    target.lockedArea = area;
    ++target.locks;
    const PixelRows rows = Memory(level, area);
    locked = {rows.pitch, rows.bits};
    return D3D_OK;
}

/// Memory for a lock of an image that lives on the device, holding what the device holds.
bool Image::FetchMemory(std::uint32_t level, const RECT& area) {
    if (IsMultiSampled() || IsDepthFormat(m_desc.Format)) {
        return false;
    }
    Level& target = m_levels[level];
    const bool canDraw = m_gl->Enter();
    if (canDraw) {
        Settle();  // the first draw into the image makes its object
    }
    const bool isFetched = static_cast<bool>(m_object);
    if (isFetched && !canDraw) {
        return false;
    }
    target.memory.resize(std::size_t{target.height} * Pitch(target));
    if (isFetched) {
        ReadFromDevice(*m_gl, {*this, level, area}, Memory(level, area));
    }
    return true;
}

HRESULT Image::Unlock(std::uint32_t level) {
    if (level >= LevelCount() || m_levels[level].locks == 0) {
        return D3DERR_INVALIDCALL;
    }
    Level& target = m_levels[level];
    --target.locks;
    // Without an object yet, the memory stays until the device makes one of it.
    if (!IsOnDevice() || !m_object) {
        return D3D_OK;
    }
    if (target.isWritten && m_gl->Enter()) {
        Write(level, target.lockedArea, Memory(level, target.lockedArea));
    }
    target.dirty.Clear();
    target.memory = {};
    return D3D_OK;
}

HRESULT Image::Fill(std::uint32_t level, D3DCOLOR color) {
    if (IsOnDevice() && m_gl->Enter()) {
        FillOnDevice(*m_gl, {*this, level, Area(level)}, color);
        return D3D_OK;
    }
    D3DLOCKED_RECT locked;
    TRY(Lock(level, locked, nullptr, 0));
    FillRows({m_format, static_cast<std::byte*>(locked.pBits), locked.Pitch}, m_levels[level].width,
             m_levels[level].height, color);
    return Unlock(level);
}

void Image::MarkChanged() {
    static std::atomic<std::uint64_t> changes = 0;
    m_version = ++changes;
    m_mipmapsAreStale = m_makesMipmaps;
    m_opaquePart = {};
}

void Image::MarkCopied(const Copy& copy) {
    MarkChanged();
    m_copy = copy;
    m_copyVersion = m_version;
}

void Image::Settle() {
    if (m_isAwaited) {
        m_gl->runPutOff();
    }
}

GLuint Image::Texture() {
    MakeObject();
    if (!IsOnDevice()) {
        TakeOverChanges();
    }
    if (m_mipmapsAreStale) {
        m_gl->states.EditTexture(m_object.Name());
        glGenerateMipmap(GL_TEXTURE_2D);
        m_mipmapsAreStale = false;
    }
    return m_object.Name();
}

void Image::TakeOverChanges() {
    for (std::uint32_t level = 0; level < LevelCount(); ++level) {
        for (const RECT& area : m_levels[level].dirty.Areas()) {
            Write(level, area, Memory(level, area));
        }
        m_levels[level].dirty.Clear();
    }
}

void Image::Attach(GLenum framebuffer, GLenum attachment, std::uint32_t level) {
    MakeObject();
    if (IsMultiSampled() || IsDepthFormat(m_desc.Format)) {
        glFramebufferRenderbuffer(framebuffer, attachment, GL_RENDERBUFFER, m_object.Name());
    } else {
        glFramebufferTexture2D(framebuffer, attachment, GL_TEXTURE_2D, m_object.Name(), static_cast<GLint>(level));
    }
}

void Image::Write(std::uint32_t level, const RECT& area, const PixelRows& pixels) {
    Settle();
    MakeObject();
    m_gl->states.EditTexture(m_object.Name());
    glPixelStorei(GL_UNPACK_ROW_LENGTH, pixels.pitch / static_cast<GLint>(m_format.bytesPerPixel));
    glTexSubImage2D(GL_TEXTURE_2D, static_cast<GLint>(level), area.left, area.top, area.Width(), area.Height(),
                    m_format.transferFormat, m_format.transferType, pixels.bits);
    MarkChanged();
    if (level == 0 && area.left == 0 && area.top == 0) {
        m_opaquePart = FindOpaquePart(pixels, area);
    }
}

Image& Image::Resolved() {
    if (!m_resolved) {
        D3DSURFACE_DESC plain = m_desc;
        plain.MultiSampleType = D3DMULTISAMPLE_NONE;
        m_resolved = std::make_unique<Image>(m_gl, m_device, plain, 1);
    }
    return *m_resolved;
}

void Image::MakeObject() {
    if (m_object) {
        return;
    }
    if (IsMultiSampled() || IsDepthFormat(m_desc.Format)) {
        MakeRenderbuffer();
    } else {
        MakeTexture();
    }
}

void Image::MakeRenderbuffer() {
    m_object = GlObject(m_gl, GlKind::Renderbuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, m_object.Name());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, static_cast<GLsizei>(m_desc.MultiSampleType),
                                     static_cast<GLenum>(m_format.storage), static_cast<GLsizei>(m_desc.Width),
                                     static_cast<GLsizei>(m_desc.Height));
}

/// In strips: a whole blank picture in memory would be as large as the texture.
void Image::ClearTexture(std::uint32_t level) const {
    constexpr std::uint32_t StripHeight = 64;
    const Level& to = m_levels[level];
    const std::vector<std::byte> strip(std::size_t{std::min(to.height, StripHeight)} * Pitch(to));
    for (std::uint32_t y = 0; y < to.height; y += StripHeight) {
        glTexSubImage2D(GL_TEXTURE_2D, static_cast<GLint>(level), 0, static_cast<GLint>(y),
                        static_cast<GLsizei>(to.width), static_cast<GLsizei>(std::min(StripHeight, to.height - y)),
                        m_format.transferFormat, m_format.transferType, strip.data());
    }
}

void Image::MakeTexture() {
    m_object = GlObject(m_gl, GlKind::Texture);
    m_gl->states.EditTexture(m_object.Name());
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    SIZE opaquePart;
    for (std::uint32_t level = 0; level < LevelCount(); ++level) {
        Level& from = m_levels[level];
        const bool isBlank = from.memory.empty();
        glTexImage2D(GL_TEXTURE_2D, static_cast<GLint>(level), m_format.storage, static_cast<GLsizei>(from.width),
                     static_cast<GLsizei>(from.height), 0, m_format.transferFormat, m_format.transferType,
                     isBlank ? nullptr : from.memory.data());
        if (isBlank) {
            ClearTexture(level);
        }
        if (level == 0) {
            const SIZE blankPart = m_format.alphaMask == 0 ? SIZE{Area(0).Width(), Area(0).Height()} : SIZE{};
            opaquePart = isBlank ? blankPart : FindOpaquePart(Memory(0, Area(0)), Area(0));
        }
        from.dirty.Clear();
        if (IsOnDevice() && from.locks == 0) {
            from.memory = {};
        }
    }
    const std::uint32_t last = (m_makesMipmaps ? FullChain(m_desc) : LevelCount()) - 1;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, static_cast<GLint>(last));
    MarkChanged();
    m_opaquePart = opaquePart;
}

HRESULT Surface::GetDesc(D3DSURFACE_DESC& desc) const {
    desc = m_image->Describe(m_level);
    return D3D_OK;
}

HRESULT Surface::LockRect(D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags) {
    return m_image->Lock(m_level, locked, rect, flags);
}

Texture::Texture(std::shared_ptr<Image> image) : m_image(std::move(image)) {
    for (std::uint32_t level = 0; level < m_image->LevelCount(); ++level) {
        m_surfaces.push_back(std::make_shared<Surface>(m_image, level));
    }
}

HRESULT Texture::GetLevelDesc(std::uint32_t level, D3DSURFACE_DESC& desc) const {
    if (level >= m_surfaces.size()) {
        return D3DERR_INVALIDCALL;
    }
    desc = m_image->Describe(level);
    return D3D_OK;
}

HRESULT Texture::GetSurfaceLevel(std::uint32_t level, std::shared_ptr<IDirect3DSurface9>& surface) {
    if (level >= m_surfaces.size()) {
        return D3DERR_INVALIDCALL;
    }
    surface = m_surfaces[level];
    return D3D_OK;
}

HRESULT Texture::LockRect(std::uint32_t level, D3DLOCKED_RECT& locked, const RECT* rect, std::uint32_t flags) {
    return m_image->Lock(level, locked, rect, flags);
}

HRESULT Texture::UnlockRect(std::uint32_t level) {
    return m_image->Unlock(level);
}

HRESULT Texture::AddDirtyRect(const RECT* rect) {
    RECT area;
    if (!m_image->FindArea(0, rect, area)) {
        return D3DERR_INVALIDCALL;
    }
    m_image->Dirty(0).Add(area);
    for (std::uint32_t level = 1; level < m_image->LevelCount(); ++level) {
        m_image->Dirty(level).Add(m_image->Area(level));
    }
    return D3D_OK;
}

}  // namespace direct3d
