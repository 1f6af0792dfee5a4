#include "app/DirtyArea.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <ostream>
#include <random>
#include <vector>

void PrintTo(const RECT& r, std::ostream* out) {
    *out << "(" << r.left << ", " << r.top << ", " << r.right << ", " << r.bottom << ")";
}

namespace {

CDirtyArea CleanArea(std::size_t maxRects, std::int32_t edge) {
    CDirtyArea area(maxRects);
    area.SetSize({edge, edge});
    area.Reset();
    return area;
}

struct Case {
    std::vector<RECT> added;
    std::vector<RECT> expected;
    bool whole = false;
};

}  // namespace

TEST(DirtyArea, MergesRectangles) {
    const Case cases[] = {
        {{{0, 0, 10, 10}, {5, 5, 15, 15}}, {{0, 0, 10, 5}, {0, 5, 15, 10}, {5, 10, 15, 15}}},
        {{{0, 0, 10, 10}, {10, 0, 20, 10}}, {{0, 0, 20, 10}}},
        {{{0, 0, 10, 10}, {0, 10, 10, 20}}, {{0, 0, 10, 20}}},
        {{{5, 5, 10, 10}, {0, 0, 50, 50}}, {{0, 0, 50, 50}}},
        {{{0, 0, 50, 50}, {5, 5, 10, 10}}, {{0, 0, 50, 50}}},
        {{{100, 0, 110, 10}, {-10, -10, 0, 5}, {50, 50, 50, 60}}, {}},
        {{{-5, 20, 105, 30}}, {{0, 20, 100, 30}}},
        {{{0, 0, 100, 60}, {0, 50, 100, 100}}, {}, true},
    };
    for (const Case& c : cases) {
        CDirtyArea area = CleanArea(10, 100);
        for (const RECT& rect : c.added) {
            area.AddRect(rect);
        }
        EXPECT_EQ(area.GetRects(), c.expected);
        EXPECT_EQ(area.IsWhole(), c.whole);
    }
}

TEST(DirtyArea, TooManyRectanglesMakeAllOfItDirty) {
    CDirtyArea area = CleanArea(3, 100);
    area.AddRect({0, 0, 1, 1});
    area.AddRect({10, 10, 11, 11});
    EXPECT_FALSE(area.IsWhole());
    EXPECT_EQ(area.GetBounds(), (RECT{0, 0, 11, 11}));
    area.AddRect({20, 20, 21, 21});
    EXPECT_TRUE(area.IsWhole());
    EXPECT_EQ(area.GetBounds(), (RECT{0, 0, 100, 100}));
}

// Whatever is added, in whatever order: each changed pixel is covered, and by one rectangle only.
TEST(DirtyArea, CoversEverythingOnce) {
    constexpr std::int32_t Edge = 24;
    std::mt19937 random(1);
    for (int round = 0; round < 300; ++round) {
        CDirtyArea area = CleanArea(1000, Edge);
        std::array<std::array<bool, Edge>, Edge> changed{};
        for (int i = 0; i < 8; ++i) {
            const auto x = static_cast<std::int32_t>(random() % Edge), y = static_cast<std::int32_t>(random() % Edge);
            const RECT rect{x, y, std::min<std::int32_t>(x + 1 + static_cast<std::int32_t>(random() % 9), Edge),
                            std::min<std::int32_t>(y + 1 + static_cast<std::int32_t>(random() % 9), Edge)};
            area.AddRect(rect);
            for (std::int32_t py = rect.top; py < rect.bottom; ++py) {
                for (std::int32_t px = rect.left; px < rect.right; ++px) {
                    changed[static_cast<std::size_t>(py)][static_cast<std::size_t>(px)] = true;
                }
            }
        }
        for (std::int32_t y = 0; y < Edge && !area.IsWhole(); ++y) {
            for (std::int32_t x = 0; x < Edge; ++x) {
                const auto covers = [x, y](const RECT& r) {
                    return r.left <= x && x < r.right && r.top <= y && y < r.bottom;
                };
                const auto count = std::count_if(area.GetRects().begin(), area.GetRects().end(), covers);
                ASSERT_LE(count, 1);
                ASSERT_TRUE(count == 1 || !changed[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)]);
            }
        }
    }
}
