#include <gtest/gtest.h>

#include "app/PlayTime.h"

TEST(PlayTime, ShowsAtMost999Hours) {
    SPlayTime time = SplitPlayTime(3'723'004);
    EXPECT_EQ(std::tie(time.hours, time.minutes, time.seconds, time.milliseconds), std::tuple(1, 2, 3, 4));
    time = SplitPlayTime(3'599'999'999);
    EXPECT_EQ(std::tie(time.hours, time.minutes, time.seconds, time.milliseconds), std::tuple(999, 0, 0, 0));
}
