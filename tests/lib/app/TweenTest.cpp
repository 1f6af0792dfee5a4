#include "app/Tween.h"

#include <gtest/gtest.h>

#include "app/SinDeg.h"
#include "app/XorShiftRand.h"

TEST(FloatTween, RunsInThreeWays) {
    struct Case {
        TweenMode mode;
        float halfway;
    };
    for (const Case row :
         {Case{TweenMode::Linear, 5}, {TweenMode::Accelerating, 2.5f}, {TweenMode::Decelerating, 7.5f}}) {
        CFloatTween tween;
        tween.Set(2, 0, 10, row.mode);
        EXPECT_TRUE(tween.Step(1));
        EXPECT_FLOAT_EQ(tween.Value(), row.halfway);
        EXPECT_FALSE(tween.StepMs(1500));
        EXPECT_EQ(tween.Value(), 10);
        EXPECT_FLOAT_EQ(tween.Previous(), row.halfway);
        EXPECT_FLOAT_EQ(tween.Overshoot(), 0.5f);
    }
}

TEST(FloatTween, EndsAtOnceWithoutTimeOrWay) {
    CFloatTween tween;
    tween.Set(0, 3, 7);
    EXPECT_EQ(tween.Value(), 7);
    EXPECT_FALSE(tween.Step(0));
    tween.Set(1, 5, 5.0000001f, TweenMode::Accelerating);
    EXPECT_FALSE(tween.IsRunning());
}

TEST(FixedLerp, CountsDown) {
    CFixedLerp lerp;
    lerp.Set(4, 0, 10);
    EXPECT_TRUE(lerp.Update(1));
    EXPECT_EQ(lerp.FixedValue(), 163840);
    EXPECT_FALSE(lerp.Update(5));
    EXPECT_EQ(lerp.FixedValue(), 10 << 16);
    lerp.Set(0, 3, 9);
    EXPECT_EQ(lerp.Value(), 9);
    lerp.Set(100, 5, 5);
    EXPECT_FALSE(lerp.IsRunning());
    lerp.Set(2, -32768, 32767);
    EXPECT_TRUE(lerp.Update(1));
    EXPECT_EQ(lerp.Value(), -1);
}

TEST(SinDeg, KnowsWholeTurns) {
    EXPECT_EQ(SinDeg(90), 1);
    EXPECT_EQ(SinDeg(270), -1);
    EXPECT_EQ(SinDeg(-90), -1);
    EXPECT_EQ(SinDeg(450), 1);
    EXPECT_EQ(SinDeg(180), 0);
    EXPECT_NEAR(SinDeg(30), 0.5, 1e-8);
    EXPECT_NEAR(SinDeg(210), -0.5, 1e-8);
}

TEST(XorShiftRand, GivesThePublishedSequence) {
    for (const std::uint32_t expected : {3701687786u, 458299110u, 2500872618u, 3633119408u}) {
        EXPECT_EQ(XorShiftRand(), expected);
    }
}
