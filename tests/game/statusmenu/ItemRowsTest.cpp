// What the item page lists, in what order, and what the player may do with it.
#include "ItemRows.h"

#include "../SkillFixture.h"
#include "DataChar.h"

namespace {

class ItemRows : public SkillFixture {
protected:
    void SetUp() override {
        SkillFixture::SetUp();
        JoinDataCharSaveParts();
    }
    void TearDown() override {
        GetItemInfoCtrl().Reset();
        SkillFixture::TearDown();
    }

    CItemInfo& Add(std::u16string_view name, std::int32_t kind, std::int16_t id, std::int32_t rules = 0) {
        CItemInfo* item = nullptr;
        EXPECT_EQ(GetItemInfoCtrl().AddUniqueItemByName(name, false, &item, BagContainer), S_OK);
        item->data.kind = kind;
        item->data.id = id;
        item->data.rules = rules;
        return *item;
    }
    std::vector<int> List(ItemTab tab, const CNewAcquisitionItemList& newItems = {}) {
        std::vector<int> ids;
        for (const SItemRow& row : ListItemRows(GetItemInfoCtrl(), BagContainer, tab, newItems)) {
            ids.push_back(row.item->data.id);
        }
        return ids;
    }

    const SUnjudgeName m_bundle{.name = u"Bundle"};
};

}  // namespace

TEST_F(ItemRows, TabsAndTheirOrder) {
    using Ids = std::vector<int>;
    constexpr std::int32_t Key = ItemDefineFlag::KeyItem;
    Add(u"Sword", 7, 1);
    Add(u"Sword", 4, 2);
    Add(u"Sword", 3, 4);
    Add(u"Sword", 0, 3);
    Add(u"Sword", 0, 5, Key);
    for (const auto& [id, rules] : {std::pair{6, 0}, {7, Key}}) {
        CItemInfo& unknown = Add(u"Sword", 5, static_cast<std::int16_t>(id), rules);
        unknown.unjudgeName = &m_bundle;
        unknown.SetUnidentified(true);
    }
    CItemInfo& enchanted = Add(u"Sword", 6, 2);
    enchanted.SetEnchant(0, 0x01000001);
    const CItemInfo& first = Add(u"Sword", 6, 9);
    Add(u"Sword", 6, 8).count = 0;

    EXPECT_EQ(List(ItemTab::All), (Ids{3, 4, 2, 2, 9, 1, 6, 7, 5}));
    EXPECT_EQ(List(ItemTab::Used), (Ids{3, 4}));
    EXPECT_EQ(List(ItemTab::Equipment), (Ids{2, 2, 9}));
    EXPECT_EQ(List(ItemTab::Material), (Ids{1}));
    EXPECT_EQ(List(ItemTab::Unidentified), (Ids{6}));
    EXPECT_EQ(List(ItemTab::Key), (Ids{7, 5})) << "unidentified ones first";
    EXPECT_EQ(List(ItemTab::Equipment, {&first}), (Ids{9, 2, 2}));
    EXPECT_EQ(ListItemRows(GetItemInfoCtrl(), BagContainer, ItemTab::Equipment, {})[1].item.get(), &enchanted);
}

TEST_F(ItemRows, WhatThePlayerMayDo) {
    using namespace StatusMenuFlag;
    constexpr std::uint32_t Battle = 1, Dungeon = 2, Story = 4;
    constexpr std::int32_t Key = ItemDefineFlag::KeyItem;
    const SItemCommands discard{.canDiscard = true}, use{.canUse = true, .canDiscard = true},
        ask{.canUse = true, .canDiscard = true, .isOpenerAsked = true};
    const struct {
        const char* name;
        std::uint32_t flags, mode;
        std::int32_t kind, usableIn, rules;
        int count;
        SItemCommands commands;
    } cases[] = {
        {"potion", MayHandleItems, Story, 0, 7, 0, 3, use},
        {"potion that also works in battles, in the dungeon", MayHandleItems, Dungeon, 1, 7, 0, 3, use},
        {"potion in a battle", MayHandleItems, Battle, 0, 7, 0, 3, {.canUse = true, .isOpenerAsked = true}},
        {"only for the dungeon", MayHandleItems, Story, 0, 2, 0, 3, discard},
        {"the opener's item", MayHandleItems, Dungeon, 3, 2, 0, 3, ask},
        {"the opener's item elsewhere", MayHandleItems, Story, 3, 2, 0, 3, discard},
        {"cloak", MayHandleItems, Story, 4, 7, 0, 1, discard},
        {"key item", MayHandleItems, Story, 3, 0, Key, 1, {}},
        {"all copies are worn", MayHandleItems, Story, 4, 0, 0, 0, {.areDim = true}},
        {"nothing may be done", 0, Story, 0, 4, 0, 3, {.canUse = true, .canDiscard = true, .areDim = true}},
        {"storage", MayHandleItems | StoragePage, Story, 0, 4, 0, 3, {.canMove = true, .canDiscard = true}},
        {"key item in the storage", MayHandleItems | StoragePage, Story, 0, 4, Key, 3, {}},
        {"too much", Overflow | ItemPage, Story, 0, 4, 0, 3, discard},
    };
    for (const auto& test : cases) {
        CItemInfo item;
        item.data.kind = test.kind;
        item.data.usableIn = test.usableIn;
        item.data.rules = test.rules;
        item.count = static_cast<std::int16_t>(test.count);
        EXPECT_EQ(GetItemCommands(item, test.flags, test.mode), test.commands) << test.name;
    }
}
