#include "BareQuads.h"

#include <cstring>

#include "BareGl.h"

namespace {

constexpr GLsizei TextureEdge = 64;

constexpr const char* VertexText = R"(#version 330 core
layout(location = 0) in vec4 aPosition;
layout(location = 1) in vec4 aColor;
layout(location = 2) in vec2 aCoordinates;
out vec4 vColor;
out vec2 vCoordinates;
void main() {
    gl_Position = vec4((aPosition.xy + 0.5) / vec2(400.0, 300.0) - 1.0, aPosition.z, 1.0);
    vColor = aColor;
    vCoordinates = aCoordinates;
})";

constexpr const char* FragmentText = R"(#version 330 core
uniform sampler2D uTexture;
in vec4 vColor;
in vec2 vCoordinates;
out vec4 oColor;
void main() {
    oColor = texture(uTexture, vCoordinates) * vColor;
    if (oColor.a * 255.0 < 1.0) {
        discard;
    }
})";

}  // namespace

BareQuads::BareQuads(SDL_Window* window, const std::vector<std::vector<QuadVertex>>& batches)
    : m_window(window), m_batches(batches), m_textures(batches.size()) {
    MakeBareProgram(VertexText, FragmentText);
    m_framebuffer = MakeBareFramebuffer();

    GLuint layout = 0, buffer = 0;
    glGenVertexArrays(1, &layout);
    glBindVertexArray(layout);
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, Capacity, nullptr, GL_STREAM_DRAW);
    constexpr GLsizei Stride = sizeof(QuadVertex);
    glVertexAttribPointer(0, 4, GL_FLOAT, GL_FALSE, Stride, nullptr);
    glVertexAttribPointer(1, GL_BGRA, GL_UNSIGNED_BYTE, GL_TRUE, Stride,
                          reinterpret_cast<const void*>(offsetof(QuadVertex, color)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, Stride, reinterpret_cast<const void*>(offsetof(QuadVertex, u)));
    for (GLuint attribute = 0; attribute < 3; ++attribute) {
        glEnableVertexAttribArray(attribute);
    }

    glGenTextures(static_cast<GLsizei>(m_textures.size()), m_textures.data());
    for (const GLuint texture : m_textures) {
        FillBareTexture(texture, TextureEdge, TextureEdge);
    }
    glEnable(GL_BLEND);
    glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
}

void BareQuads::Draw() {
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    for (std::size_t batch = 0; batch < m_batches.size(); ++batch) {
        const std::size_t size = m_batches[batch].size() * sizeof(QuadVertex);
        if (m_position + size > Capacity) {
            glBufferData(GL_ARRAY_BUFFER, Capacity, nullptr, GL_STREAM_DRAW);
            m_position = 0;
        }
        void* room = glMapBufferRange(GL_ARRAY_BUFFER, static_cast<GLintptr>(m_position), static_cast<GLsizeiptr>(size),
                                      GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_RANGE_BIT | GL_MAP_UNSYNCHRONIZED_BIT);
        std::memcpy(room, m_batches[batch].data(), size);
        glUnmapBuffer(GL_ARRAY_BUFFER);
        glBindTexture(GL_TEXTURE_2D, m_textures[batch]);
        glDrawArrays(GL_TRIANGLES, static_cast<GLint>(m_position / sizeof(QuadVertex)),
                     static_cast<GLsizei>(m_batches[batch].size()));
        m_position += size;
    }
}

void BareQuads::Present() {
    PresentBareFramebuffer(m_window);
}
