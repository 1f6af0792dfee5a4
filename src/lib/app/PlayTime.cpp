#include "app/PlayTime.h"

#include <algorithm>

SPlayTime SplitPlayTime(std::uint64_t milliseconds) {
    constexpr std::uint64_t Second = 1000, Minute = 60 * Second, Hour = 60 * Minute;
    const auto time = static_cast<std::uint32_t>(std::min(milliseconds, LongestPlayTime));
    return {.hours = static_cast<std::uint32_t>(time / Hour),
            .minutes = static_cast<std::uint32_t>(time / Minute % 60),
            .seconds = static_cast<std::uint32_t>(time / Second % 60),
            .milliseconds = static_cast<std::uint32_t>(time % Second)};
}
