// Shader programs, one for each combination of states in use, and the values that they read.
#pragma once

#include <epoxy/gl.h>

#include <map>

#include "direct3d/ProgramKey.h"

namespace direct3d {

/// Size in pixels of what is drawn into.
struct TargetSize {
    std::uint32_t width = 0, height = 0;
};

class Programs {
public:
    /// Chooses and feeds the program of the state. Changes says what differs since the last call.
    /// Returns null when a program can't be built.
    const ProgramKey* Use(class GlStates& gl, const DeviceState& state, TargetSize target, std::uint32_t changes);

private:
    /// Values that change together.
    enum Group { GroupTransforms, GroupColors, GroupLights, GroupCount };

    struct Program {
        GLuint name = 0;
        GLint screen, position, worldView, normal, coordinates, clipPlanes;
        GLint factor, fogColor, fog, alphaReference;
        GLint lightCount, lights, ambient, material, power;
        std::array<std::uint32_t, GroupCount> sent{};  ///< Which revision of each group it has.
    };

    Program Build(const ProgramKey& key) const;
    void SendTransforms(const Program& program, const ProgramKey& key, const DeviceState& state, TargetSize target);
    void SendColors(const Program& program, const DeviceState& state);
    void SendLights(const Program& program, const DeviceState& state);

    std::map<ProgramKey, Program> m_programs;
    std::map<ProgramKey, Program>::iterator m_current = m_programs.end();
    std::array<std::uint32_t, GroupCount> m_revisions{};
};

}  // namespace direct3d
