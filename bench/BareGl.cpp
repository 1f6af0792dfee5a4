#include "BareGl.h"

#include <SDL2/SDL_video.h>

#include <vector>

namespace {

constexpr GLsizei Width = 800, Height = 600;

void AttachShader(GLuint program, GLenum kind, const char* text) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
}

}  // namespace

GLuint MakeBareProgram(const char* vertexText, const char* fragmentText) {
    const GLuint program = glCreateProgram();
    AttachShader(program, GL_VERTEX_SHADER, vertexText);
    AttachShader(program, GL_FRAGMENT_SHADER, fragmentText);
    glLinkProgram(program);
    glUseProgram(program);
    return program;
}

void FillBareTexture(GLuint name, GLsizei width, GLsizei height, bool isWhite) {
    const std::vector<unsigned> white(isWhite ? static_cast<std::size_t>(width * height) : 0, 0xFFFFFFFF);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_BGRA, GL_UNSIGNED_BYTE,
                 isWhite ? white.data() : nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
}

GLuint MakeBareFramebuffer() {
    GLuint framebuffer = 0, target = 0, depth = 0;
    glGenTextures(1, &target);
    FillBareTexture(target, Width, Height, false);
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, target, 0);
    glGenRenderbuffers(1, &depth);
    glBindRenderbuffer(GL_RENDERBUFFER, depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, Width, Height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
    glViewport(0, 0, Width, Height);
    return framebuffer;
}

void PresentBareFramebuffer(SDL_Window* window) {
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    glBlitFramebuffer(0, 0, Width, Height, 0, Height, Width, 0, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    SDL_GL_SwapWindow(window);
}
