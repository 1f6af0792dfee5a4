// Counts what a piece of work makes: C++ allocations of this thread, and OpenGL objects.
#pragma once

#include <cstddef>

std::size_t AllocationsSoFar();
/// Counts from the first call on; a context must be current then.
std::size_t GlObjectsSoFar();
