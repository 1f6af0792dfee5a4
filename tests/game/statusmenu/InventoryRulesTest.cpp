#include "InventoryRules.h"

#include "HeroineFixture.h"

namespace {

constexpr std::int32_t Storage = StorageContainer, Bag = BagContainer;

class InventoryRules : public HeroineFixture {
protected:
    CItemInfo& Add(std::u16string_view name, std::int32_t container, int count) {
        CItemInfo* item = nullptr;
        EXPECT_EQ(GetItemInfoCtrl().AddItemByName(name, false, count, &item, container), S_OK);
        return *item;
    }
};

}  // namespace

TEST_F(InventoryRules, ContainersHaveRoomForStacks) {
    EXPECT_EQ(GetContainerFreeSlots(GetItemInfoCtrl(), Storage), 500);
    EXPECT_EQ(GetContainerCapacity(GetItemInfoCtrl(), SpareContainer), 0);
    GetItemInfoCtrl().bagExtension = 3;
    EXPECT_EQ(GetContainerCapacity(GetItemInfoCtrl(), Bag), 33);
    GetItemInfoCtrl().bagExtension = -30;
    Add(u"Potion", Bag, 2).AddEquippedCount(1);
    Add(u"Herb", Bag, 1).data.rules = ItemDefineFlag::KeyItem;
    EXPECT_EQ(CountContainerStacks(GetItemInfoCtrl(), Bag), 0) << "worn, and a key item";
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(GetItemInfoCtrl().AddUniqueItemByName(u"Sword", false, nullptr, Bag), S_OK);
    }
    EXPECT_EQ(GetContainerFreeSlots(GetItemInfoCtrl(), Bag), 0);
    EXPECT_EQ(GetContainerFreeSlots(GetItemInfoCtrl(), Bag, true), -2);
}

TEST_F(InventoryRules, StacksMoveAsFarAsTheyFit) {
    CItemInfo& bag = Add(u"Potion", Bag, 20);
    CItemInfo& storage = Add(u"Potion", Storage, 90);
    bag.flags = CItemInfo::New;
    EXPECT_EQ(MoveItemStack(GetItemInfoCtrl(), Storage, bag, -1), S_OK);
    EXPECT_EQ(storage.count, 99);
    EXPECT_EQ(bag.count, 11);
    EXPECT_EQ(storage.flags, CItemInfo::New);
    EXPECT_EQ(MoveItemStack(GetItemInfoCtrl(), Storage, bag, 5), S_OK);
    EXPECT_EQ(bag.count, 11);
    bool isSame = false;
    EXPECT_EQ(MoveItemStack(GetItemInfoCtrl(), Bag, bag, 5, &isSame), S_FALSE);
    EXPECT_TRUE(isSame);

    CItemInfo* sword = nullptr;
    ASSERT_EQ(GetItemInfoCtrl().AddUniqueItemByName(u"Sword", false, &sword, Bag), S_OK);
    EXPECT_EQ(GetStackLimit(GetItemInfoCtrl(), *sword, Bag, false), 30);
    EXPECT_EQ(MoveItemStack(GetItemInfoCtrl(), Storage, *sword, 1), S_OK);
    CItemInfo& worn = *GetItemInfoCtrl().Find(Storage, u"Sword");
    worn.SubCount(1);
    worn.AddEquippedCount(1);
    sword->AddCount(1);
    EXPECT_EQ(MoveItemStack(GetItemInfoCtrl(), Storage, *sword, 1), S_OK);
    EXPECT_EQ(sword->count, 1) << "its worn twin has no room for it";
}

TEST_F(InventoryRules, PlayersChooseHowMany) {
    CItemInfo& potion = Add(u"Potion", Bag, 2);
    EXPECT_TRUE(CanChooseItemCount(potion, 1));
    potion.data.rules = ItemDefineFlag::OnlyOne;
    EXPECT_FALSE(CanChooseItemCount(potion, 1));
    EXPECT_TRUE(CanChooseItemCount(potion, -1));
}

TEST_F(InventoryRules, ItemsTellWhatTheyAreFor) {
    SItemData item;
    item.itemFlags = 0x102;
    item.worn.attackPower2 = item.worn.flatGuard2 = 1;
    item.hpPercent = 5;
    EXPECT_EQ(GetItemEquipMask(item), 0xCu);
    EXPECT_EQ(GetItemEffectFlags(item), 0xBu);
}

TEST_F(InventoryRules, ItemsAreUsableWhenTheyHelp) {
    CCharSkillData& slot = m_hero->Slots()[0];
    slot.SetSkill(FindUniqueSkill(u"Cut", 1), true);
    struct Case {
        std::int32_t kind, hp;
        std::int16_t chargePercent, points;
        std::int32_t hpBefore, charges, pointsBefore;
        bool usable;
    };
    const Case cases[] = {{0, 10, 50, 5, 100, 5, 9999, false}, {0, 10, 0, 0, 99, 5, 0, true},
                          {1, 0, 50, 0, 50, 4, 0, true},       {0, 10, 0, 5, 100, 5, 9998, true},
                          {2, 0, 50, 0, 100, 4, 0, true},      {2, 10, 0, 5, 50, 4, 0, false},
                          {3, 10, 50, 5, 50, 4, 0, false},     {-1, 10, 50, 5, 50, 4, 0, false}};
    for (const Case& row : cases) {
        SItemData item;
        item.kind = row.kind;
        item.hp = row.hp;
        item.chargePercent = row.chargePercent;
        item.abilityPoints = row.points;
        m_hero->SetHp(row.hpBefore);
        m_hero->SetAbilityPoints(row.pointsBefore);
        slot.charges = row.charges;
        EXPECT_EQ(IsItemUsableOnChar(*m_hero, item), row.usable) << row.kind << ' ' << row.hpBefore;
        EXPECT_EQ(IsItemUsableOnSkill(slot, item), row.kind == 2 && row.usable);
    }
}

TEST_F(InventoryRules, ItemsHealAndRecharge) {
    CCharSkillData& slot = m_hero->Slots()[0];
    slot.SetSkill(FindUniqueSkill(u"Cut", 1));
    m_hero->SetHp(10);
    SItemData item;
    item.kind = 1;
    item.hp = 5;
    item.hpPercent = 50;
    item.chargePercent = 20;
    item.abilityPoints = 3;
    EXPECT_EQ(UseItemOnParty(item, std::array<CCharInfo*, 2>{nullptr, m_hero}), S_OK);
    EXPECT_EQ(m_hero->GetHp(), 65u);
    EXPECT_EQ(slot.charges, 1);
    int points = 0;
    EXPECT_EQ(UseItemOnChar(item, m_hero, nullptr, &points), S_OK);
    EXPECT_EQ(points, 3);
    EXPECT_EQ(UseItemOnChar(item, nullptr, &slot), E_INVALIDARG);
    item.kind = 2;
    EXPECT_EQ(UseItemOnChar(item, m_hero, nullptr), E_INVALIDARG);
    EXPECT_EQ(UseItemOnChar(item, nullptr, &slot), S_OK);
    EXPECT_EQ(slot.charges, 3);
}

TEST_F(InventoryRules, StoredSkillsAreThoseThatNobodyCarries) {
    CSkillInfo* const carried = GetSkillInfoCtrl().CreateSkill(u"RND", 0);
    GetSkillInfoCtrl().CreateSkill(u"RND", 0);
    GetSkillInfoCtrl().CreateSkill(u"RND", 0)->flags = CSkillInfo::Unidentified;
    EXPECT_EQ(CountStoredSkills(GetSkillInfoCtrl()), 2);
    ASSERT_EQ(m_hero->SetSkill(7, carried, true), S_OK);
    EXPECT_EQ(CountStoredSkills(GetSkillInfoCtrl()), 1);
    EXPECT_EQ(FindSkillOwner(*carried), m_hero);
    EXPECT_EQ(GetSkillStoreFreeSlots(GetSkillInfoCtrl()), 1499);
}

TEST_F(InventoryRules, SkillsOfOthersGo) {
    CSkillInfo other = *FindUniqueSkill(u"Cut", 1);
    other.data.owner = 2;
    ASSERT_EQ(m_hero->SetSkill(0, &other, true), S_OK);
    ASSERT_EQ(m_hero->SetBattleItem(1, FindUniqueSkill(u"Cut", 2), true), S_OK);
    ASSERT_EQ(m_hero->SetSpecialSkill(2, FindUniqueSkill(u"Guard", 1), true), S_OK);
    UnequipInvalidSkills(*m_hero);
    const auto count = [this] {
        return std::ranges::count_if(m_hero->Slots(), [](const CCharSkillData& slot) { return !slot.IsEmpty(); });
    };
    EXPECT_EQ(count(), 2);
    UnequipSkillsByName(*m_hero, u"Cut");
    EXPECT_EQ(count(), 1);

    CSkillInfo* const lost = GetSkillInfoCtrl().CreateSkill(u"Cut", 1, true);
    ASSERT_EQ(m_hero->SetSkill(0, lost, true), S_OK);
    m_hero->Slots()[0].skill = *FindUniqueSkill(u"Guard", 1);
    UnequipSkillsByName(*m_hero, u"Cut");
    EXPECT_EQ(count(), 1) << "what it has grown into goes with it";
}
