#include "ShopTrade.h"

#include "../SkillFixture.h"
#include "DataChar.h"
#include "GameSaveParts.h"
#include "InventoryRules.h"
#include "ShopGoods.h"
#include "ShopSaveData.h"
#include "savecontrol/LocalSaveData.h"

namespace {

constexpr std::int32_t MostMoney = Shop::CShopSaveData::MaxMoney;

std::int32_t& Money() {
    return CurrentGameState().Find(ShopSavePart)->money;
}

class ShopTrade : public SkillFixture {
protected:
    void SetUp() override {
        SkillFixture::SetUp();
        JoinGameSaveParts();
        JoinDataCharSaveParts();
        Money() = 100;
    }
    void TearDown() override {
        GetItemInfoCtrl().Reset();
        GetSkillInfoCtrl().Reset();
        CurrentGameState().Find(ShopSavePart)->Reset();
        SkillFixture::TearDown();
    }

    static SOffer Offer(std::u16string_view name, std::int32_t price, std::int32_t stock = 0) {
        return {{.name = name, .price = price, .stock = stock}, TheGameTables().items.Find(name), nullptr, price};
    }
    static CItemInfo& Add(std::u16string_view name, int count, bool unidentified = false) {
        CItemInfo* item = nullptr;
        EXPECT_EQ(GetItemInfoCtrl().AddItemByName(name, unidentified, count, &item, BagContainer), S_OK);
        return *item;
    }
    static int Count(std::u16string_view name, std::int32_t container) {
        const CItemInfo* const item = GetItemInfoCtrl().Find(container, name);
        return item ? item->count : 0;
    }
};

}  // namespace

TEST_F(ShopTrade, OneBuysWhatOneCanPayAndCarry) {
    const struct {
        SPurchase purchase;
        int most;
        ShopLimit limit;
    } cases[] = {
        {{100, 30, {}, {20, 99}}, 3, ShopLimit::None},
        {{100, 30, 2, {20, 99}}, 2, ShopLimit::None},
        {{100, 30, {}, {0, 1}}, 1, ShopLimit::None},
        {{MostMoney, 1, {}, {20, 99}}, 99, ShopLimit::None},
        {{MostMoney, MostMoney, {}, {20, 99}}, 1, ShopLimit::None},
        {{0, 0, {}, {20, 99}}, 99, ShopLimit::None},
        {{0, 1, {}, {20, 99}}, 0, ShopLimit::Money},
        {{100, 30, 0, {20, 99}}, 0, ShopLimit::Stock},
        {{100, 30, {}, {0, 0}}, 0, ShopLimit::Room},
    };
    for (const auto& [purchase, most, limit] : cases) {
        EXPECT_EQ(purchase.GetMost(), most) << purchase.money << " for " << purchase.price;
        EXPECT_EQ(purchase.GetLimit(), limit);
    }
}

TEST_F(ShopTrade, OnlyWhatArrivesIsPaid) {
    Add(u"Potion", 18);
    EXPECT_EQ(Buy(Offer(u"Potion", 10), 5), 5);
    EXPECT_EQ(Count(u"Potion", BagContainer), 20);
    EXPECT_EQ(Count(u"Potion", StorageContainer), 3);
    EXPECT_TRUE(GetItemInfoCtrl().Find(StorageContainer, u"Potion")->flags & CItemInfo::New);
    EXPECT_EQ(Money(), 50);

    const SOffer rare = Offer(u"Herb", 10, 2);
    EXPECT_EQ(Buy(rare, 9), 2);
    EXPECT_EQ(Buy(rare, 1), 0);
    EXPECT_EQ(Money(), 30);

    for (std::size_t used = 1; used < CItemInfoCtrl::UniqueIndexCount; ++used) {
        ASSERT_EQ(GetItemInfoCtrl().AddUniqueItemByName(u"Sword", false, nullptr, SpareContainer), S_OK);
    }
    EXPECT_EQ(Buy(Offer(u"Sword", 10), 3), 1) << "all numbers of single pieces are taken";
    EXPECT_EQ(Money(), 20);
}

TEST_F(ShopTrade, OfWhatThereIsOnlyOneNobodyBuysASecond) {
    SItemData lamp = *TheGameTables().items.Find(u"Herb");
    lamp.rules = ItemDefineFlag::OnlyOne;
    for (const std::int32_t stock : {0, 3}) {
        SOffer offer = Offer(lamp.name, 10, stock);
        offer.item = &lamp;
        EXPECT_EQ(Buy(offer, 2), 1);
        EXPECT_EQ(PreparePurchase(offer).GetLimit(), ShopLimit::Stock);
        GetItemInfoCtrl().Reset();
    }
}

TEST_F(ShopTrade, SellingBringsHalf) {
    CItemInfo& potions = Add(u"Potion", 3);
    potions.data.price = 31;
    Sell(potions, 2);
    EXPECT_EQ(Money(), 130);
    potions.data.price = MostMoney;
    Money() = MostMoney;
    Sell(potions, 9);
    EXPECT_EQ(Money(), MostMoney);
    EXPECT_EQ(GetItemInfoCtrl().FindAny(u"Potion"), nullptr);

    CItemInfo& herb = Add(u"Herb", 1);
    herb.data.rules = ItemDefineFlag::KeyItem;
    Sell(herb, 1);
    EXPECT_EQ(herb.count, 1);
}

TEST_F(ShopTrade, WhatIsAppraisedJoinsTheOthers) {
    Add(u"Herb", 18);
    CItemInfo& unknown = Add(u"Herb", 5, true);
    ASSERT_TRUE(CanAppraise(unknown));
    EXPECT_EQ(Appraise(unknown), ShopAppraisal::Done);
    EXPECT_EQ(Count(u"Herb", BagContainer), 20);
    EXPECT_EQ(Count(u"Herb", StorageContainer), 3) << "nothing is lost";

    CSkillInfo* const skill = GetSkillInfoCtrl().CreateSkill(u"RND", 0);
    ASSERT_NE(skill, nullptr);
    CItemInfo* found = nullptr;
    ASSERT_EQ(GetItemInfoCtrl().AddSkillItem(*skill, true, &found, BagContainer), S_OK);
    EXPECT_EQ(CountStoredSkills(GetSkillInfoCtrl()), 0);
    skill->data.price = 5000;
    std::shared_ptr<CItemInfo> shown = found->Hold();
    EXPECT_EQ(Appraise(*found), ShopAppraisal::Done) << "its substitute's price counts";
    shown.reset();
    GetItemInfoCtrl().DeleteEmptyStacks(BagContainer, &GetSkillInfoCtrl());
    EXPECT_EQ(CountStoredSkills(GetSkillInfoCtrl()), 1);
    EXPECT_FALSE(skill->flags & CSkillInfo::HeldByItem);
    EXPECT_EQ(GetItemInfoCtrl().FindAny(u"RND"), nullptr);
}
