#include "SlotRules.h"

#include "HeroineFixture.h"

using SlotRules = HeroineFixture;

TEST_F(SlotRules, APieceIsWornOnce) {
    CItemInfo* first = nullptr;
    CItemInfo* second = nullptr;
    for (CItemInfo** const piece : {&first, &second}) {
        ASSERT_EQ(GetItemInfoCtrl().AddUniqueItemByName(u"Sword", false, piece, BagContainer), S_OK);
        (*piece)->data.itemFlags = 0x40;
    }
    EXPECT_TRUE(MayWearItem(*m_hero, *first));
    EXPECT_EQ(WearItem(*m_hero, 0, first), S_OK);
    EXPECT_FALSE(MayWearItem(*m_hero, *first));
    EXPECT_EQ(WearItem(*m_hero, 0, second), S_OK);
    EXPECT_TRUE(MayWearItem(*m_hero, *first));
    EXPECT_EQ(second->equippedCount, 1);
    EXPECT_EQ(WearItem(*m_hero, 0, nullptr), S_OK);
    EXPECT_EQ(second->count, 1);
    EXPECT_EQ(m_hero->GetEquippedItem(0), nullptr);
    first->data.itemFlags = 0x80;
    EXPECT_FALSE(MayWearItem(*m_hero, *first)) << "for another heroine";
}

TEST_F(SlotRules, SkillsStayWithThePartyWhenTheyAreTakenOut) {
    CSkillInfo* const shared = FindUniqueSkill(u"Cut", 1);
    ASSERT_NE(shared, nullptr);
    shared->data.owner = 0;
    EXPECT_EQ(PutSkill(*m_hero, 3, shared), S_OK);
    EXPECT_TRUE(ListStoredSkills().empty());
    EXPECT_EQ(PutSkill(*m_hero, 3, nullptr), S_OK);
    const std::vector<CSkillInfo*> stored = ListStoredSkills();
    ASSERT_EQ(stored.size(), 1u);
    EXPECT_EQ(stored[0]->data.key, u"Cut");
    EXPECT_EQ(PutSkill(*m_hero, 5, stored[0]), S_OK);
    EXPECT_TRUE(ListStoredSkills().empty());
}

TEST_F(SlotRules, SkillsFitPlacesOfTheirKind) {
    const struct {
        std::int32_t flags;
        std::vector<std::size_t> places;
    } cases[] = {{SkillFlag::Active, {0, 7}}, {SkillFlag::Guard, {8, 9}}, {SkillFlag::FromBackRow, {10, 12}}};
    for (const auto& [flags, places] : cases) {
        CSkillInfo skill;
        skill.data.flags = flags;
        for (const std::size_t place : {0, 7, 8, 9, 10, 12}) {
            EXPECT_EQ(FitsSkillPlace(skill, place), std::ranges::find(places, place) != places.end())
                << flags << " in " << place;
        }
    }
}
