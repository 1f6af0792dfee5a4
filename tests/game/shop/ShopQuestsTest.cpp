#include "ShopQuests.h"

#include "../dungeon/DungeonFixture.h"
#include "ShopSaveData.h"

TEST_F(DungeonFixture, QuestsAreReportedWithTheirDeliveries) {
    Put<SItemData>("dc/items.bin", {{.name = u"Herb", .bagStackLimit = 99}, {.name = u"Cake", .bagStackLimit = 99}});
    ASSERT_EQ(TheGameTables().items.Load({u"items.bin"}), S_OK);
    SQuestData quest{.deliveries = {{{u"Herb", 5}}}, .reward = 250};
    quest.rewardItems = {{{u"Cake", 1000}, {u"Herb", 0}}};
    TheQuestTables().quests = {quest, {}, {}, {}};
    for (std::int32_t number = 1; number <= 4; ++number) {
        ASSERT_EQ(DungeonRecord().QuestOpen(number), S_OK);
    }
    std::int32_t& money = CurrentGameState().Find(ShopSavePart)->money;
    money = 0;

    for (std::int32_t number = 1; number <= 3; ++number) {
        ASSERT_TRUE(CanTakeQuest());
        ASSERT_EQ(TakeQuest(number), S_OK);
    }
    EXPECT_FALSE(CanTakeQuest());
    EXPECT_EQ(ListShopQuests().size(), 4u);

    CItemInfo* herbs = nullptr;
    ASSERT_EQ(GetItemInfoCtrl().AddItemByName(u"Herb", false, 5, &herbs, BagContainer), S_OK);
    EXPECT_TRUE(ListShopQuests()[0].isDone);
    herbs->SubCount(1);
    SQuestReward reward;
    EXPECT_FALSE(ListShopQuests()[0].isDone);
    EXPECT_EQ(ReportQuest(0, reward), E_FAIL) << "one was sold since";
    EXPECT_EQ(money, 0);

    herbs->AddCount(1);
    ASSERT_EQ(ReportQuest(0, reward), S_OK);
    EXPECT_EQ(money, 250);
    EXPECT_EQ(reward.names, std::vector<std::u16string>{u"Cake"});
    EXPECT_EQ(DungeonGetBagItemCount(u"Herb"), 0);
    EXPECT_EQ(ListShopQuests().size(), 3u);
    GiveUpQuest(1);
    EXPECT_TRUE(CanTakeQuest());
}

TEST_F(DungeonFixture, ARewardThatTheBagHasNoRoomForLiesInTheStorage) {
    Put<SItemData>("dc/items.bin", {{.name = u"Cake", .bagStackLimit = 1},
                                    {.name = u"Key", .bagStackLimit = 1, .rules = ItemDefineFlag::OnlyOne}});
    ASSERT_EQ(TheGameTables().items.Load({u"items.bin"}), S_OK);
    TheQuestTables().quests = {{.rewardItems = {{{u"Cake", 1000}, {u"Key", 1000}}}}};
    ASSERT_EQ(DungeonRecord().QuestOpen(1), S_OK);
    ASSERT_EQ(TakeQuest(1), S_OK);
    DungeonSetQuestCompleted(true);
    for (const char16_t* const item : {u"Cake", u"Key"}) {
        ASSERT_EQ(GetItemInfoCtrl().AddItemByName(item, false, 1, nullptr, BagContainer), S_OK);
    }
    SQuestReward reward;
    ASSERT_EQ(ReportQuest(0, reward), S_OK);
    EXPECT_NE(GetItemInfoCtrl().Find(StorageContainer, u"Cake"), nullptr);
    EXPECT_EQ(GetItemInfoCtrl().Find(StorageContainer, u"Key"), nullptr) << "there is only one";
}
