#include "direct3d/GlContext.h"

namespace direct3d {

std::shared_ptr<GlContext> GlContext::Create(SDL_Window* window) {
    const SDL_GLContext context = SDL_GL_CreateContext(window);
    return context == nullptr ? nullptr : std::shared_ptr<GlContext>(new GlContext(window, context));
}

GlContext::GlContext(SDL_Window* window, SDL_GLContext context) : m_window(window), m_context(context) {
    glGenFramebuffers(3, m_framebuffers);
    // Rows lie close together in all formats, and flat triangles take the colour of their first vertex.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glProvokingVertex(GL_FIRST_VERTEX_CONVENTION);
    glEnable(GL_SCISSOR_TEST);
}

void GlContext::Close() {
    if (m_open.exchange(false)) {
        SDL_GL_DeleteContext(m_context);
    }
}

bool GlContext::Enter() const {
    if (!m_open || m_thread != std::this_thread::get_id()) {
        return false;
    }
    return SDL_GL_GetCurrentContext() == m_context || SDL_GL_MakeCurrent(m_window, m_context) == 0;
}

void GlContext::Discard(GlKind kind, GLuint name) {
    const std::lock_guard lock(m_discardLock);
    m_discarded.emplace_back(kind, name);
}

bool GlContext::DeleteDiscarded() {
    const std::lock_guard lock(m_discardLock);
    if (m_discarded.empty()) {
        return false;
    }
    for (const auto& [kind, name] : m_discarded) {
        switch (kind) {
            case GlKind::Texture:
                glDeleteTextures(1, &name);
                break;
            case GlKind::Renderbuffer:
                glDeleteRenderbuffers(1, &name);
                break;
            case GlKind::Buffer:
                glDeleteBuffers(1, &name);
                break;
        }
    }
    m_discarded.clear();
    states.ForgetTextures();
    return true;
}

GlObject::GlObject(std::shared_ptr<GlContext> gl, GlKind kind) : m_gl(std::move(gl)), m_kind(kind) {
    switch (kind) {
        case GlKind::Texture:
            glGenTextures(1, &m_name);
            break;
        case GlKind::Renderbuffer:
            glGenRenderbuffers(1, &m_name);
            break;
        case GlKind::Buffer:
            glGenBuffers(1, &m_name);
            break;
    }
}

GlObject& GlObject::operator=(GlObject&& other) noexcept {
    if (this != &other) {
        Reset();
        m_gl = std::move(other.m_gl);
        m_kind = other.m_kind;
        m_name = std::exchange(other.m_name, 0);
    }
    return *this;
}

void GlObject::Reset() {
    if (m_name != 0) {
        m_gl->Discard(m_kind, std::exchange(m_name, 0));
    }
    m_gl.reset();
}

}  // namespace direct3d
