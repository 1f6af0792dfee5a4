// How the dungeon draws lots. Whoever draws is told where the numbers come from: CrtRand in the game. How many are
// drawn, and in which order, belongs to the rules.
#pragma once

#include <cstdint>
#include <functional>
#include <span>

#include "app/Log.h"

/// Numbers from 0 to 32767.
using CDraws = std::function<int()>;

inline constexpr int Percent = 100;

/// From `from` to before `to`; `from` itself when nothing lies between.
inline int RandRange(const CDraws& draws, int from, int to) {
    const int drawn = draws();
    return to > from ? from + drawn % (to - from) : from;
}

/// The first of `count` whose weight, with all before it, exceeds what was drawn; -1 for none.
inline int FindWeighted(int drawn, std::size_t count, const auto& weightOf) {
    std::int64_t sum = 0;
    for (std::size_t i = 0; i < count; ++i) {
        sum += weightOf(i);
        if (drawn < sum) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

/// One of a row of percentages; -1, with a line in the log, when they leave a gap. Draws twice and uses the second.
inline int WeightedPick(const CDraws& draws, std::span<const std::int32_t> weights,
                        std::source_location where = std::source_location::current()) {
    draws();
    const int picked = FindWeighted(draws() % Percent, weights.size(), [&](std::size_t i) { return weights[i]; });
    if (picked < 0) {
        LogHr(E_FAIL, where);
    }
    return picked;
}
