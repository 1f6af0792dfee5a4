// The OpenGL states that change while drawing: each is sent only when it differs from what was sent last.
#pragma once

#include <epoxy/gl.h>

#include <array>
#include <optional>
#include <tuple>

#include "base/Geometry.h"

namespace direct3d {

template <typename... Values>
class Sent {
public:
    bool IsNews(const Values&... values) {
        const std::tuple<Values...> next(values...);
        if (m_last == next) {
            return false;
        }
        m_last = next;
        return true;
    }
    void Forget() { m_last.reset(); }

private:
    std::optional<std::tuple<Values...>> m_last;
};

struct BlendState {
    bool enabled = false;
    GLenum source = GL_ONE, destination = GL_ZERO, operation = GL_FUNC_ADD;
    bool operator==(const BlendState&) const = default;
};

struct DepthState {
    bool enabled = false;
    GLenum function = GL_LEQUAL;
    bool operator==(const DepthState&) const = default;
};

class GlStates {
public:
    static constexpr std::size_t TextureUnits = 4;

    void DrawInto(GLuint framebuffer);
    void ReadFrom(GLuint framebuffer);
    /// The scissor always cuts; copies and fills set it too.
    void Scissor(const RECT& area);
    void Viewport(GLsizei width, GLsizei height);
    void DepthRange(float nearest, float farthest);
    void ColorMask(bool red, bool green, bool blue, bool alpha);
    void DepthWrite(bool write);
    void Blend(const BlendState& state);
    void Depth(const DepthState& state);
    void CullFace(GLenum face);  ///< 0 culls nothing.
    void PolygonMode(GLenum mode);
    void MultiSample(bool on);
    void ClipPlanes(std::uint32_t planes);  ///< One bit for each plane that the program writes.
    void Program(GLuint program);
    void Texture(GLuint unit, GLuint texture);
    void Sampler(GLuint unit, GLuint sampler);

    /// Binds a texture for changes, beside the units that draw.
    void EditTexture(GLuint texture);
    /// After textures were deleted, since OpenGL uses their names again.
    void ForgetTextures();

private:
    void ActivateUnit(GLuint unit);

    Sent<GLuint> m_drawInto, m_readFrom, m_program, m_unit, m_editTexture;
    Sent<std::int32_t, std::int32_t, std::int32_t, std::int32_t> m_scissor;
    Sent<GLsizei, GLsizei> m_viewport;
    Sent<float, float> m_depthRange;
    Sent<bool, bool, bool, bool> m_colorMask;
    Sent<bool> m_depthWrite, m_multiSample;
    Sent<BlendState> m_blend;
    Sent<DepthState> m_depth;
    Sent<std::uint32_t> m_clipPlanes;
    Sent<GLenum> m_cullFace, m_polygonMode;
    std::array<Sent<GLuint>, TextureUnits> m_textures, m_samplers;
};

}  // namespace direct3d
