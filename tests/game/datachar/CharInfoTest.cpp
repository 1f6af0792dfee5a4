#include "charinfo/CharInfo.h"

#include <gtest/gtest.h>

#include "charinfo/CharInfoList.h"
#include "partylist/StdPartyInfo.h"

namespace {

/// Four levels, each a hundred experience further than the one before.
class CharInfo : public testing::Test {
protected:
    CharInfo() {
        for (std::int16_t level = 1; level <= 4; ++level) {
            SCharGrowth row;
            row.level = level;
            row.exp = 100;
            row.abilityPoints = 3;
            row.maxHp = 100 * level;
            row.attack1 = 1000;
            row.attributeRate.fill(100);
            row.attributeRate[1] = 150;
            row.attributeRate[2] = 80;
            row.attributeRate[3] = 20;
            m_growth.push_back(row);
        }
        EXPECT_EQ(m_character.Init(m_define, m_growth, 1), S_OK);
        m_character.HealByPercent(100);
    }

    static CCharSkillData MakeEffect(const SSkillData& data) {
        CCharSkillData effect;
        effect.skill.data = data;
        static CSkillInfo source;
        effect.source = &source;
        return effect;
    }
    void GiveEffect(const SSkillData& data) {
        m_character.AddBuff(MakeEffect(data), false, false);
        m_character.Recalc();
    }
    void Wear(std::size_t slot, std::int32_t rate) {
        CItemInfo item;
        item.define = &item.data;
        item.data.worn.attackPower1Percent = rate;
        EXPECT_EQ(m_character.EquipItem(slot, &item), S_OK);
    }

    const SCharDefineData m_define{.name = u"Mira", .key = u"CH001a"};
    CCharGrowthTable m_growth;
    CCharInfo m_character;
};

}  // namespace

TEST_F(CharInfo, GrowsByItsTable) {
    EXPECT_EQ(m_character.exp, 100);
    EXPECT_EQ(m_character.status.exp, 200);
    EXPECT_EQ(m_character.GetLevelInfo().nextCost, 100);
    EXPECT_FALSE(m_character.AddExp(99));
    EXPECT_TRUE(m_character.AddExp(1000));
    EXPECT_EQ(m_character.status.level, 4);
    EXPECT_EQ(m_character.abilityPoints, 12);
    EXPECT_FALSE(m_character.AddExp(1000));
    EXPECT_EQ(m_character.GetLevelInfo().nextCost, 0);
    ASSERT_EQ(m_character.SetLevel(99), S_OK);
    EXPECT_EQ(m_character.status.level, 4);
    EXPECT_EQ(m_character.exp, 400);
    EXPECT_TRUE(m_character.IsDead());
    EXPECT_EQ(CCharInfo().Init(m_define, CCharGrowthTable(), 1), E_FAIL);
}

TEST_F(CharInfo, KeepsItsHpWithinBounds) {
    struct Case {
        std::int32_t before, change;
        std::uint32_t after;
        std::uint32_t color;
    };
    constexpr std::uint32_t White = 0xFFFFFFFF, Yellow = 0xFFE6DC00, Red = 0xFFF85A5A;
    for (const Case& row : {Case{30, -50, 0, Red},
                            {80, 50, 100, White},
                            {-1, 0, 100, White},
                            {50, 0, 50, Yellow},
                            {50, 1, 51, White},
                            {25, 0, 25, Red},
                            {25, 1, 26, Yellow}}) {
        m_character.SetHp(row.before);
        m_character.AddHp(row.change);
        EXPECT_EQ(m_character.GetHp(), row.after) << row.before << " + " << row.change;
        EXPECT_EQ(m_character.GetHpColorArgb(), row.color) << row.after;
    }
}

TEST_F(CharInfo, SharesTheHpOfItsBase) {
    CCharInfo partner;
    ASSERT_EQ(partner.Init(m_define, m_growth, 2), S_OK);
    ASSERT_EQ(partner.SetBaseChar(&m_character, false), S_OK);
    partner.AddHp(-40);
    EXPECT_EQ(m_character.GetHp(), 60u);
    EXPECT_EQ(partner.GetHp(), 60u);
    EXPECT_EQ(m_character.SetBaseChar(&partner, false), E_INVALIDARG) << "it would look for its HP for ever";
}

TEST_F(CharInfo, EquipmentAddsUpByPercentOnPercent) {
    Wear(0, 10);
    EXPECT_EQ(m_character.status.attackPower1Percent, 10);
    Wear(1, 10);
    EXPECT_EQ(m_character.status.attackPower1Percent, 21);
    ASSERT_EQ(m_character.EquipItem(0, nullptr), S_OK);
    Wear(1, -50);
    EXPECT_EQ(m_character.status.attackPower1Percent, -50);
}

TEST_F(CharInfo, EffectsWorkWithinLimits) {
    struct Case {
        std::int32_t attack;
        std::int16_t extension;
        std::int32_t states;
        std::int32_t expected;
        std::int32_t rate;
    };
    Wear(0, 10);
    for (const Case& row : {Case{5, 0, 0, 1005, 10},
                            {1'000'000, 0, 0, 2000, 10},
                            {1'000'000, 50, 0, 2500, 10},
                            {-1'000'000, 0, 0, 500, 10},
                            {5, 0, 0x40, 1005, 0},
                            {5, 0, 0x200, 1000, 10}}) {
        SSkillData skill;
        skill.opponent.attack1 = row.attack;
        skill.opponent.limitExtension = row.extension;
        skill.states = row.states;
        GiveEffect(skill);
        EXPECT_EQ(m_character.status.attack1, row.expected) << row.attack;
        EXPECT_EQ(m_character.status.attackPower1Percent, row.rate) << row.states;
        m_character.ClearBuffs();
    }
}

TEST_F(CharInfo, EffectsChangeAttributeRates) {
    SSkillData skill;
    skill.opponent.weakness = 20;
    skill.opponent.resistance = 30;
    GiveEffect(skill);
    for (const auto& [attribute, rate] : {std::pair{0, 100}, {1, 170}, {2, 50}, {3, 0}, {16, 100}}) {
        EXPECT_EQ(m_character.GetAttributeRate(static_cast<std::size_t>(attribute)), rate) << attribute;
    }
    skill.opponent.weakness = 400;
    GiveEffect(skill);
    EXPECT_EQ(m_character.status.weaknessBonus, 300);
}

TEST_F(CharInfo, AnEffectSealsSkillsUntilItEnds) {
    CCharSkillData mine;
    mine.skill.data.level = 2;
    SSkillData seal;
    seal.level = 2;
    seal.flags = 0x400;
    CCharSkillData effect = MakeEffect(seal);
    effect.turns = 2;
    m_character.AddBuff(effect, false, false);
    m_character.Recalc();
    EXPECT_FALSE(m_character.IsSkillLevelUsable(&mine));
    m_character.TickBuffs();
    EXPECT_EQ(m_character.Buffs().size(), 1u);
    m_character.TickBuffs();
    m_character.Recalc();
    EXPECT_TRUE(m_character.IsSkillLevelUsable(&mine));
}

TEST_F(CharInfo, ANewSkillHasAllTheChargesThatTheCharacterGivesIt) {
    CSkillInfo skill;
    skill.data.charges = 10;
    for (const auto& [percent, charges] : {std::pair<std::int16_t, int>{50, 15}, {-50, 5}}) {
        m_growth[0].chargesPercent = percent;
        m_character.Recalc();
        ASSERT_EQ(m_character.SetSkill(0, &skill, true), S_OK);
        EXPECT_EQ(m_character.GetSkillSlot(0)->charges, charges);
        ASSERT_EQ(m_character.SetSkill(0, &skill, false), S_OK);
        EXPECT_EQ(m_character.GetSkillSlot(0)->charges, 0);
    }
}

TEST_F(CharInfo, AbilityPointsStayBelowTenThousand) {
    m_character.SetAbilityPoints(9950);
    m_character.AddAbilityPoints(100);
    EXPECT_EQ(m_character.abilityPointsTotal, 9999);
    m_character.SpendAbilityPoints(20'000);
    EXPECT_EQ(m_character.abilityPoints, 0);
    m_character.RefundAbilityPoints(20'000);
    EXPECT_EQ(m_character.abilityPoints, 9999);
}

TEST_F(CharInfo, DeletedOnesAreForgotten) {
    CCharInfoList list;
    CCharInfo *heroine = nullptr, *enemy = nullptr, *other = nullptr;
    ASSERT_EQ(list.CreateChar(m_define, 1, m_growth, heroine), S_OK);
    ASSERT_EQ(list.CreateChar(m_define, 1, m_growth, enemy), S_OK);
    EXPECT_EQ(list.Find(u"Mira", 0), heroine);
    EXPECT_EQ(list.Find(u"Mira", enemy->id), enemy);
    EXPECT_EQ(list.Find(u"CH001a", 0), heroine);
    EXPECT_EQ(list.Find(u"CH001a", heroine->id), nullptr);

    CCharSkillData effect = MakeEffect({});
    effect.skill.owner = enemy;
    heroine->AddBuff(effect, false, false);
    ASSERT_EQ(heroine->SetBaseChar(enemy, true), S_OK);
    TheStdParty.SetMember(2, enemy);
    list.RemoveChar(enemy);
    EXPECT_EQ(TheStdParty.GetMember(2), nullptr);
    EXPECT_EQ(heroine->GetBaseChar(), nullptr);
    EXPECT_EQ(heroine->Buffs().begin()->second.skill.owner, nullptr);
    heroine->TickBuffs();

    ASSERT_EQ(list.CreateChar(m_define, 1, m_growth, enemy), S_OK);
    list.RemoveChar(heroine);
    ASSERT_EQ(list.CreateChar(m_define, 1, m_growth, other), S_OK);
    EXPECT_NE(enemy->id, other->id);
    TheStdParty.SetMember(0, other);
    list.ReleaseAll();
    EXPECT_EQ(TheStdParty.GetMember(0), nullptr);
}
