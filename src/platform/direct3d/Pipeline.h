// Brings OpenGL to the state that callers set, just before a draw.
#pragma once

#include <map>

#include "direct3d/GlContext.h"
#include "direct3d/Programs.h"

namespace direct3d {

/// An OpenGL name for each stage, 0 where no texture is set.
using TextureNames = std::array<GLuint, StageCount>;

class Pipeline {
public:
    explicit Pipeline(std::shared_ptr<GlContext> gl);

    /// Draws inside the area only. False when no program can draw this.
    bool Prepare(const DeviceState& state, const TextureNames& textures, TargetSize target, const RECT& area,
                 std::uint32_t changes);

private:
    using SamplerStates = std::array<std::uint32_t, D3DSAMP_COUNT>;

    void BindTextures(const DeviceState& state, const TextureNames& textures, const ProgramKey& key,
                      std::uint32_t changes);
    GLuint FindSampler(const SamplerStates& states);

    std::shared_ptr<GlContext> m_gl;
    Programs m_programs;
    std::map<SamplerStates, GLuint> m_samplers;
    std::array<GLuint, StageCount> m_boundSamplers{};
    std::uint32_t m_boundCount = 0;
    bool m_boundForScreen = false;
    GlObject m_white;  ///< Stands in where no texture is set.
};

}  // namespace direct3d
