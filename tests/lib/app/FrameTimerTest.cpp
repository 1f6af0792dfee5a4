#include "app/FrameTimer.h"

#include <gtest/gtest.h>

#include "threads/Clock.h"

namespace {

TEST(FrameTimer, AFrameLastsAsLongAsThePreviousOneTook) {
    Clock::StartStepping();
    CFrameTimer timer;
    struct Case {
        const char* what;
        std::uint32_t pauseBefore, duration;
        bool skip;
        std::uint32_t elapsed, raw;
    };
    const Case cases[] = {
        {"the first has no predecessor", 0, 16, false, 0, 0},
        {"the usual", 0, 250, false, 16, 16},
        {"a long one is cut", 0, 33, false, 100, 250},
        {"a pause between frames is no time", 9000, 20, true, 33, 33},
        {"after an announced stall", 0, 0, false, 0, 20},
        {"an instant frame", 0, 10, false, 0, 0},
    };
    for (const Case& c : cases) {
        Clock::Advance(c.pauseBefore);
        timer.Update();
        EXPECT_EQ(timer.GetElapsed(), c.elapsed) << c.what;
        EXPECT_EQ(timer.GetRawElapsed(), c.raw) << c.what;
        Clock::Advance(c.duration);
        if (c.skip) {
            timer.Skip();
        }
        timer.EndFrame();
    }
    EXPECT_EQ(timer.GetTotalRaw(), 16u + 250 + 33 + 20);
    Clock::StopStepping();
}

}  // namespace
