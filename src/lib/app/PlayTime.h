#pragma once

#include <cstdint>

struct SPlayTime {
    std::uint32_t hours, minutes, seconds, milliseconds;
};

inline constexpr std::uint64_t LongestPlayTime = std::uint64_t{999} * 60 * 60 * 1000;  ///< ms

/// For display. Longer times are cut to LongestPlayTime.
SPlayTime SplitPlayTime(std::uint64_t milliseconds);
