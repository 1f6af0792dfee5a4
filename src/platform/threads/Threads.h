#pragma once

#include <cstdint>

/// A small number for the calling thread, the same for as long as it lives.
std::uint32_t CurrentThreadId();

enum class ThreadPriority { Lowest, Normal };
/// The thread is named by its CurrentThreadId; a system that refuses changes nothing.
void SetThreadPriority(std::uint32_t threadId, ThreadPriority priority);
