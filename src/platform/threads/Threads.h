#pragma once

#include <cstdint>

/// A small number for the calling thread, the same for as long as it lives.
std::uint32_t CurrentThreadId();

enum class ThreadPriority { Lowest, Normal };
/// For the calling thread or one whose id is given; a system that refuses changes nothing.
void SetThreadPriority(std::uint32_t threadId, ThreadPriority priority);
