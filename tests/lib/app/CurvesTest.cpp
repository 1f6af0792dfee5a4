#include <gtest/gtest.h>

#include "app/Curves.h"

TEST(Curves, PassThroughTheirPoints) {
    const SSplineSegment line{1, 1, 1, 0, 10, 20, 30};
    EXPECT_FLOAT_EQ(SplineInterpolate(line, 0), 10);
    EXPECT_FLOAT_EQ(SplineInterpolate(line, 0.25f), 12.5f);
    EXPECT_FLOAT_EQ(SplineInterpolate(line, 1), 20);
    const SSplineSegment uneven{3, 1, 1, 0, 0, 8, 8};
    EXPECT_FLOAT_EQ(SplineInterpolate(uneven, 0.5f), 4 + 0.125f * 2 - 0.125f * 4);
    EXPECT_NEAR(SineEaseInOut(0.25f), 0.1464, 0.0001);
    EXPECT_NEAR(CosineWave(0.25), 0.5, 1e-9);
    EXPECT_NEAR(CosineWave(3), 1, 1e-9);
}
