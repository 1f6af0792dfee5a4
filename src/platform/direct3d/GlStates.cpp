#include "direct3d/GlStates.h"

#include "direct3d/DeviceState.h"

namespace direct3d {

namespace {

void Switch(GLenum capability, bool on) {
    on ? glEnable(capability) : glDisable(capability);
}

}  // namespace

void GlStates::DrawInto(GLuint framebuffer) {
    if (m_drawInto.IsNews(framebuffer)) {
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
    }
}

void GlStates::ReadFrom(GLuint framebuffer) {
    if (m_readFrom.IsNews(framebuffer)) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
    }
}

void GlStates::Scissor(const RECT& area) {
    if (m_scissor.IsNews(area.left, area.top, area.right, area.bottom)) {
        glScissor(area.left, area.top, area.Width(), area.Height());
    }
}

void GlStates::Viewport(GLsizei width, GLsizei height) {
    if (m_viewport.IsNews(width, height)) {
        glViewport(0, 0, width, height);
    }
}

void GlStates::DepthRange(float nearest, float farthest) {
    if (m_depthRange.IsNews(nearest, farthest)) {
        glDepthRange(nearest, farthest);
    }
}

void GlStates::ColorMask(bool red, bool green, bool blue, bool alpha) {
    if (m_colorMask.IsNews(red, green, blue, alpha)) {
        glColorMask(red, green, blue, alpha);
    }
}

void GlStates::DepthWrite(bool write) {
    if (m_depthWrite.IsNews(write)) {
        glDepthMask(write);
    }
}

void GlStates::Blend(const BlendState& state) {
    if (!m_blend.IsNews(state)) {
        return;
    }
    Switch(GL_BLEND, state.enabled);
    if (state.enabled) {
        glBlendFunc(state.source, state.destination);
        glBlendEquation(state.operation);
    }
}

void GlStates::Depth(const DepthState& state) {
    if (m_depth.IsNews(state)) {
        Switch(GL_DEPTH_TEST, state.enabled);
        glDepthFunc(state.function);
    }
}

void GlStates::CullFace(GLenum face) {
    if (!m_cullFace.IsNews(face)) {
        return;
    }
    Switch(GL_CULL_FACE, face != 0);
    if (face != 0) {
        glCullFace(face);
    }
}

void GlStates::PolygonMode(GLenum mode) {
    if (m_polygonMode.IsNews(mode)) {
        glPolygonMode(GL_FRONT_AND_BACK, mode);
    }
}

void GlStates::MultiSample(bool on) {
    if (m_multiSample.IsNews(on)) {
        Switch(GL_MULTISAMPLE, on);
    }
}

void GlStates::ClipPlanes(std::uint32_t planes) {
    if (!m_clipPlanes.IsNews(planes)) {
        return;
    }
    for (GLenum plane = 0; plane < ClipPlaneCount; ++plane) {
        Switch(GL_CLIP_DISTANCE0 + plane, (planes >> plane & 1) != 0);
    }
}

void GlStates::Program(GLuint program) {
    if (m_program.IsNews(program)) {
        glUseProgram(program);
    }
}

void GlStates::Texture(GLuint unit, GLuint texture) {
    if (m_textures[unit].IsNews(texture)) {
        ActivateUnit(unit);
        glBindTexture(GL_TEXTURE_2D, texture);
    }
}

void GlStates::Sampler(GLuint unit, GLuint sampler) {
    if (m_samplers[unit].IsNews(sampler)) {
        glBindSampler(unit, sampler);
    }
}

void GlStates::EditTexture(GLuint texture) {
    ActivateUnit(TextureUnits);
    if (m_editTexture.IsNews(texture)) {
        glBindTexture(GL_TEXTURE_2D, texture);
    }
}

void GlStates::ForgetTextures() {
    m_editTexture.Forget();
    for (auto& texture : m_textures) {
        texture.Forget();
    }
}

void GlStates::ActivateUnit(GLuint unit) {
    if (m_unit.IsNews(unit)) {
        glActiveTexture(GL_TEXTURE0 + unit);
    }
}

}  // namespace direct3d
