#include "app/NameMap.h"

#include <gtest/gtest.h>

TEST(NameMap, SortsByUnitsAndKeepsEqualNamesInOrder) {
    int first = 1, second = 2, third = 3, fourth = 4;
    CNameMap<int> map;
    EXPECT_EQ(map.GetAt(0), nullptr);
    map.Add(u"AB", &first);
    map.Add(u"a", &second);
    map.Add(u"Z", &third);
    map.Add(u"AB", &fourth);
    map.Add(u"ABC", &second);
    EXPECT_EQ(map.ToArray(), (std::vector<int*>{&first, &fourth, &second, &third, &second}));
    EXPECT_EQ(map.GetAt(5), nullptr);

    EXPECT_EQ(map.FindFirst(u"AB"), &first);
    EXPECT_EQ(map.FindNext(), &fourth);
    EXPECT_EQ(map.FindNext(), nullptr);
    EXPECT_EQ(map.FindFirst(u"A"), nullptr);
    EXPECT_EQ(map.FindNext(), nullptr);

    map.Add(u"AB", &third);
    EXPECT_EQ(map.GetCurrent(), &first) << "the first entry of the added name";
    EXPECT_EQ(map.GetNext(), &fourth);
}

TEST(NameMap, RemovingLeavesCursorAndRangeUsable) {
    int one = 1, two = 2, three = 3;
    CNameMap<int> map;
    map.Add(u"a", &one);
    map.Add(u"a", &two);
    map.Add(u"b", &three);
    EXPECT_EQ(map.FindFirst(u"a"), &one);
    EXPECT_EQ(map.RemoveCurrent(), &two);
    EXPECT_EQ(map.RemoveCurrent(), &three);
    EXPECT_EQ(map.FindNext(), nullptr);
    EXPECT_EQ(map.Find(u"b"), &three);
    EXPECT_EQ(map.RemoveCurrent(), nullptr);
    EXPECT_EQ(map.RemoveCurrent(), nullptr);

    map.Add(u"a", &one);
    map.FindFirst(u"a");
    map.RemoveAll();
    EXPECT_EQ(map.FindNext(), nullptr);
    EXPECT_EQ(map.GetNext(), nullptr);
}

TEST(IntMap, SortsByNumber) {
    int low = 1, high = 2;
    CIntMap<int> map;
    map.Add(7, &high);
    map.Add(-7, &low);
    EXPECT_EQ(map.GetAt(0), &low);
    EXPECT_EQ(map.GetNext(), &high);
    EXPECT_EQ(map.Find(0), nullptr);
}
