// What the details of items and skills say, with the sample's tables.
#include "EnchantLines.h"
#include "SampleData.h"
#include "SkillProperties.h"

using SkillDetails = SampleData;

TEST_F(SkillDetails, ABadEnchantmentLeavesItsLineEmpty) {
    CItemInfo* cloak = nullptr;
    ASSERT_EQ(GetItemInfoCtrl().AddUniqueItemByName(u"帆布斗篷", false, &cloak, BagContainer), S_OK);
    cloak->SetEnchant(0, MakeEnchantId(0, 0, 4));
    cloak->SetEnchant(1, 0x22000000);  // there is no such kind
    cloak->SetEnchant(3, MakeEnchantId(1, 2, 3));
    const CEnchantInfoList& amounts = TheGameTables().enchants.itemAmounts;
    const EnchantLines lines{Format(u"HP　%+d", amounts.Get({0, 0, 4})), u"", u"",
                             Format(u"力量　%+d％", amounts.Get({1, 2, 3})), u""};
    EXPECT_EQ(GetEnchantLines(*cloak), lines);
}

TEST(SkillProperties, FollowFromTheValues) {
    const struct {
        std::size_t property;
        void (*set)(SSkillData& skill);
    } cases[] = {{0, [](SSkillData& skill) { skill.guardRates[0] = 1; }},
                 {1, [](SSkillData& skill) { skill.guardRates[8] = 1; }},
                 {2, [](SSkillData& skill) { skill.guardRates[5] = 1; }},
                 {3, [](SSkillData& skill) { skill.guardRates[6] = 1; }},
                 {4, [](SSkillData& skill) { skill.guardRates[7] = 1; }},
                 {5, [](SSkillData& skill) { skill.actorMove = 0; }},
                 {6, [](SSkillData& skill) { skill.actorMove = 1; }},
                 {7, [](SSkillData& skill) { skill.targetMove = 0; }},
                 {8, [](SSkillData& skill) { skill.targetMove = 1; }},
                 {9, [](SSkillData& skill) { skill.states = 0x10; }},
                 {10, [](SSkillData& skill) { skill.states = 0x20; }},
                 {11, [](SSkillData& skill) { skill.effects = 1; }},
                 {12, [](SSkillData& skill) { skill.effects = 2; }},
                 {13, [](SSkillData& skill) { skill.effects = 4; }},
                 {14, [](SSkillData& skill) { skill.own.duration = -2; }},
                 {15, [](SSkillData& skill) { skill.targetType = 9; }}};
    for (const auto& [expected, set] : cases) {
        SSkillData skill;
        skill.actorMove = skill.targetMove = -1;
        set(skill);
        for (std::size_t property = 0; property <= SkillPropertyCount; ++property) {
            EXPECT_EQ(TestSkillProperty(skill, property), property == expected) << property;
        }
    }
}

TEST(SkillProperties, DurationsAreCountedInTurns) {
    const struct {
        std::int16_t phases;
        SSkillDuration::Class kind;
        std::int32_t turns;
    } cases[] = {{0, SSkillDuration::Once, 0},
                 {1, SSkillDuration::Once, 0},
                 {-2, SSkillDuration::Unlimited, 0},
                 {7, SSkillDuration::Turns, 3}};
    for (const auto& [phases, kind, turns] : cases) {
        SSkillData skill;
        skill.own.duration = phases;
        EXPECT_EQ(ClassifySkillValue(skill).kind, kind);
        EXPECT_EQ(ClassifySkillValue(skill).turns, turns);
    }
}
