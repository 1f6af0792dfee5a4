#include "Frame.h"

#include <gtest/gtest.h>

TEST(Frame, SleepsToItsInterval) {
    struct Case {
        const char* what;
        SPacing pacing;
        std::uint32_t spent;
        std::uint32_t sleep;
    };
    const Case cases[] = {
        {"the rest of the interval", {.interval = 66}, 10, 56},
        {"never less than the other threads need", {.interval = 66}, 64, 4},
        {"a late frame", {.interval = 16}, 50, 4},
        {"skipping", {.interval = 66, .hurry = true}, 10, 4},
        {"the screen sets the pace", {.interval = 66, .verticalSync = true}, 0, 4},
        {"loading slows fast frames", {.interval = 1, .loading = true}, 3, 30},
        {"and skipping", {.interval = 16, .hurry = true, .loading = true}, 3, 30},
        {"a part with an interval of its own", {.interval = 66, .fixedInterval = 16}, 6, 10},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(FrameSleep(c.pacing, c.spent), c.sleep) << c.what;
    }
}
