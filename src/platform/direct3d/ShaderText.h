// Writes the shaders of a program key.
#pragma once

#include <string>

#include "direct3d/ProgramKey.h"

namespace direct3d {

/// Where the vertex shader finds its inputs; texture coordinates take one place each from there on.
enum Attribute : std::uint32_t {
    AttributePosition,
    AttributeNormal,
    AttributeDiffuse,
    AttributeSpecular,
    AttributeCoordinates,
    AttributeCount = AttributeCoordinates + StageCount,
};

/// A light is an array of these in the shader, in view space.
enum LightPart : std::uint32_t {
    LightPosition,  ///< w = 0: the direction to a light that is far away.
    LightDiffuse,
    LightSpecular,
    LightAmbient,
    LightAttenuation,  ///< Constant, linear, quadratic, range.
    LightSpot,         ///< Direction, falloff.
    LightCone,         ///< Cosine of half the inner and of half the outer angle.
    LightPartCount,
};

std::string VertexShaderText(const ProgramKey& key);
std::string FragmentShaderText(const ProgramKey& key);

}  // namespace direct3d
