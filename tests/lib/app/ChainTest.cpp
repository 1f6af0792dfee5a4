#include "app/Chain.h"

#include <gtest/gtest.h>

#include <string>

namespace {

struct Item {
    explicit Item(std::uint32_t key, char itemName) : name(itemName) { node.SetKey(key); }
    char name;
    CChain<Item> node{this};
};

std::string Order(const CChain<Item>& head) {
    std::string names;
    for (const CChain<Item>* node = head.Next(); node != &head; node = node->Next()) {
        names += node->GetOwner()->name;
    }
    return names;
}

}  // namespace

TEST(Chain, OrdersByKeyAndKeepsEqualKeysInTheirOrder) {
    CChain<Item> head;
    Item a(5, 'a'), b(3, 'b'), c(5, 'c'), d(1, 'd');
    for (Item* item : {&a, &b, &c, &d}) {
        head.InsertByKey(item->node);
    }
    EXPECT_EQ(Order(head), "dbac");

    a.node.SetKey(9);
    head.InsertByKey(a.node);
    EXPECT_EQ(Order(head), "dbca");

    d.node.Relink(c.node, false);
    d.node.Relink(d.node, true);
    EXPECT_EQ(Order(head), "dcba");
}

TEST(Chain, HeadWithAGreaterKeySendsNodesToTheEnd) {
    CChain<Item> head;
    head.SetKey(100);
    Item a(5, 'a'), b(3, 'b');
    head.InsertByKey(a.node);
    head.InsertByKey(b.node);
    EXPECT_EQ(Order(head), "ab");
}

TEST(Chain, DestroyedNodeLeavesItsRing) {
    CChain<Item> head;
    Item a(1, 'a');
    {
        Item b(0, 'b');
        head.InsertByKey(a.node);
        head.InsertByKey(b.node);
    }
    EXPECT_EQ(Order(head), "a");
}
