#pragma once

#include <cstdint>

/// How HP and charges are shown: white, yellow up to half of the maximum, red up to a quarter.
constexpr std::uint32_t GetShareColorArgb(std::int64_t value, std::int64_t maximum) {
    const std::int64_t percent = maximum > 0 ? value * 100 / maximum : 100;
    return percent > 50 ? 0xFFFFFFFF : percent > 25 ? 0xFFE6DC00 : 0xFFF85A5A;
}
