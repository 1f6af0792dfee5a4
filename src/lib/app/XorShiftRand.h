#pragma once

#include <cstdint>

/// The generator of enchantments and of chances in battle scripts: any 32 bits, the same sequence in every run. Main
/// thread.
std::uint32_t XorShiftRand();
