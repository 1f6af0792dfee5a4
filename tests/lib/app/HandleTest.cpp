#include "app/Handle.h"

#include <gtest/gtest.h>

TEST(Handle, OldHandleNeverPassesForANewOne) {
    CHandleList list;
    ASSERT_TRUE(list.Create(2));
    const std::uint32_t first = list.Alloc();
    EXPECT_TRUE(list.Free(first));
    EXPECT_FALSE(list.Free(first));

    const std::uint32_t second = list.Alloc();  // the other slot: a freed one rests
    const std::uint32_t third = list.Alloc();   // the first slot again
    EXPECT_EQ(third & 0xFFF, first & 0xFFF);
    EXPECT_NE(third, first);
    EXPECT_EQ(list.Alloc(), CHandleList::Invalid);
    EXPECT_FALSE(list.Free(first));
    EXPECT_TRUE(list.Free(second));
    EXPECT_TRUE(list.Free(third));
}

TEST(Handle, KeepsToItsLimits) {
    CHandleList list;
    EXPECT_EQ(list.Alloc(), CHandleList::Invalid);
    EXPECT_FALSE(list.Create(0));
    EXPECT_FALSE(list.Create(4096));
    EXPECT_TRUE(list.Create(4095));
    EXPECT_FALSE(list.Free(0));
    EXPECT_FALSE(list.Free(CHandleList::Invalid));
}
