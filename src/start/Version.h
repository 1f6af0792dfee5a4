// The program's version, as the build sets it.
#pragma once

#include <array>
#include <cstdint>

inline constexpr std::array<std::uint32_t, 4> ProgramVersion{KESTROVA_VERSION};
static_assert(std::get<0>(ProgramVersion) < 256 && std::get<1>(ProgramVersion) < 256 &&
              std::get<2>(ProgramVersion) < 256 && std::get<3>(ProgramVersion) < 256);
