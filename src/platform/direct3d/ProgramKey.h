// The part of the device's state that decides which shader program draws.
#pragma once

#include <array>
#include <compare>
#include <cstdint>

#include "direct3d/DeviceState.h"

namespace direct3d {

struct StageKey {
    std::uint8_t colorOp = 0, colorArg1 = 0, colorArg2 = 0;
    std::uint8_t alphaOp = 0, alphaArg1 = 0, alphaArg2 = 0;
    std::uint8_t coordinates = 0;  ///< Which set of the vertex.
    bool isTransformed = false;    ///< By the stage's texture matrix.
    auto operator<=>(const StageKey&) const = default;
};

struct ProgramKey {
    bool isScreen = false;  ///< Vertices are screen pixels: no transforms, light or fog.
    bool isFlat = false;
    bool isLit = false;
    bool normalizes = false;
    bool addsSpecular = false;
    std::uint8_t diffuseSource = 0, ambientSource = 0, specularSource = 0, emissiveSource = 0;
    std::uint8_t fogMode = 0;
    std::uint8_t clipPlanes = 0;
    std::uint8_t alphaFunction = 0;  ///< 0 tests nothing.
    std::uint8_t stageCount = 0;
    std::array<StageKey, StageCount> stages;
    auto operator<=>(const ProgramKey&) const = default;
};

/// States without influence are left at 0, so that they don't ask for programs of their own.
ProgramKey MakeProgramKey(const DeviceState& state);

}  // namespace direct3d
