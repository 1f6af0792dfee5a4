#include "softcompositor/PixelMath.h"

#include <gtest/gtest.h>

#include <string_view>

#include "softcompositor/SoftBlendMode.h"

TEST(PixelMath, MaskToShiftPlacesAChannel) {
    struct Case {
        std::uint32_t mask;
        std::uint32_t bytesPerPixel;
        SMaskShift expected;
    };
    const Case cases[] = {
        {0xF800, 2, {3, 11, 5}},     {0x07E0, 2, {2, 5, 6}},      {0x001F, 2, {3, 0, 5}},  {0, 2, {0, 0, 242}},
        {0x00FF0000, 4, {0, 16, 8}}, {0xFF000000, 4, {0, 24, 8}}, {0x8000, 2, {7, 15, 1}}, {0x3FF00000, 4, {0, 0, 10}},
    };
    for (const Case& row : cases) {
        EXPECT_EQ(MaskToShift(row.mask, row.bytesPerPixel), row.expected) << std::hex << row.mask;
    }
}

TEST(PixelMath, ClippingTellsHowFarEachSideMoved) {
    const RECT screen{0, 0, 800, 600};
    RECT offsets;
    RECT rect{-10, 590, 50, 610};
    EXPECT_TRUE(RectClipOffsets(&offsets, screen, rect));
    EXPECT_EQ(offsets, (RECT{10, 0, 0, -10}));
    EXPECT_EQ(rect, (RECT{0, 590, 50, 600}));

    rect = {900, 0, 950, 10};
    EXPECT_FALSE(RectClipOffsets(nullptr, screen, rect));
    EXPECT_EQ(rect, (RECT{900, 0, 800, 10}));

    EXPECT_EQ(RectUnion({0, 0, 10, 10}, {5, 5, 20, 8}), (RECT{0, 0, 20, 10}));
}

TEST(SoftBlendMode, HasNamesForAllButTheLast) {
    EXPECT_EQ(BlendModeName(6), std::u16string_view(u"dissolve"));
    EXPECT_EQ(BlendModeName(19), std::u16string_view(u"Exclusion"));
    EXPECT_EQ(BlendModeName(20), std::u16string_view(u"unknown"));
}
