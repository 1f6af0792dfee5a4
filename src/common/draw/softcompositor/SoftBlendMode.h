#pragma once

#include <cstdint>

/// The blend modes of the software compositor; scenario objects store their numbers.
enum class GsSoftBlendMode : std::uint32_t {
    Normal,
    Add,
    Multiply,
    Screen,
    SignedAdd,
    Copy,
    Dissolve,
    Subtract,
    Overlay,
    HardLight,
    SoftLight,
    VividLight,
    LinearLight,
    PinLight,
    ColorDodge,
    ColorBurn,
    Darken,
    Lighten,
    Difference,
    Exclusion,
    Unnamed,
    Count,
};

/// "unknown" for a number without a name.
const char16_t* BlendModeName(std::uint32_t mode);
