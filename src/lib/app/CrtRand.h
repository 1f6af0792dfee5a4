// The plain random generator of the whole system: results lie in 0..32767. Much of the game relies on that range and on
// the number and order of draws.
#pragma once

#include <cstdint>

inline constexpr int CrtRandMax = 0x7FFF;

/// Each thread draws from a sequence of its own, so that background work never disturbs the game's.
void CrtSrand(std::uint32_t seed);
int CrtRand();
