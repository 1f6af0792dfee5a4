#include <gtest/gtest.h>

#include "menu/MenuGrid.h"

TEST(MenuGrid, WrapsWithinTheItems) {
    struct Case {
        GridStep step;
        int count, columns, index, expected;
        bool wrapped;
    };
    const Case cases[] = {
        {GridStep::Left, 7, 3, 6, 6, true},  {GridStep::Right, 7, 3, 5, 3, true}, {GridStep::Right, 7, 3, 3, 4, false},
        {GridStep::Down, 7, 3, 4, 1, true},  {GridStep::Up, 7, 3, 1, 4, true},    {GridStep::Up, 7, 3, 0, 6, true},
        {GridStep::Up, 7, 3, 6, 3, false},   {GridStep::Right, 6, 3, 5, 3, true}, {GridStep::Down, 10, 5, 7, 2, true},
        {GridStep::Left, 7, 3, 1, 0, false}, {GridStep::Down, 7, 3, 0, 3, false},
    };
    for (const Case& row : cases) {
        bool wrapped = !row.wrapped;
        EXPECT_EQ(GridMove(row.step, row.count, row.columns, row.index, &wrapped), row.expected) << row.index;
        EXPECT_EQ(wrapped, row.wrapped) << row.index;
    }
}
