// The OpenGL context of a device. It outlives the device while textures and surfaces are still held, closed by then.
#pragma once

#include <SDL2/SDL_video.h>
#include <epoxy/gl.h>

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "direct3d/GlStates.h"

namespace direct3d {

enum class GlKind { Texture, Renderbuffer, Buffer };

class GlContext {
public:
    /// The calling thread becomes the device's. Null when the window can't have a context.
    static std::shared_ptr<GlContext> Create(SDL_Window* window);
    ~GlContext() { Close(); }
    GlContext(const GlContext&) = delete;
    GlContext& operator=(const GlContext&) = delete;

    /// On the device's thread.
    void Close();
    /// Makes the context current; false on another thread and after Close. Comes before every use of OpenGL.
    bool Enter() const;

    /// From any thread: the object is deleted on the device's thread, later.
    void Discard(GlKind kind, GLuint name);
    /// True when there was any: OpenGL uses their names again, so whoever remembers names must forget them.
    bool DeleteDiscarded();

    SDL_Window* Window() const { return m_window; }
    /// Framebuffers for what is drawn into, copied from and copied to; their attachments change.
    GLuint DrawFramebuffer() const { return m_framebuffers[0]; }
    GLuint SourceFramebuffer() const { return m_framebuffers[1]; }
    GLuint CopyFramebuffer() const { return m_framebuffers[2]; }

    GlStates states;
    /// Runs the draws that the device has put off. Comes before a picture changes that they need, and before what they
    /// draw into is read.
    std::function<void()> runPutOff;

private:
    GlContext(SDL_Window* window, SDL_GLContext context);

    SDL_Window* m_window;
    SDL_GLContext m_context;
    std::thread::id m_thread = std::this_thread::get_id();
    std::atomic<bool> m_open = true;
    GLuint m_framebuffers[3] = {};

    std::mutex m_discardLock;
    std::vector<std::pair<GlKind, GLuint>> m_discarded;
};

/// Owns one OpenGL object.
class GlObject {
public:
    GlObject() = default;
    GlObject(std::shared_ptr<GlContext> gl, GlKind kind);
    ~GlObject() { Reset(); }
    GlObject(GlObject&& other) noexcept { *this = std::move(other); }
    GlObject& operator=(GlObject&& other) noexcept;

    void Reset();
    GLuint Name() const { return m_name; }
    explicit operator bool() const { return m_name != 0; }

private:
    std::shared_ptr<GlContext> m_gl;
    GlKind m_kind = GlKind::Texture;
    GLuint m_name = 0;
};

}  // namespace direct3d
