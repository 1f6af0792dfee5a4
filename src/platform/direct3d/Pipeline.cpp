#include "direct3d/Pipeline.h"

#include <algorithm>
#include <bit>

#include "direct3d/PixelFormats.h"

namespace direct3d {

namespace {

GLenum ToGl(D3DCMPFUNC function) {
    return GL_NEVER + static_cast<GLenum>(function) - D3DCMP_NEVER;
}
static_assert(GL_ALWAYS - GL_NEVER == D3DCMP_ALWAYS - D3DCMP_NEVER && GL_GEQUAL - GL_NEVER == 6);

GLenum ToGl(D3DBLEND factor) {
    static constexpr GLenum Factors[] = {GL_ZERO,
                                         GL_ZERO,
                                         GL_ONE,
                                         GL_SRC_COLOR,
                                         GL_ONE_MINUS_SRC_COLOR,
                                         GL_SRC_ALPHA,
                                         GL_ONE_MINUS_SRC_ALPHA,
                                         GL_DST_ALPHA,
                                         GL_ONE_MINUS_DST_ALPHA,
                                         GL_DST_COLOR,
                                         GL_ONE_MINUS_DST_COLOR};
    return Factors[std::min<std::size_t>(factor, std::size(Factors) - 1)];
}

GLenum ToGl(D3DBLENDOP operation) {
    static constexpr GLenum Operations[] = {GL_FUNC_ADD, GL_FUNC_ADD, GL_FUNC_SUBTRACT, GL_FUNC_REVERSE_SUBTRACT,
                                            GL_MIN,      GL_MAX};
    return Operations[std::min<std::size_t>(operation, std::size(Operations) - 1)];
}

/// Rows count from the top, which turns every triangle round: what looks clockwise is OpenGL's front.
GLenum ToGl(D3DCULL mode) {
    switch (mode) {
        case D3DCULL_CW:
            return GL_FRONT;
        case D3DCULL_CCW:
            return GL_BACK;
        default:
            return 0;
    }
}

GLenum ToGl(D3DFILLMODE mode) {
    return mode == D3DFILL_POINT ? GL_POINT : mode == D3DFILL_WIREFRAME ? GL_LINE : GL_FILL;
}

GLint ToGl(D3DTEXTUREADDRESS address) {
    switch (address) {
        case D3DTADDRESS_MIRROR:
            return GL_MIRRORED_REPEAT;
        case D3DTADDRESS_CLAMP:
            return GL_CLAMP_TO_EDGE;
        case D3DTADDRESS_BORDER:
            return GL_CLAMP_TO_BORDER;
        default:
            return GL_REPEAT;
    }
}

GLint MinFilter(bool isLinear, std::uint32_t mipFilter) {
    switch (mipFilter) {
        case D3DTEXF_NONE:
            return isLinear ? GL_LINEAR : GL_NEAREST;
        case D3DTEXF_POINT:
            return isLinear ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST;
        default:
            return isLinear ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_LINEAR;
    }
}

template <typename Value>
Value Get(const DeviceState& state, D3DRENDERSTATETYPE type) {
    return static_cast<Value>(state.Render(type));
}

void SendRasterStates(GlStates& gl, const DeviceState& state) {
    gl.Blend({.enabled = state.IsOn(D3DRS_ALPHABLENDENABLE),
              .source = ToGl(Get<D3DBLEND>(state, D3DRS_SRCBLEND)),
              .destination = ToGl(Get<D3DBLEND>(state, D3DRS_DESTBLEND)),
              .operation = ToGl(Get<D3DBLENDOP>(state, D3DRS_BLENDOP))});
    gl.Depth({.enabled = state.IsOn(D3DRS_ZENABLE), .function = ToGl(Get<D3DCMPFUNC>(state, D3DRS_ZFUNC))});
    gl.CullFace(ToGl(Get<D3DCULL>(state, D3DRS_CULLMODE)));
    gl.PolygonMode(ToGl(Get<D3DFILLMODE>(state, D3DRS_FILLMODE)));
    gl.MultiSample(state.IsOn(D3DRS_MULTISAMPLEANTIALIAS));
}

/// Sent with every draw, since clearing and copying change them too.
void SendMasks(GlStates& gl, const DeviceState& state, const RECT& area) {
    const std::uint32_t colors = state.Render(D3DRS_COLORWRITEENABLE);
    gl.ColorMask((colors & 1) != 0, (colors & 2) != 0, (colors & 4) != 0, (colors & 8) != 0);
    gl.DepthWrite(state.IsOn(D3DRS_ZWRITEENABLE));
    gl.DepthRange(state.viewport.MinZ, state.viewport.MaxZ);
    gl.Scissor(area);
}

}  // namespace

Pipeline::Pipeline(std::shared_ptr<GlContext> gl) : m_gl(std::move(gl)), m_white(m_gl, GlKind::Texture) {
    constexpr std::uint32_t White = 0xFFFFFFFF;
    m_gl->states.EditTexture(m_white.Name());
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &White);
}

bool Pipeline::Prepare(const DeviceState& state, const TextureNames& textures, TargetSize target, const RECT& area,
                       std::uint32_t changes) {
    GlStates& gl = m_gl->states;
    const ProgramKey* key = m_programs.Use(gl, state, target, changes);
    if (key == nullptr) {
        return false;
    }
    if ((changes & ChangeRaster) != 0) {
        SendRasterStates(gl, state);
    }
    SendMasks(gl, state, area);
    gl.ClipPlanes(key->clipPlanes);
    BindTextures(state, textures, *key, changes);
    return true;
}

void Pipeline::BindTextures(const DeviceState& state, const TextureNames& textures, const ProgramKey& key,
                            std::uint32_t changes) {
    if ((changes & ChangeSamplers) != 0 || m_boundForScreen != key.isScreen) {
        m_boundCount = 0;
        m_boundForScreen = key.isScreen;
    }
    for (; m_boundCount < key.stageCount; ++m_boundCount) {
        SamplerStates states = state.samplers[m_boundCount];
        std::uint32_t& filter = states[D3DSAMP_MINFILTER];
        if (key.isScreen && filter == D3DTEXF_ANISOTROPIC) {
            filter = D3DTEXF_LINEAR;  // nothing lies aslant there, and software renderers would blur it
        }
        m_boundSamplers[m_boundCount] = FindSampler(states);
    }
    for (std::uint32_t stage = 0; stage < key.stageCount; ++stage) {
        m_gl->states.Texture(stage, textures[stage] == 0 ? m_white.Name() : textures[stage]);
        m_gl->states.Sampler(stage, m_boundSamplers[stage]);
    }
}

GLuint Pipeline::FindSampler(const SamplerStates& states) {
    const auto [entry, isNew] = m_samplers.try_emplace(states, 0);
    GLuint& sampler = entry->second;
    if (!isNew) {
        return sampler;
    }
    glGenSamplers(1, &sampler);
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, ToGl(static_cast<D3DTEXTUREADDRESS>(states[D3DSAMP_ADDRESSU])));
    glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, ToGl(static_cast<D3DTEXTUREADDRESS>(states[D3DSAMP_ADDRESSV])));
    glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER,
                        states[D3DSAMP_MAGFILTER] >= D3DTEXF_LINEAR ? GL_LINEAR : GL_NEAREST);
    glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER,
                        MinFilter(states[D3DSAMP_MINFILTER] >= D3DTEXF_LINEAR, states[D3DSAMP_MIPFILTER]));
    glSamplerParameterf(sampler, GL_TEXTURE_LOD_BIAS, std::bit_cast<float>(states[D3DSAMP_MIPMAPLODBIAS]));
    if (states[D3DSAMP_MINFILTER] == D3DTEXF_ANISOTROPIC &&
        epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) {
        GLfloat most = 1;
        glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &most);
        const auto wanted = static_cast<GLfloat>(std::max(states[D3DSAMP_MAXANISOTROPY], 1u));
        glSamplerParameterf(sampler, GL_TEXTURE_MAX_ANISOTROPY_EXT, std::min(wanted, most));
    }
    const D3DCOLOR border{states[D3DSAMP_BORDERCOLOR]};
    glSamplerParameterfv(sampler, GL_TEXTURE_BORDER_COLOR, ToFloats(border).data());
    return sampler;
}

}  // namespace direct3d
