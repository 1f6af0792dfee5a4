#include "../SkillFixture.h"
#include "skillinfo/ItemInfoCtrl.h"

namespace {

constexpr std::int32_t Storage = StorageContainer, Bag = BagContainer;

class ItemInfo : public SkillFixture {
protected:
    CItemInfo& Add(std::u16string_view name, std::int32_t container, int count = 1, bool unidentified = false) {
        CItemInfo* item = nullptr;
        EXPECT_EQ(m_items.AddItemByName(name, unidentified, count, &item, container), S_OK);
        return *item;
    }
    CItemInfo* AddSword(std::int32_t container) {
        CItemInfo* item = nullptr;
        EXPECT_EQ(m_items.AddUniqueItemByName(u"Sword", false, &item, container), S_OK);
        return item;
    }

    CSkillInfoCtrl m_skills;
    CItemInfoCtrl m_items;
};

}  // namespace

TEST_F(ItemInfo, StacksHaveLimits) {
    EXPECT_EQ(Add(u"Potion", Storage, 60).count, 60);
    EXPECT_EQ(Add(u"Potion", Storage, 60).count, 99);
    CItemInfo& bag = Add(u"Potion", Bag, 5);
    bag.SubCount(2);
    bag.AddEquippedCount(2);
    EXPECT_EQ(Add(u"Potion", Bag, 60).count, 18);
    EXPECT_EQ(m_items.GetFreeRoom(bag, Bag), 81);
    EXPECT_EQ(m_items.GetFreeRoom(bag, Storage), 0);
    EXPECT_EQ(m_items.GetFreeRoom(bag, 3), -1);
    EXPECT_EQ(m_items.AddItemByName(u"Spoon", false, 1, nullptr, Bag), E_FAIL);
}

TEST_F(ItemInfo, UnidentifiedItemsStayApart) {
    CItemInfo& known = Add(u"Herb", Bag);
    CItemInfo& strange = Add(u"Herb", Bag, 1, true);
    EXPECT_NE(&known, &strange);
    EXPECT_EQ(strange.GetShownName(), u"Strange");
    CItemInfo& stored = Add(u"Herb", Storage);
    EXPECT_EQ(m_items.MoveToContainer(strange, 1, Storage), S_OK);
    EXPECT_EQ(stored.count, 1) << "moving tells nobody what it is";
    for (const auto& [name, item] : m_items.Stacks(Storage)) {
        EXPECT_EQ(item->IsUnidentified(), item != &stored);
    }
    m_items.DeleteUnidentified(Storage, m_skills);
    EXPECT_EQ(m_items.DeleteItem(stored, nullptr), S_OK);
    strange.AddCount(1);
    Add(u"Potion", Bag);
    EXPECT_FALSE(Add(u"Potion", Bag, 1, true).IsUnidentified()) << "it has no other name";
    EXPECT_EQ(m_items.Stacks(Bag).GetCount(), 3u);
    strange.SetUnidentified(false);
    m_items.MergeStacks(Bag, nullptr);
    EXPECT_EQ(m_items.Stacks(Bag).GetCount(), 2u);
    EXPECT_EQ(m_items.FindAny(u"Herb")->count, 2);
}

TEST_F(ItemInfo, MovedPiecesKeepTheirNumbers) {
    CItemInfo& sword = *AddSword(Bag);
    sword.effect.itemMods[2] = 9;
    EXPECT_EQ(m_items.MoveToContainer(sword, 1, Storage), S_OK);
    m_items.DeleteEmptyStacks(Bag, &m_skills);
    EXPECT_EQ(AddSword(Bag)->uniqueIndex, 0x10001) << "the first is still used";
    CItemInfo& moved = *m_items.FindById(Storage, 0x10000);
    EXPECT_EQ(moved.effect.itemMods[2], 9);
    EXPECT_EQ(m_items.DeleteItem(moved, &m_skills), S_OK);
    EXPECT_EQ(AddSword(Bag)->uniqueIndex, 0x10000);
    for (int i = 2; i < 1024; ++i) {
        AddSword(Storage);
    }
    EXPECT_EQ(AddSword(Bag), nullptr);
}

TEST_F(ItemInfo, SinglePiecesNeverMerge) {
    for (CItemInfo* const sword : {AddSword(Bag), AddSword(Bag), &Add(u"Sword", Bag)}) {
        sword->data.bagStackLimit = 20;
    }
    m_items.MergeStacks(Bag, &m_skills);
    EXPECT_EQ(m_items.Stacks(Bag).GetCount(), 3u);
}

TEST_F(ItemInfo, MovingTakesWhatTheTargetGains) {
    CItemInfo& storage = Add(u"Potion", Storage, 60);
    EXPECT_EQ(m_items.MoveToContainer(storage, 50, Bag), S_FALSE);
    EXPECT_EQ(storage.count, 40);
    CItemInfo& bag = *m_items.Find(Bag, u"Potion");
    EXPECT_EQ(bag.count, 20);
    storage.count = 90;
    EXPECT_EQ(m_items.MoveToContainer(bag, 20, Storage), S_FALSE);
    EXPECT_EQ(storage.count, 99);
    EXPECT_EQ(bag.count, 11);
}

TEST_F(ItemInfo, AnUpdateTakesNothingOutOfTheBag) {
    Add(u"Potion", Bag, 10);
    const std::vector<std::byte> saved = WriteColumns(m_items);
    for (SItemData& define : TheGameTables().items.Records()) {
        define.bagStackLimit = 5;
        define.id += 7;
    }
    ASSERT_EQ(ReadColumns(m_items, saved, m_skills), S_OK);
    CItemInfo& potions = Add(u"Potion", Bag);
    EXPECT_EQ(potions.count, 10);
    potions.SubCount(1);
    potions.PutBack();
    EXPECT_EQ(potions.count, 10);
    potions.SubCount(9);
    EXPECT_EQ(Add(u"Potion", Bag, 9).count, 5);
}

TEST_F(ItemInfo, SkillItemsMoveAndGoWithTheirSkills) {
    CSkillInfo* const skill = m_skills.CreateSkill(u"RND", 0);
    CItemInfo* item = nullptr;
    ASSERT_EQ(m_items.AddSkillItem(*skill, true, &item, Bag), S_OK);
    EXPECT_EQ(item->GetShownName(), u"Strange");
    EXPECT_TRUE(skill->IsUnidentified());
    EXPECT_EQ(m_items.MoveToContainer(*item, 1, Storage), S_OK);
    m_items.DeleteEmptyStacks(Bag, &m_skills);
    EXPECT_EQ(m_skills.RandomSkills().GetCount(), 1u);
    item = m_items.FindAny(u"RND");
    ASSERT_NE(item, nullptr);
    EXPECT_EQ(item->skill, skill);
    m_items.FlagSkillsOwned(m_skills);
    EXPECT_EQ(m_skills.RandomSkills().GetCount(), 1u);
    m_items.DeleteUnidentified(Storage, m_skills);
    EXPECT_EQ(m_skills.RandomSkills().GetCount(), 0u);
}

TEST_F(ItemInfo, HeldStacksStay) {
    CItemInfo& potion = Add(u"Potion", Bag);
    std::shared_ptr<CItemInfo> held = potion.Hold();
    potion.SubCount(1);
    m_items.DeleteEmptyStacks(Bag, nullptr);
    EXPECT_EQ(m_items.DeleteItem(potion, nullptr), S_OK);
    held->AddCount(1);
    EXPECT_EQ(m_items.FindAny(u"Potion")->count, 1);
    m_items.Reset();
    EXPECT_EQ(held->count, 1);
}

TEST_F(ItemInfo, EnchantmentsNeverAddUp) {
    CItemInfo& sword = *AddSword(Bag);
    SItemData define = *sword.define;
    define.hp = 10;
    define.worn.attack1 = 20;
    define.worn.attackPower1Percent = 50;
    define.worn.guardRates[0] = 5;
    define.chargesPercentByKind[0] = 100;
    sword.define = &define;
    sword.effect.itemMods[0] = 10;
    sword.effect.itemMods[1] = 1500;
    sword.effect.sharedMods[0] = 3;
    sword.effect.sharedMods[2] = 900;
    sword.effect.sharedShortMods[0] = 2;
    sword.effect.rateMods[0] = 999;
    for (int i = 0; i < 2; ++i) {
        ASSERT_EQ(sword.Redefine(), S_OK);
        EXPECT_EQ(sword.data.hp, 30);
        EXPECT_EQ(sword.data.worn.attack1, 20);
        EXPECT_EQ(sword.data.worn.attackPower1, 3);
        EXPECT_EQ(sword.data.worn.attackPower1Percent, 45);
        EXPECT_EQ(sword.data.worn.guardRates[0], 7);
        EXPECT_EQ(sword.data.chargesPercentByKind[0], 99);
    }
}

TEST_F(ItemInfo, SavesKeepWhatIsThere) {
    m_items.SetBagLevel(120);
    EXPECT_EQ(m_items.GetBagCapacity(), 525);
    m_items.bagExtension = 10;
    CItemInfo& worn = Add(u"Potion", Storage, 3);
    worn.AddEquippedCount(2);
    AddSword(Bag)->SetEnchant(2, MakeEnchantId(1, 0, 3));
    Add(u"Herb", Bag).SubCount(1);
    ASSERT_EQ(m_items.AddSkillItem(*m_skills.CreateSkill(u"RND", 0), true, nullptr, Bag), S_OK);

    const std::vector<std::byte> saved = WriteColumns(m_items);
    CItemInfoCtrl loaded;
    ASSERT_EQ(ReadColumns(loaded, saved, m_skills), S_OK);
    EXPECT_EQ(WriteColumns(loaded), saved);
    EXPECT_EQ(loaded.GetBagLevel(), 99);
    EXPECT_EQ(loaded.FindAny(u"Potion")->count, 5);
    EXPECT_EQ(loaded.FindAny(u"Potion")->equippedCount, 0);
    EXPECT_EQ(loaded.FindAny(u"Herb"), nullptr);
    EXPECT_NE(loaded.FindAny(u"RND")->skill, nullptr);

    CSkillInfoCtrl skills;
    skills.CopyFrom(m_skills);
    CItemInfoCtrl copied;
    copied.CopyFrom(m_items, skills);
    EXPECT_EQ(copied.FindAny(u"RND")->skill, skills.FindRandomSkill(u"RND", 0));
    EXPECT_EQ(copied.FindOwn(worn)->equippedCount, 2);

    for (std::size_t at = 0; at < saved.size(); ++at) {
        std::vector<std::byte> bad = saved;
        bad[at] ^= std::byte{0x41};
        EXPECT_TRUE(Failed(ReadColumns(loaded, bad, m_skills))) << at;
        EXPECT_TRUE(Failed(ReadColumns(loaded, std::span(saved).first(at), m_skills))) << at;
    }
}
