#include "savecontrol/SmallPicture.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

/// A screen whose columns alternate between black and white.
SmallPicture Stripes() {
    SmallPicture picture{800, 600, std::vector<std::uint32_t>(800 * 600)};
    for (std::size_t index = 0; index < picture.pixels.size(); ++index) {
        picture.pixels[index] = index % 2 == 0 ? 0xFF000000 : 0xFFFFFFFF;
    }
    return picture;
}

}  // namespace

TEST(SmallPicture, APixelIsTheAverageOfItsSquare) {
    const SmallPicture small = Stripes().ShrinkTo(400, 300).ShrinkTo(100, 75);
    EXPECT_EQ(small.pixels, std::vector<std::uint32_t>(100 * 75, 0xFF7F7F7F));
    EXPECT_EQ(SmallPicture({4, 4, std::vector<std::uint32_t>(16, 0xFFFFFFFF)}).ShrinkTo(8, 8).pixels[7], 0xFF000000u)
        << "what the picture doesn't fill stays black";
}

TEST(SmallPicture, OnlyTheCirclesBecomeMosaic) {
    SmallPicture picture = Stripes();
    MosaicShape circle;
    circle.a = 800, circle.b = 600, circle.c = 80;
    MosaicShape corner{.type = MosaicShape::Type::Cornered, .a = 0, .b = 0, .c = 100, .d = 100};
    const std::array shapes{circle, corner};
    picture.PixelateAreas(shapes, 2, 10);
    const auto at = [&](int x, int y) { return picture.pixels[std::size_t(y) * 800 + x]; };
    EXPECT_EQ(at(400, 300), 0xFF7F7F7Fu);
    EXPECT_EQ(at(400, 338), 0xFF7F7F7Fu);
    EXPECT_EQ(at(400, 342), 0xFF000000u);
    EXPECT_EQ(at(11, 11), 0xFFFFFFFFu);
}

TEST(SmallPicture, CirclesAreClippedWhateverTheirSize) {
    std::vector<std::uint8_t> plane(20 * 20);
    FillCircleSpans(plane, 20, 100, 100, 5, 1);
    EXPECT_EQ(std::ranges::count(plane, 1), 0);
    FillCircleSpans(plane, 20, 0, 0, 0x7FFFFFFF, 1);
    EXPECT_EQ(std::ranges::count(plane, 1), 400);
}
