// What the device draws into, and copies between pictures.
#include <algorithm>

#include "direct3d/Device.h"

namespace direct3d {

namespace {

/// All of the surface. The cast is safe: every surface that reaches the device was made by it.
Place Whole(IDirect3DSurface9& surface) {
    const auto& own = static_cast<const Surface&>(surface);
    return {own.GetImage(), own.GetLevel(), own.GetImage().Area(own.GetLevel())};
}

}  // namespace

HRESULT Device::GetBackBuffer(std::uint32_t swapChain, std::uint32_t index, D3DBACKBUFFER_TYPE,
                              std::shared_ptr<IDirect3DSurface9>& surface) {
    if (swapChain != 0 || index != 0) {
        return D3DERR_INVALIDCALL;
    }
    surface = m_backBuffer;
    return D3D_OK;
}

bool Device::HasDepth(const Surface& target) const {
    // OpenGL draws no further than the smallest attachment: a depth buffer that doesn't fit is left out.
    const D3DSURFACE_DESC color = target.GetImage().Describe(target.GetLevel());
    const D3DSURFACE_DESC depth = m_depth == nullptr ? D3DSURFACE_DESC{} : m_depth->GetImage().Describe(0);
    return depth.Width >= color.Width && depth.Height >= color.Height && depth.MultiSampleType == color.MultiSampleType;
}

/// Whether the frame can go on in this target while its steps stay put off. What it draws there must then depend on
/// nothing but its own steps.
bool Device::CanGoOnIn(const Surface& target, const RECT& area) const {
    if (m_frame.Steps().empty() || m_stepsRun != 0) {
        return false;
    }
    const Image& image = target.GetImage();
    const D3DSURFACE_DESC desc = image.Describe(0);
    const RECT first = m_frame.Target(0)->Area();
    return (desc.Usage & D3DUSAGE_RENDERTARGET) != 0 && (desc.Usage & D3DUSAGE_AUTOGENMIPMAP) == 0 &&
           image.LevelCount() == 1 && area.right <= first.right && area.bottom <= first.bottom &&
           (m_depth == nullptr || HasDepth(*m_frame.Target(0)));
}

/// What comes next is drawn elsewhere, and neither m_frame nor m_lastFrame says any more what lies there.
void Device::LeaveTarget() {
    RunPutOff();
    m_frame.Clear();
    m_lastFrame.Clear();
    m_excerpt = {};
    m_stepsRun = 0;
    m_isTargetBound = false;
}

HRESULT Device::SetRenderTarget(std::uint32_t index, const std::shared_ptr<IDirect3DSurface9>& surface) {
    if (index != 0 || surface == nullptr || (Whole(*surface).image.Describe(0).Usage & D3DUSAGE_RENDERTARGET) == 0) {
        return D3DERR_INVALIDCALL;
    }
    auto target = std::static_pointer_cast<Surface>(surface);
    if (CanGoOnIn(*target, target->Area())) {
        m_isTargetBound = false;
    } else {
        LeaveTarget();
    }
    m_target = std::move(target);
    m_changes |= ChangeTarget;
    const TargetSize size = Target();
    return SetViewport({.Width = size.width, .Height = size.height});
}

HRESULT Device::GetRenderTarget(std::uint32_t index, std::shared_ptr<IDirect3DSurface9>& surface) {
    if (index != 0) {
        return D3DERR_INVALIDCALL;
    }
    surface = m_target;
    return D3D_OK;
}

HRESULT Device::SetDepthStencilSurface(const std::shared_ptr<IDirect3DSurface9>& surface) {
    if (surface != nullptr && !IsDepthFormat(Whole(*surface).image.Describe(0).Format)) {
        return D3DERR_INVALIDCALL;
    }
    LeaveTarget();
    m_depth = std::static_pointer_cast<Surface>(surface);
    return D3D_OK;
}

HRESULT Device::GetDepthStencilSurface(std::shared_ptr<IDirect3DSurface9>& surface) {
    surface = m_depth;
    return surface == nullptr ? D3DERR_NOTAVAILABLE : D3D_OK;
}

TargetSize Device::Target() const {
    const D3DSURFACE_DESC desc = m_target->GetImage().Describe(m_target->GetLevel());
    return {desc.Width, desc.Height};
}

void Device::BindTarget() {
    GlStates& gl = m_gl->states;
    gl.DrawInto(m_gl->DrawFramebuffer());
    const TargetSize size = Target();
    gl.Viewport(static_cast<GLsizei>(size.width), static_cast<GLsizei>(size.height));
    m_target->GetImage().MarkChanged();
    if (m_isTargetBound) {
        return;
    }
    m_isTargetBound = true;
    m_target->GetImage().Attach(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, m_target->GetLevel());
    if (HasDepth(*m_target)) {
        m_depth->GetImage().Attach(GL_DRAW_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, 0);
    } else {
        glFramebufferRenderbuffer(GL_DRAW_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, 0);
    }
}

HRESULT Device::Clear(std::uint32_t flags, D3DCOLOR color, float z, std::uint32_t) {
    if (!m_gl->Enter()) {
        return D3DERR_INVALIDCALL;
    }
    PutOff({.clearing = {flags, color, z}}, nullptr);
    return D3D_OK;
}

HRESULT Device::UpdateTexture(IDirect3DTexture9* source, IDirect3DTexture9* destination) {
    if (source == nullptr || destination == nullptr || !m_gl->Enter()) {
        return D3DERR_INVALIDCALL;
    }
    Image& from = static_cast<const Texture&>(*source).GetImage();
    Image& to = static_cast<const Texture&>(*destination).GetImage();
    const bool isUpload = from.Describe(0).Pool == D3DPOOL_SYSTEMMEM && to.IsOnDevice();
    if (!isUpload || from.Format().format != to.Format().format || !HaveSameSize(from.Area(0), to.Area(0)) ||
        from.LevelCount() < to.LevelCount()) {
        return D3DERR_INVALIDCALL;
    }
    for (std::uint32_t level = 0; level < to.LevelCount(); ++level) {
        for (const RECT& area : from.Dirty(level).Areas()) {
            to.Write(level, area, from.Memory(level, area));
        }
        from.Dirty(level).Clear();
    }
    return D3D_OK;
}

HRESULT Device::StretchRect(IDirect3DSurface9* source, const RECT* sourceRect, IDirect3DSurface9* destination,
                            const RECT* destinationRect, D3DTEXTUREFILTERTYPE filter) {
    if (source == nullptr || destination == nullptr || !m_gl->Enter()) {
        return D3DERR_INVALIDCALL;
    }
    Place from = Whole(*source);
    Place to = Whole(*destination);
    const bool isSame = &from.image == &to.image && from.level == to.level;
    if (isSame || !from.image.IsOnDevice() || !to.image.IsOnDevice() ||
        !from.image.FindArea(from.level, sourceRect, from.area) ||
        !to.image.FindArea(to.level, destinationRect, to.area)) {
        return D3DERR_INVALIDCALL;
    }
    const bool isLinear = filter >= D3DTEXF_LINEAR;
    auto& target = static_cast<Surface&>(*destination);
    // While frames are skipped, a copy that the last frame made, too, can wait until somebody looks. One that isn't
    // made in each frame may be wanted later.
    const bool isTakenAnew = m_isSkipping && m_excerpt.surface.get() == destination;
    // A copy into the back buffer doesn't wait: it is presented right away.
    if (source == m_target.get() && destination != m_backBuffer.get() && (isTakenAnew || to.area == target.Area()) &&
        CanGoOnIn(target, to.area)) {
        m_excerpt.isOfThisFrame = m_excerpt.isOfThisFrame || isTakenAnew;
        from.image.SetAwaited(true);
        const std::size_t number = m_frame.NumberOf(m_target);
        PutOff({.copying = DrawList::Copying{number, from.area, to.area, isLinear},
                .target = m_frame.NumberOf(target.shared_from_this())},
               nullptr);
    } else if (source == m_target.get()) {
        CopyExcerpt(from, to, target.shared_from_this(), isLinear);
    } else {
        CopyOnDevice(*m_gl, from, to, isLinear);
    }
    return D3D_OK;
}

/// Nothing is drawn or copied where this frame has begun like the last one: the copy is still there.
void Device::CopyExcerpt(const Place& from, const Place& to, const std::shared_ptr<Surface>& surface, bool isLinear) {
    const std::size_t steps = m_frame.Steps().size();
    const Excerpt& last = m_excerpt;
    const bool isThere = last.surface == surface && last.version == to.image.Version() && last.steps == steps &&
                         last.from == from.area && last.to == to.area && last.isLinear == isLinear;
    if (!isThere || m_stepsRun != 0 || !m_frame.BeginsLike(m_lastFrame) || m_frame.Target(0) != m_target) {
        CopyOnDevice(*m_gl, from, to, isLinear);
    }
    m_excerpt = {surface, to.image.Version(), steps, from.area, to.area, isLinear, true};
}

HRESULT Device::ColorFill(IDirect3DSurface9* surface, const RECT* rect, D3DCOLOR color) {
    if (surface == nullptr) {
        return D3DERR_INVALIDCALL;
    }
    Place place = Whole(*surface);
    if (!place.image.IsOnDevice() || !place.image.FindArea(place.level, rect, place.area) || !m_gl->Enter()) {
        return D3DERR_INVALIDCALL;
    }
    FillOnDevice(*m_gl, place, color);
    return D3D_OK;
}

HRESULT Device::LoadSurface(IDirect3DSurface9& source, IDirect3DSurface9& destination, bool stretches) {
    Place from = Whole(source);
    Place to = Whole(destination);
    const bool isStretched = stretches && !HaveSameSize(from.area, to.area);
    if (!isStretched) {
        from.area.right = to.area.right = std::min(from.area.right, to.area.right);
        from.area.bottom = to.area.bottom = std::min(from.area.bottom, to.area.bottom);
    }
    const bool usesDevice = isStretched || from.image.IsOnDevice() || to.image.IsOnDevice();
    if (usesDevice && !m_gl->Enter()) {
        return D3DERR_INVALIDCALL;
    }
    if (isStretched) {
        StretchAnywhere(from, to);
    } else {
        CopyAnywhere(*m_gl, from, to);
    }
    return D3D_OK;
}

/// Stretching is the device's work: memory goes there and comes back.
void Device::StretchAnywhere(const Place& source, const Place& destination) {
    const auto onDevice = [&](const Place& like) {
        D3DSURFACE_DESC desc = like.image.Describe(like.level);
        desc.Pool = D3DPOOL_DEFAULT;
        return Image(m_gl, weak_from_this(), desc, 1);
    };
    Image from = onDevice(source);
    Image to = onDevice(destination);
    CopyAnywhere(*m_gl, source, {from, 0, source.area});
    CopyOnDevice(*m_gl, {from, 0, source.area}, {to, 0, destination.area}, true);
    CopyAnywhere(*m_gl, {to, 0, destination.area}, destination);
}

}  // namespace direct3d
