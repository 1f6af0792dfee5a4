// The program's time. Tests and scripted runs switch it to stepping: it then moves only by Sleep and Advance, so a run
// can be repeated exactly.
#pragma once

#include <cstdint>

/// Local time in the layout that files store: eight 16-bit fields.
struct SYSTEMTIME {
    std::uint16_t year, month, dayOfWeek, day, hour, minute, second, milliseconds;
};
static_assert(sizeof(SYSTEMTIME) == 16);

class Clock {
public:
    /// Milliseconds since some moment; wraps at 32 bits.
    static std::uint32_t Now();
    static void Sleep(std::uint32_t milliseconds);
    static SYSTEMTIME LocalTime();
    /// Seconds since 1970; seeds the random generators.
    static std::int64_t UnixTime();

    /// From here on time stands still at a fixed moment until it is moved: by Sleep on the calling thread, or by
    /// Advance. Other threads still sleep for real.
    static void StartStepping();
    static void StopStepping();
    static bool IsStepping();
    static void Advance(std::uint32_t milliseconds);
};
