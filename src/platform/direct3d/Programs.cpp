#include "direct3d/Programs.h"

#include <bit>
#include <cmath>
#include <utility>

#include "direct3d/Direct3DX.h"
#include "direct3d/GlStates.h"
#include "direct3d/PixelFormats.h"
#include "direct3d/ShaderText.h"

namespace direct3d {

namespace {

GLuint Compile(GLenum kind, const std::string& text) {
    const GLuint shader = glCreateShader(kind);
    const char* lines = text.c_str();
    glShaderSource(shader, 1, &lines, nullptr);
    glCompileShader(shader);
    return shader;
}

/// Here alone half a pixel is added: callers have a pixel's centre on the whole number, OpenGL half a pixel beside it.
/// Screen coordinates times the first two, plus the last two, are clip coordinates. Rows count from the top, as in
/// textures, so that what is drawn can be read and sampled as it is.
std::array<float, 4> ScreenToClip(TargetSize target) {
    const float width = static_cast<float>(target.width);
    const float height = static_cast<float>(target.height);
    return {2 / width, 2 / height, 1 / width - 1, 1 / height - 1};
}

/// From projected coordinates through the viewport to OpenGL's clip space, where depth begins at -1 instead of 0.
D3DMATRIX ProjectionToClip(const D3DVIEWPORT9& viewport, TargetSize target) {
    const std::array<float, 4> screen = ScreenToClip(target);
    const float halfWidth = static_cast<float>(viewport.Width) / 2;
    const float halfHeight = static_cast<float>(viewport.Height) / 2;
    D3DMATRIX map = D3DXMatrixIdentity();
    map.m[0][0] = halfWidth * screen[0];
    map.m[1][1] = -halfHeight * screen[1];
    map.m[2][2] = 2;
    map.m[3][0] = (static_cast<float>(viewport.X) + halfWidth) * screen[0] + screen[2];
    map.m[3][1] = (static_cast<float>(viewport.Y) + halfHeight) * screen[1] + screen[3];
    map.m[3][2] = -1;
    return map;
}

std::array<float, 4> ToFloats(const D3DCOLORVALUE& color) {
    return {color.r, color.g, color.b, color.a};
}

D3DVECTOR Normalized(const D3DVECTOR& v) {
    const float length = std::sqrt(v.x * v.x + v.y * v.y + v.z * v.z);
    return length > 0 ? D3DVECTOR{v.x / length, v.y / length, v.z / length} : v;
}

using LightParts = std::array<std::array<float, 4>, LightPartCount>;

LightParts DescribeLight(const D3DLIGHT9& light, const D3DMATRIX& view) {
    constexpr float NoCone = -2;
    const D3DVECTOR direction = Normalized(D3DXVec3TransformNormal(light.Direction, view));
    LightParts parts{};
    parts[LightDiffuse] = ToFloats(light.Diffuse);
    parts[LightSpecular] = ToFloats(light.Specular);
    parts[LightAmbient] = ToFloats(light.Ambient);
    parts[LightCone] = {1, NoCone, 0, 0};
    if (light.Type == D3DLIGHT_DIRECTIONAL) {
        parts[LightPosition] = {-direction.x, -direction.y, -direction.z, 0};
        return parts;
    }
    const D3DVECTOR position = D3DXVec3TransformCoord(light.Position, view);
    parts[LightPosition] = {position.x, position.y, position.z, 1};
    parts[LightAttenuation] = {light.Attenuation0, light.Attenuation1, light.Attenuation2, light.Range};
    if (light.Type == D3DLIGHT_SPOT) {
        parts[LightSpot] = {direction.x, direction.y, direction.z, light.Falloff};
        parts[LightCone] = {std::cos(light.Theta / 2), std::cos(light.Phi / 2), 0, 0};
    }
    return parts;
}

/// A plane of the world in view space: the matrix times the plane as a column.
std::array<float, 4> ToView(const std::array<float, 4>& plane, const D3DMATRIX& viewToWorld) {
    std::array<float, 4> result{};
    for (std::size_t row = 0; row < 4; ++row) {
        for (std::size_t column = 0; column < 4; ++column) {
            result[row] += viewToWorld.m[row][column] * plane[column];
        }
    }
    return result;
}

}  // namespace

Programs::Program Programs::Build(const ProgramKey& key) const {
    const GLuint vertex = Compile(GL_VERTEX_SHADER, VertexShaderText(key));
    const GLuint fragment = Compile(GL_FRAGMENT_SHADER, FragmentShaderText(key));
    Program program;
    program.name = glCreateProgram();
    glAttachShader(program.name, vertex);
    glAttachShader(program.name, fragment);
    glLinkProgram(program.name);
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    GLint isLinked = GL_FALSE;
    glGetProgramiv(program.name, GL_LINK_STATUS, &isLinked);
    if (isLinked == GL_FALSE) {
        glDeleteProgram(program.name);
        program.name = 0;
        return program;
    }
    const auto locate = [&](const char* name) { return glGetUniformLocation(program.name, name); };
    program.screen = locate("uScreen");
    program.position = locate("uPosition");
    program.worldView = locate("uWorldView");
    program.normal = locate("uNormal");
    program.coordinates = locate("uCoordinates");
    program.clipPlanes = locate("uClipPlanes");
    program.factor = locate("uFactor");
    program.fogColor = locate("uFogColor");
    program.fog = locate("uFog");
    program.alphaReference = locate("uAlphaReference");
    program.lightCount = locate("uLightCount");
    program.lights = locate("uLights");
    program.ambient = locate("uAmbient");
    program.material = locate("uMaterial");
    program.power = locate("uPower");
    return program;
}

const ProgramKey* Programs::Use(GlStates& gl, const DeviceState& state, TargetSize target, std::uint32_t changes) {
    if (m_current == m_programs.end() || (changes & ChangeProgram) != 0) {
        const ProgramKey key = MakeProgramKey(state);
        if (m_current == m_programs.end() || m_current->first != key) {
            m_current = m_programs.find(key);
        }
        if (m_current == m_programs.end()) {
            m_current = m_programs.emplace(key, Build(key)).first;
            if (m_current->second.name != 0) {
                gl.Program(m_current->second.name);
                constexpr GLint Units[StageCount] = {0, 1, 2, 3};
                glUniform1iv(glGetUniformLocation(m_current->second.name, "uTextures"), StageCount, Units);
            }
        }
    }
    auto& [key, program] = *m_current;
    if (program.name == 0) {
        return nullptr;
    }
    gl.Program(program.name);

    m_revisions[GroupTransforms] += (changes & (ChangeTransforms | ChangeTarget)) != 0;
    m_revisions[GroupColors] += (changes & ChangeColors) != 0;
    m_revisions[GroupLights] += (changes & (ChangeLights | ChangeTransforms)) != 0;
    const auto isOld = [&](Group group) {
        return std::exchange(program.sent[group], m_revisions[group]) != m_revisions[group];
    };
    if (isOld(GroupTransforms)) {
        SendTransforms(program, key, state, target);
    }
    if (isOld(GroupColors)) {
        SendColors(program, state);
    }
    if (key.isLit && isOld(GroupLights)) {
        SendLights(program, state);
    }
    return &key;
}

void Programs::SendTransforms(const Program& program, const ProgramKey& key, const DeviceState& state,
                              TargetSize target) {
    if (program.coordinates >= 0) {
        glUniformMatrix4fv(program.coordinates, StageCount, GL_FALSE, &state.transforms[D3DTS_TEXTURE0].m[0][0]);
    }
    if (key.isScreen) {
        glUniform4fv(program.screen, 1, ScreenToClip(target).data());
        return;
    }
    // Row vectors stored by rows are what OpenGL reads as its column vectors' matrices.
    const D3DMATRIX worldView = D3DXMatrixMultiply(state.transforms[D3DTS_WORLD], state.transforms[D3DTS_VIEW]);
    const D3DMATRIX projected = D3DXMatrixMultiply(worldView, state.transforms[D3DTS_PROJECTION]);
    const D3DMATRIX position = D3DXMatrixMultiply(projected, ProjectionToClip(state.viewport, target));
    glUniformMatrix4fv(program.position, 1, GL_FALSE, &position.m[0][0]);
    if (program.worldView >= 0) {
        glUniformMatrix4fv(program.worldView, 1, GL_FALSE, &worldView.m[0][0]);
    }
    if (program.normal >= 0) {
        const D3DMATRIX back = D3DXMatrixInverse(worldView);
        const float normal[9] = {back.m[0][0], back.m[0][1], back.m[0][2], back.m[1][0], back.m[1][1],
                                 back.m[1][2], back.m[2][0], back.m[2][1], back.m[2][2]};
        glUniformMatrix3fv(program.normal, 1, GL_TRUE, normal);
    }
    if (key.clipPlanes != 0) {
        const D3DMATRIX viewToWorld = D3DXMatrixInverse(state.transforms[D3DTS_VIEW]);
        std::array<std::array<float, 4>, ClipPlaneCount> planes;
        for (std::uint32_t plane = 0; plane < ClipPlaneCount; ++plane) {
            planes[plane] = ToView(state.clipPlanes[plane], viewToWorld);
        }
        glUniform4fv(program.clipPlanes, ClipPlaneCount, planes[0].data());
    }
}

void Programs::SendColors(const Program& program, const DeviceState& state) {
    const auto bits = [&](D3DRENDERSTATETYPE value) { return std::bit_cast<float>(state.Render(value)); };
    glUniform4fv(program.factor, 1, ToFloats(D3DCOLOR{state.Render(D3DRS_TEXTUREFACTOR)}).data());
    glUniform3fv(program.fogColor, 1, ToFloats(D3DCOLOR{state.Render(D3DRS_FOGCOLOR)}).data());
    glUniform3f(program.fog, bits(D3DRS_FOGSTART), bits(D3DRS_FOGEND), bits(D3DRS_FOGDENSITY));
    glUniform1f(program.alphaReference, static_cast<float>(state.Render(D3DRS_ALPHAREF) & 0xFF));
}

void Programs::SendLights(const Program& program, const DeviceState& state) {
    std::array<LightParts, LightCount> lights;
    GLsizei count = 0;
    for (std::uint32_t index = 0; index < LightCount; ++index) {
        if (state.isLightOn[index]) {
            lights[static_cast<std::size_t>(count++)] =
                DescribeLight(state.lights[index], state.transforms[D3DTS_VIEW]);
        }
    }
    glUniform1i(program.lightCount, count);
    if (count > 0) {
        glUniform4fv(program.lights, count * static_cast<GLsizei>(LightPartCount), lights[0][0].data());
    }
    const D3DMATERIAL9& material = state.material;
    const std::array<std::array<float, 4>, 4> colors = {ToFloats(material.Diffuse), ToFloats(material.Ambient),
                                                        ToFloats(material.Specular), ToFloats(material.Emissive)};
    glUniform4fv(program.material, 4, colors[0].data());
    glUniform1f(program.power, material.Power);
    glUniform4fv(program.ambient, 1, ToFloats(D3DCOLOR{state.Render(D3DRS_AMBIENT)}).data());
}

}  // namespace direct3d
