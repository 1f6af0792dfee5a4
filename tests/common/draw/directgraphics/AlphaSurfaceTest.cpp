#include "directgraphics/AlphaSurface.h"

#include <gtest/gtest.h>

TEST(AlphaSurface, RoundsRowsAndCanStandOnItsHead) {
    CAlphaSurface plane;
    ASSERT_TRUE(plane.Create(13, 5, 4, false));
    EXPECT_EQ(plane.GetPitch(), 16);
    const std::uint8_t* first = plane.GetRow0();
    ASSERT_TRUE(plane.Create(13, 5, 4, true));
    EXPECT_EQ(plane.GetPitch(), -16);
    EXPECT_NE(first, nullptr);

    // Row 4 is the first in memory: filling must reach it and leave the gap behind it.
    std::uint8_t* lastRow = plane.GetRow0() + 4 * plane.GetPitch();
    lastRow[13] = 7;
    EXPECT_TRUE(plane.Fill(9));
    EXPECT_EQ(lastRow[12], 9);
    EXPECT_EQ(lastRow[13], 7);
    EXPECT_TRUE(plane.Clear());
    EXPECT_EQ(lastRow[13], 0);
}

TEST(AlphaSurface, RefusesWhatItCannotHoldAndKeepsTheOldPlane) {
    CAlphaSurface plane;
    EXPECT_FALSE(plane.Fill(1));
    EXPECT_EQ(plane.GetRow0(), nullptr);
    ASSERT_TRUE(plane.Create(4, 4));
    EXPECT_FALSE(plane.Create(4, 4, 6));
    EXPECT_FALSE(plane.Create(0, 4));
    EXPECT_FALSE(plane.Create(0x10000, 0x10000));
    EXPECT_EQ(plane.GetWidth(), 4u);
    plane.Free();
    EXPECT_EQ(plane.GetRow0(), nullptr);
}
