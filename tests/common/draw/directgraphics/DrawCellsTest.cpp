#include "directgraphics/DrawCells.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

SGsNumberCells Cells() {
    SGsNumberCells cells;
    for (std::int32_t digit = 0; digit < 10; ++digit) {
        cells.digits[static_cast<std::size_t>(digit)] = {.srcX = digit * 18, .width = 18, .height = 22, .advance = 18};
    }
    cells.plus = {.srcX = 180, .width = 12, .height = 22, .advance = 12};
    cells.minus = {.srcX = 192, .width = 12, .height = 22, .advance = 12};
    cells.suffix = {.srcX = 204, .width = 20, .height = 22, .advance = 20};
    cells.suffixHang = 20;
    return cells;
}

std::vector<float> LeftEdges(const CGsSprite& sprite) {
    std::vector<float> edges;
    for (const auto& quad : sprite.GetQuads()) {
        edges.push_back(quad[0].x + 0.5f);
    }
    return edges;
}

}  // namespace

TEST(DrawCells, SetsNumbersInARow) {
    struct Case {
        std::int64_t value;
        std::uint32_t flags;
        std::int32_t x;
        std::vector<float> expected;
    };
    const Case cases[] = {
        {-1234, GsNumberLeft, 100, {100, 112, 130, 148, 166}},
        {1234, GsNumberRight, 300, {229, 247, 265, 283}},
        {1234, GsNumberRight | GsNumberSuffix | GsNumberSuffixHangs, 300, {229, 247, 265, 283, 301}},
        {0, GsNumberRight | GsNumberPlus | GsNumberNoPlusZero, 300, {283}},
        {5, GsNumberCentre | GsNumberPlus, 300, {285, 297}},
    };
    const SGsNumberCells cells = Cells();
    for (const Case& row : cases) {
        CGsSprite sprite;
        sprite.Allocate(30);
        EXPECT_EQ(GsSpriteDrawNumber(sprite, row.x, 0, White, 255, cells, row.flags, row.value), S_OK);
        EXPECT_EQ(LeftEdges(sprite), row.expected) << row.value;
    }
    CGsSprite sprite;
    sprite.Allocate(20);
    GsSpriteDrawNumber(sprite, 0, 0, White, 255, cells, 0, std::numeric_limits<std::int64_t>::min());
    EXPECT_EQ(sprite.GetCount(), 20u);
    EXPECT_EQ(GsSpriteDrawNumber(sprite, 0, 0, White, 255, cells, 0, 1), E_NO_MORE_ITEMS);
}

TEST(DrawCells, StretchesRowsAndFrames) {
    const SGsImageCell cell{.width = 5, .height = 10};
    CGsSprite sprite;
    sprite.Allocate(10);
    GsSpriteDrawCellRow(sprite, 10, 0, 255, std::vector<SGsCellRowItem>{{&cell, -1}, {&cell, 251}, {&cell, 3}});
    EXPECT_EQ(LeftEdges(sprite), (std::vector<float>{10, 15, 266}));

    sprite.Clear();
    const SGsFrameSlices slices{{.width = 8, .height = 6}, {.width = 4, .height = 6}, {.width = 10, .height = 7}};
    GsSpriteDrawHFrame(sprite, 50, 0, 100, White, 255, slices);
    EXPECT_EQ(LeftEdges(sprite), (std::vector<float>{50, 58, 140}));
    EXPECT_EQ(sprite.GetQuads()[1][4].x, 139.5f);
    sprite.Clear();
    GsSpriteDrawVFrame(sprite, 0, 50, 100, White, 255, slices);
    EXPECT_EQ(sprite.GetQuads()[1][4].y, 142.5f);
}
