#include "DungeonQuests.h"

#include "DungeonAreas.h"
#include "DungeonFixture.h"
#include "savecontrol/LocalSave.h"

namespace {

class DungeonQuests : public DungeonFixture {
protected:
    void SetUp() override {
        DungeonFixture::SetUp();
        Put<SItemData>("dc/items.bin", {{.name = u"Herb", .bagStackLimit = 99}, {.name = u"Cap", .bagStackLimit = 1}});
        ASSERT_EQ(TheGameTables().items.Load({u"items.bin"}), S_OK);
        SQuestData hunt{.targets = {{{u"Rat", 2}}}, .deliveries = {{{u"Herb", 5}}}};
        SQuestData again = hunt;
        again.isRepeatable = 1;
        again.keepsDeliveries = 1;
        TheQuestTables().quests = {hunt, again, {}, {}};
    }

    CItemInfo& AddHerbs(int count, std::int32_t container) {
        CItemInfo* herbs = nullptr;
        EXPECT_EQ(GetItemInfoCtrl().AddItemByName(u"Herb", false, count, &herbs, container), S_OK);
        return *herbs;
    }
    static void Beat(int rats) {
        for (int i = 0; i < rats; ++i) {
            GetCharInfoList().AddDefeatCount(u"Rat");
        }
    }
};

}  // namespace

TEST_F(DungeonQuests, GoFromOpenToReported) {
    CDungeonSaveData& record = DungeonRecord();
    EXPECT_FALSE(record.QuestOpenCheck(1));
    EXPECT_EQ(record.QuestOpen(1), S_OK);
    EXPECT_TRUE(record.QuestOpenCheck(1) && record.QuestOpenNewCheck(1));
    record.QuestNotNew(1);
    EXPECT_FALSE(record.QuestOpenNewCheck(1));

    Beat(9);
    ASSERT_EQ(DungeonQuestAccept(1), S_OK);
    EXPECT_EQ(DungeonGetDefeatCount(u"Rat"), 0) << "counted anew";
    EXPECT_EQ(Value(u"nDungeonQuestNo_01"), 1);
    EXPECT_EQ(Value(u"nDungeonQuestProgress_01"), 1);
    EXPECT_FALSE(DungeonQuestConditionCheck(1));
    Beat(2);
    AddHerbs(4, BagContainer);
    EXPECT_FALSE(DungeonQuestConditionCheck(1));
    AddHerbs(2, BagContainer);
    EXPECT_TRUE(DungeonQuestConditionCheck(1));

    EXPECT_EQ(DungeonQuestReport(0), S_OK);
    EXPECT_EQ(record.activeQuests[0].quest, 1) << "not completed yet";
    DungeonSetQuestCompleted(true);
    EXPECT_TRUE(DungeonAnyQuestCompleted());
    EXPECT_EQ(DungeonQuestReport(0), S_OK);
    EXPECT_EQ(record.activeQuests[0].quest, 0);
    EXPECT_EQ(Value(u"nDungeonQuestNo_01"), 0);
    EXPECT_EQ(DungeonGetBagItemCount(u"Herb"), 1);
    EXPECT_TRUE(record.QuestClearCheck(1));
    EXPECT_FALSE(record.QuestOpenCheck(1));
    EXPECT_EQ(record.QuestOpen(1), S_OK);
    EXPECT_FALSE(record.QuestOpenNewCheck(1));
}

TEST_F(DungeonQuests, RepeatableOnesStayOpen) {
    CDungeonSaveData& record = DungeonRecord();
    EXPECT_EQ(DungeonQuestClear(2), S_FALSE) << "closed";
    record.QuestOpen(2);
    EXPECT_EQ(DungeonQuestClear(2), S_OK);
    EXPECT_EQ(DungeonQuestClear(2), S_OK);
    EXPECT_TRUE(record.QuestOpenCheck(2) && record.QuestClearCheck(2));
    ASSERT_EQ(DungeonQuestAccept(2), S_OK);
    AddHerbs(5, BagContainer);
    EXPECT_EQ(DungeonQuestCancel(0), S_OK);
    EXPECT_EQ(DungeonGetBagItemCount(u"Herb"), 5) << "the party keeps them";
}

TEST_F(DungeonQuests, GoodsOrVictoriesAreEnoughUnlessThereIsADeedAsWell) {
    const SQuestData goods{.deliveries = {{{u"Herb", 5}}}};
    SQuestData deed = goods;
    deed.hasDeed = 1;
    TheQuestTables().quests = {goods, deed, {.targets = {{{u"Rat", 2}}}}};
    for (const std::int32_t quest : {1, 2, 3}) {
        DungeonQuestAccept(quest);
    }
    const auto& active = DungeonRecord().activeQuests;
    EXPECT_FALSE(DungeonIsQuestDone(active[0]));
    AddHerbs(5, BagContainer);
    EXPECT_TRUE(DungeonIsQuestDone(active[0]));
    EXPECT_FALSE(DungeonIsQuestDone(active[1]));
    Value(u"nDungeonQuestIndex") = 1;
    DungeonSetQuestCompleted(true);
    EXPECT_TRUE(DungeonIsQuestDone(active[1]));
    EXPECT_FALSE(DungeonIsQuestDone(active[2]));
    Beat(2);
    EXPECT_TRUE(DungeonIsQuestDone(active[2]));
}

TEST_F(DungeonQuests, ThreeCanBeActive) {
    for (const std::int32_t quest : {1, 3, 4}) {
        EXPECT_EQ(DungeonQuestAccept(quest), S_OK);
    }
    EXPECT_EQ(DungeonActiveQuestClear(0), S_OK);
    EXPECT_EQ(DungeonQuestAccept(4), S_OK);
    EXPECT_EQ(DungeonRecord().activeQuests[0].quest, 0) << "it has a slot already";
    EXPECT_EQ(DungeonQuestAccept(93), S_OK) << "without a row";
    Beat(3);
    EXPECT_EQ(DungeonQuestAccept(1), S_FALSE);
    EXPECT_EQ(DungeonGetDefeatCount(u"Rat"), 0);
    EXPECT_EQ(DungeonQuestAccept(0), S_FALSE);
    EXPECT_EQ(DungeonQuestAccept(94), S_FALSE);
    EXPECT_EQ(DungeonQuestReport(3), S_FALSE);
    EXPECT_EQ(DungeonQuestCancel(-1), S_FALSE);
}

TEST_F(DungeonQuests, DeliveriesComeFromTheFirstStackAlone) {
    DungeonQuestAccept(1);
    AddHerbs(3, StorageContainer);
    AddHerbs(5, BagContainer);
    EXPECT_EQ(DungeonQuestCancel(0), S_OK);
    EXPECT_EQ(GetItemInfoCtrl().Find(StorageContainer, u"Herb"), nullptr);
    EXPECT_EQ(DungeonGetBagItemCount(u"Herb"), 5);
}

TEST_F(DungeonQuests, AWornPieceStaysAndOthersAreDelivered) {
    TheQuestTables().quests = {{.deliveries = {{{u"Cap", 2}}}}};
    CItemInfoCtrl& items = GetItemInfoCtrl();
    CItemInfo* worn = nullptr;
    ASSERT_EQ(items.AddUniqueItemByName(u"Cap", false, &worn, BagContainer), S_OK);
    worn->SubCount(1);
    worn->AddEquippedCount(1);
    ASSERT_EQ(items.AddUniqueItemByName(u"Cap", false, nullptr, BagContainer), S_OK);
    EXPECT_FALSE(DungeonQuestConditionCheck(1));
    ASSERT_EQ(items.AddUniqueItemByName(u"Cap", false, nullptr, BagContainer), S_OK);
    EXPECT_TRUE(DungeonQuestConditionCheck(1));
    DungeonQuestAccept(1);
    EXPECT_EQ(DungeonQuestCancel(0), S_OK);
    EXPECT_EQ(items.Find(BagContainer, u"Cap"), worn);
    EXPECT_EQ(items.Stacks(BagContainer).GetCount(), 1u);
}

TEST_F(DungeonQuests, DefeatCountsComeBackOnce) {
    DungeonQuestAccept(1);
    DungeonQuestAccept(2);
    Beat(4);
    DungeonQuestStoreDefeatCounts();
    GetCharInfoList().RemoveDefeatCount(u"Rat");
    DungeonRecord().activeQuests[1].defeats[0] = 2'000'000'000;
    DungeonRecord().activeQuests[2].quest = 77;  // no such row
    DungeonQuestRestoreDefeatCounts();
    DungeonQuestRestoreDefeatCounts();
    EXPECT_EQ(DungeonGetDefeatCount(u"Rat"), 2'000'000'000);
}

TEST_F(DungeonQuests, ACountThatBeganAnewStaysSo) {
    DungeonQuestAccept(1);
    Beat(2);
    DungeonQuestStoreDefeatCounts();
    DungeonQuestAccept(2);  // it wants rats, too
    DungeonQuestStoreDefeatCounts();
    DungeonQuestRestoreDefeatCounts();
    EXPECT_EQ(DungeonGetDefeatCount(u"Rat"), 0);
}

TEST_F(DungeonQuests, AreasOpenAsTheStoryGoesOn) {
    const struct {
        std::uint32_t difficulty;
        std::int32_t progress, place, limit;
    } cases[] = {
        {0, 0, 1, 0}, {0, -5, 2, 0}, {0, 6, 3, 2},  {1, 3, 3, 4},  {2, 6, 1, 9},
        {3, 6, 1, 9}, {0, 8, 1, 3},  {0, 9, 1, 12}, {0, 0, 4, 12}, {0, 0, 5, -1},
    };
    for (const auto& row : cases) {
        LocalSaveSetDifficulty(row.difficulty);
        for (const char16_t* const name : {u"gcnDgnAreaOpen_N_Cp", u"gcnDgnAreaOpen_H_Cp", u"gcnDgnAreaOpen_SH_Cp"}) {
            Value(name) = row.progress;
        }
        EXPECT_EQ(GetOpenArea(row.place), row.limit) << row.difficulty << ", " << row.progress << ", " << row.place;
    }

    LocalSaveSetDifficulty(1);
    for (const char16_t* const name : {u"gcnDgnAreaOpen_N_Cp", u"gcnDgnAreaOpen_H_Cp", u"gcnDgnAreaOpen_SH_Cp"}) {
        Value(name) = 1;
    }
    CDungeonSaveData& record = DungeonRecord();
    EXPECT_EQ(DungeonUpdateOpenAreas(), 7u);
    EXPECT_EQ(record.openAreas, (SDungeonRecord::PerPlace{1, 1, 1, 0}));
    EXPECT_EQ(DungeonUpdateOpenAreas(), 0u);
    RecordFloorReached(1, 35);
    EXPECT_EQ(record.openAreas[0], 4);
    record.openAreas[2] = 3;
    RecordFloorReached(3, 10);
    EXPECT_EQ(record.openAreas[2], 3) << "a script has opened more";
    RecordFloorReached(2, 40);
    EXPECT_EQ(record.openAreas[1], 1) << "the story doesn't allow it";
    EXPECT_EQ(record.reachedAreas[1], 5);
    RecordFloorReached(5, 1);
    RecordFloorReached(1, 121);
    RecordFloorReached(1, 1);
    EXPECT_EQ(record.floors[0], 35) << "a short visit takes nothing away";

    DungeonUpdatePlace4OpenArea();
    EXPECT_EQ(record.openAreas[3], 1);
    record.reachedAreas = {4, 4, 4, 12};
    DungeonUpdatePlace4OpenArea();
    EXPECT_EQ(record.openAreas[3], 3) << "the next one needs more of the first place";
    Value(u"gcnDgnAreaOpen_SH_Cp") = 9;
    DungeonUpdatePlace4OpenArea();
    EXPECT_EQ(record.openAreas[3], 12);
}

TEST_F(DungeonQuests, SomebodySpeaksAtTheEntrance) {
    SEnterTalkTable first, second;
    first.character1 = first.character2 = first.talk1 = 100;
    first.talk2[4] = first.talk3Other[4] = 100;
    second.isOther[4] = 100;
    TheQuestTables().enterTalks = {first, second, {}, {}};
    DungeonRecord().place = 3;
    EXPECT_EQ(DungeonChooseEnterTalk(1, Draws({0, 0, 0, 0, 0, 4, 6, 0})), S_OK);
    EXPECT_EQ(Value(u"nDungeonEnterTalk1"), 7) << "of the place";
    EXPECT_EQ(Value(u"nDungeonEnterTalk3"), 1);
    EXPECT_EQ(Value(u"nDungeonEnterChara2"), 1);
    EXPECT_EQ(Value(u"nDungeonEnterChara3"), 3) << "not the same again";
    EXPECT_EQ(DungeonChooseEnterTalk(3, Draws({})), S_FALSE);
    TheQuestTables().enterTalks.clear();
    EXPECT_EQ(DungeonChooseEnterTalk(1, Draws({0})), S_FALSE);
}
