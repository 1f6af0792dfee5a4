#pragma once

#include <cstdint>

struct SPlayTime {
    std::uint32_t hours, minutes, seconds, milliseconds;
};

/// For display: it never shows more than exactly 999 hours.
SPlayTime SplitPlayTime(std::uint64_t milliseconds);
