#pragma once

#include <cstdint>

/// The generator of battles: any 32 bits, the same sequence in every run. Main thread.
std::uint32_t XorShiftRand();
