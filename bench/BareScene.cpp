#include "BareScene.h"

#include <SDL2/SDL_video.h>

#include "BareGl.h"
#include "direct3d/Direct3DX.h"

namespace {

constexpr GLsizei TextureEdge = 64;

/// One light from one direction, colours from the vertices, and ambient light, as scenes have them.
constexpr const char* VertexText = R"(#version 330 core
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec4 aColor;
layout(location = 3) in vec2 aCoordinates;
uniform mat4 uPosition, uView;
uniform vec3 uLight;
out vec4 vColor;
out vec2 vCoordinates;
void main() {
    gl_Position = uPosition * vec4(aPosition, 1.0);
    vec3 normal = mat3(uView) * aNormal;
    vColor = vec4(aColor.rgb * max(dot(normal, -uLight), 0.0) + 0.25, aColor.a);
    vCoordinates = aCoordinates;
})";

constexpr const char* FragmentText = R"(#version 330 core
uniform sampler2D uTexture;
in vec4 vColor;
in vec2 vCoordinates;
out vec4 oColor;
void main() {
    oColor = texture(uTexture, vCoordinates) * vColor;
})";

void SetMatrix(GLuint program, const char* name, const D3DMATRIX& matrix) {
    glUniformMatrix4fv(glGetUniformLocation(program, name), 1, GL_FALSE, &matrix.m[0][0]);
}

void PointAttribute(GLuint attribute, GLint size, GLenum type, std::size_t offset) {
    glEnableVertexAttribArray(attribute);
    glVertexAttribPointer(attribute, size, type, type == GL_UNSIGNED_BYTE, sizeof(SVGSVertex),
                          reinterpret_cast<const void*>(offset));
}

void FillBuffers(const CVGSMesh& mesh) {
    GLuint layout = 0, buffers[2] = {};
    glGenVertexArrays(1, &layout);
    glBindVertexArray(layout);
    glGenBuffers(2, buffers);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.vertices.size() * sizeof(SVGSVertex)),
                 mesh.vertices.data(), GL_STATIC_DRAW);
    PointAttribute(0, 3, GL_FLOAT, offsetof(SVGSVertex, position));
    PointAttribute(1, 3, GL_FLOAT, offsetof(SVGSVertex, normal));
    PointAttribute(2, GL_BGRA, GL_UNSIGNED_BYTE, offsetof(SVGSVertex, color));
    PointAttribute(3, 2, GL_FLOAT, offsetof(SVGSVertex, coordinates));

    std::vector<SVGSSubset::Triangle> triangles;
    for (const SVGSSubset& subset : mesh.subsets) {
        triangles.insert(triangles.end(), subset.triangles.begin(), subset.triangles.end());
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(triangles.size() * sizeof triangles[0]),
                 triangles.data(), GL_STATIC_DRAW);
}

}  // namespace

BareScene::BareScene(SDL_Window* window, const CVGSMesh& mesh, const D3DMATRIX& view, const D3DMATRIX& projection)
    : m_window(window), m_framebuffer(MakeBareFramebuffer()), m_textures(mesh.subsets.size()) {
    const GLuint program = MakeBareProgram(VertexText, FragmentText);
    SetMatrix(program, "uPosition", D3DXMatrixMultiply(view, projection));
    SetMatrix(program, "uView", view);
    glUniform3f(glGetUniformLocation(program, "uLight"), 0, -1, 0);
    FillBuffers(mesh);
    for (const SVGSSubset& subset : mesh.subsets) {
        m_counts.push_back(static_cast<GLsizei>(subset.triangles.size() * 3));
    }
    glGenTextures(static_cast<GLsizei>(m_textures.size()), m_textures.data());
    for (const GLuint texture : m_textures) {
        FillBareTexture(texture, TextureEdge, TextureEdge);
    }
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
}

void BareScene::Draw() {
    glBindFramebuffer(GL_FRAMEBUFFER, m_framebuffer);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    std::size_t first = 0;
    for (std::size_t subset = 0; subset < m_counts.size(); ++subset) {
        glBindTexture(GL_TEXTURE_2D, m_textures[subset]);
        glDrawElements(GL_TRIANGLES, m_counts[subset], GL_UNSIGNED_SHORT,
                       reinterpret_cast<const void*>(first * sizeof(std::uint16_t)));
        first += static_cast<std::size_t>(m_counts[subset]);
    }
}

void BareScene::Present() {
    PresentBareFramebuffer(m_window);
}
