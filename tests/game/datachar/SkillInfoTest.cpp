#include "charinfo/CharSkillData.h"

#include <limits>

#include "../SkillFixture.h"

namespace {

class SkillInfo : public SkillFixture {
protected:
    CSkillInfoCtrl m_skills;
};

CSkillInfo MakeSkill(std::int32_t flags) {
    CSkillInfo skill;
    skill.data.flags = flags;
    skill.data.charges = 50;
    skill.data.atOnce = {.power1 = 100, .power2 = 10, .heal = 40, .flatGuard1 = 7, .guardPercent1 = 0};
    skill.data.approvalChange = 1;
    skill.data.shareChanges = {100};
    skill.data.guardRates = {20, 0};
    return skill;
}

}  // namespace

TEST_F(SkillInfo, RandomSkillsAreMadeOfAbilities) {
    const CSkillInfo* const skill = m_skills.CreateSkill(u"RND", 0);
    ASSERT_NE(skill, nullptr);
    EXPECT_EQ(skill->data.id, 0x10000);
    EXPECT_EQ(skill->data.name, u"Ember");
    EXPECT_EQ(skill->data.requiredShares[0], 1210) << "percentages build on each other";
    EXPECT_EQ(skill->data.atOnce.power1, 450);
    EXPECT_EQ(skill->data.states, 4);
    EXPECT_EQ(skill->data.charges, 10);
    EXPECT_EQ(skill->unjudgeName->name, u"Strange");
    EXPECT_EQ(m_skills.CreateSkill(u"Broken", 0), nullptr);
    EXPECT_EQ(m_skills.CreateSkill(u"unknown", 0), nullptr);
    EXPECT_EQ(m_skills.CreateSkill(u"RND", 0)->data.id, 0x10001) << "what was refused keeps no place";
}

TEST_F(SkillInfo, EnchantmentsNeverAddUp) {
    CSkillInfo& skill = *m_skills.CreateSkill(u"RND", 0);
    skill.effect.sharedMods[0] = 50;
    skill.effect.sharedMods[2] = 1100;
    skill.effect.rateMods[0] = 20000;
    for (int i = 0; i < 2; ++i) {
        ASSERT_EQ(skill.Recalc(), S_OK);
        EXPECT_EQ(skill.data.atOnce.power1, 550);
        EXPECT_EQ(skill.data.charges, 99);
    }
}

TEST_F(SkillInfo, RanksScaleWhatTheCharacterMakesOfIt) {
    for (CSkillInfo* const source : {FindUniqueSkill(u"Cut", 1), m_skills.CreateSkill(u"RND", 0)}) {
        CSkillInfo skill = *source;
        skill.ApplyCharacterModifiers({.attackPower1 = 40});
        const std::int32_t power = source->data.atOnce.power1 + 40;
        for (const std::int16_t percent : {130, 70, 100}) {
            skill.SetRankScale(percent);
            EXPECT_EQ(skill.data.atOnce.power1, power * percent / 100) << percent;
            CSkillInfo copy = skill;
            copy.SetRankScale(100);
            EXPECT_EQ(copy.data.atOnce.power1, power);
        }
    }
}

TEST_F(SkillInfo, AHigherRankMakesStronger) {
    CSkillInfo skill;
    skill.data.rankTop = 100;
    skill.data.rankBase = 60;
    for (const auto& [rank, rate] : {std::pair{59, 70}, {60, 90}, {70, 100}, {85, 110}, {95, 130}}) {
        EXPECT_EQ(skill.GetRankRate(rank), rate) << rank;
    }
}

TEST_F(SkillInfo, CharactersChangeTheirSkills) {
    SSkillModifier modifiers{.attackPower1 = 20,
                             .attackPower1Percent = 50,
                             .guardPower1 = 1,
                             .guardPower1Percent = 100,
                             .healPower = 10,
                             .flatGuard1 = 3,
                             .guardPercent1 = 5};
    modifiers.guardRates[0] = modifiers.guardRates[1] = 5;
    modifiers.extraGuardRates[1] = 2;
    modifiers.shareChangesPercent = 10;
    modifiers.chargesPercent = 100;
    struct Case {
        std::int32_t flags, power;
    };
    for (const auto& [flags, power] :
         {Case{SkillFlag::Attack, 180}, {SkillFlag::Guard, 202}, {SkillFlag::Active, 100}}) {
        CSkillInfo skill = MakeSkill(flags);
        skill.ApplyCharacterModifiers(modifiers);
        const SSkillData& data = skill.data;
        EXPECT_EQ(data.atOnce.power1, power) << flags;
        EXPECT_EQ(data.atOnce.heal, 50);
        EXPECT_EQ(data.atOnce.flatGuard1, 10);
        EXPECT_EQ(data.atOnce.guardPercent1, 5);
        EXPECT_EQ(data.guardRates[0], 25);
        EXPECT_EQ(data.guardRates[1], 2);
        EXPECT_EQ(data.shareChanges[0], 110);
        EXPECT_EQ(data.charges, 99);
    }
}

TEST_F(SkillInfo, SkillsThatHitAllHaveOtherTargets) {
    struct Case {
        std::int32_t flags, effects, target, expected;
    };
    const Case cases[] = {{0, 0x20, 3, 4}, {0, 0x20, 10, 10}, {0, 0x20, 12, 8}, {4, 0x20, 3, 4},
                          {4, 0, 3, 12},   {4, 0x20, 10, 12}, {4, 0, 2, 2},     {0, 0x20, 13, 13}};
    for (const Case& row : cases) {
        SAbility_MainData main;
        main.flags = row.flags;
        main.effects = row.effects;
        main.targetType = row.target;
        CSkillInfo skill = *m_skills.CreateSkill(u"RND", 0);
        skill.mainAbility = &main;
        ASSERT_EQ(skill.Recalc(), S_OK);
        EXPECT_EQ(skill.data.targetType, row.expected) << row.flags << ' ' << row.effects << ' ' << row.target;
    }
}

TEST_F(SkillInfo, GamesHaveOneLevelOfAUniqueSkill) {
    CSkillInfo* const shared = m_skills.CreateSkill(u"Cut", 1);
    EXPECT_EQ(shared, FindUniqueSkill(u"Cut", 1));
    CSkillInfo* const copy = m_skills.CreateSkill(u"Cut", 1, true);
    EXPECT_NE(copy, shared);
    EXPECT_EQ(m_skills.CreateSkill(u"Cut", 1), copy);
    EXPECT_EQ(m_skills.CreateSkill(u"Cut", 1, true), copy);
    EXPECT_EQ(m_skills.CreateSkill(u"Cut", 2, true), nullptr);
    EXPECT_EQ(m_skills.CreateSkill(u"Cut", 2), FindUniqueSkill(u"Cut", 2));
    m_skills.DeleteSkillCopies(copy->data.key);
    EXPECT_EQ(m_skills.CreateSkill(u"Cut", 1), shared);
}

TEST_F(SkillInfo, TheLastReleasedPlaceIsTakenFirst) {
    std::vector<CSkillInfo*> skills;
    for (std::size_t i = 0; i < CSkillInfoCtrl::RandomSkillLimit; ++i) {
        skills.push_back(m_skills.CreateSkill(u"RND", 0));
    }
    EXPECT_EQ(m_skills.CreateSkill(u"RND", 0), nullptr);
    m_skills.ReleaseSkill(skills[3]->data.key, skills[3]->data.id);
    m_skills.ReleaseSkill(skills[9]->data.key, skills[9]->data.id);
    EXPECT_EQ(m_skills.CreateSkill(u"RND", 0)->data.id, 0x10009);
    EXPECT_EQ(m_skills.CreateSkill(u"RND", 0)->data.id, 0x10003);
    skills[5]->flags = CSkillInfo::Unidentified;
    skills[6]->flags = CSkillInfo::Unidentified | CSkillInfo::HeldByItem;
    m_skills.DropUnheldSkills();
    EXPECT_EQ(m_skills.RandomSkills().GetCount(), 2499u);
    m_skills.ReleaseSkill(u"RND", 0);
    EXPECT_EQ(m_skills.RandomSkills().GetCount(), 2499u) << "they are shown under another name";
}

TEST_F(SkillInfo, SavesKeepIdsLevelsAndMarks) {
    CSkillInfo* const copy = m_skills.CreateSkill(u"Cut", 2, true);
    copy->flags = CSkillInfo::New;
    copy->SetEnchant(1, MakeEnchantId(3, 0, 1));
    CSkillInfo* const first = m_skills.CreateSkill(u"RND", 0);
    m_skills.CreateSkill(u"RND", 0)->subLevels[1] = -1;
    m_skills.ReleaseSkill(first->data.key, first->data.id);

    const std::vector<std::byte> saved = WriteColumns(m_skills);
    CSkillInfoCtrl loaded;
    ASSERT_EQ(ReadColumns(loaded, saved), S_OK);
    EXPECT_EQ(WriteColumns(loaded), saved);
    const CSkillInfo* const random = loaded.FindRandomSkill(u"RND", 0x10001);
    ASSERT_NE(random, nullptr);
    EXPECT_EQ(random->data.requiredShares[0], 1100);
    EXPECT_EQ(loaded.CreateSkill(u"RND", 0)->data.id, 0x10000);

    CSkillInfoCtrl copied;
    copied.CopyFrom(m_skills);
    EXPECT_EQ(WriteColumns(copied), saved);
    EXPECT_EQ(copied.FindOwn(copy), copied.FindSkillCopy(u"Cut"));
    EXPECT_EQ(copied.FindOwn(FindUniqueSkill(u"Guard", 1)), FindUniqueSkill(u"Guard", 1));

    for (std::size_t at = 0; at < saved.size(); ++at) {
        std::vector<std::byte> bad = saved;
        bad[at] ^= std::byte{0x41};
        EXPECT_TRUE(Failed(ReadColumns(loaded, bad))) << at;
        EXPECT_TRUE(Failed(ReadColumns(loaded, std::span(saved).first(at)))) << at;
        EXPECT_EQ(loaded.RandomSkills().GetCount(), 0u);
    }
    EXPECT_NE(FindUniqueSkill(u"Cut", 1), nullptr) << "the program's own stay";
}

TEST_F(SkillInfo, SavesKeepLongKeys) {
    const CSkillInfo& skill = *m_skills.CreateSkill(u"FoundAtTheEndOfTheLongestWay", 0);
    CSkillInfoCtrl loaded;
    ASSERT_EQ(ReadColumns(loaded, WriteColumns(m_skills)), S_OK);
    EXPECT_NE(loaded.FindOwn(&skill), nullptr);
}

TEST_F(SkillInfo, SavedSkillsMayBeUnknownButNotTwiceThere) {
    m_skills.CreateSkill(u"Guard", 1, true);
    m_skills.CreateSkill(u"RND", 0);
    CSkillInfo* const second = m_skills.CreateSkill(u"RND", 0);
    const std::vector<std::byte> saved = WriteColumns(m_skills);
    for (const std::int32_t id : {0x10000, 0x109C4, 5, std::numeric_limits<std::int32_t>::min()}) {
        second->data.id = id;
        CSkillInfoCtrl loaded;
        EXPECT_EQ(ReadColumns(loaded, WriteColumns(m_skills)), E_FILE_CORRUPT) << id;
    }
    second->data.id = 0x10001;
    TheGameTables().skillDefines.Clear();
    TheGameTables().skills.Release();
    CSkillInfoCtrl loaded;
    EXPECT_EQ(ReadColumns(loaded, saved), S_OK);
    EXPECT_EQ(loaded.RandomSkills().GetCount() + loaded.SkillCopies().GetCount(), 0u);
}

TEST_F(SkillInfo, SlotsCountChargesAndTurns) {
    CCharSkillData slot;
    EXPECT_EQ(slot.RecoverCharges(100), 0);
    EXPECT_EQ(slot.charges, 0);
    slot.SetSkill(FindUniqueSkill(u"Cut", 1));
    EXPECT_FALSE(slot.UseCharge(true));
    EXPECT_EQ(slot.RecoverCharges(50), 3);
    slot.charges = 4;
    slot.RecoverCharges(50);
    EXPECT_EQ(slot.charges, 5);
    slot.skill.data.own.duration = 2;
    EXPECT_TRUE(slot.UseCharge(true));
    EXPECT_EQ(slot.charges, 4);
    EXPECT_FALSE(slot.TickDuration(1));
    EXPECT_TRUE(slot.TickDuration(1));
    EXPECT_TRUE(slot.IsEmpty());
    slot.turns = -1;
    EXPECT_FALSE(slot.TickDuration(9));

    slot.SetSkill(FindUniqueSkill(u"Cut", 1));
    slot.skill.data.charges = 50;
    const std::pair<int, std::uint32_t> colors[] = {
        {12, 0xFFF85A5A}, {13, 0xFFE6DC00}, {25, 0xFFE6DC00}, {26, 0xFFFFFFFF}};
    for (const auto& [charges, color] : colors) {
        slot.charges = charges;
        EXPECT_EQ(slot.GetChargeColorArgb(), color) << charges;
    }
}

TEST_F(SkillInfo, SlotsGrowIntoTheBaseSkill) {
    CSkillInfo* const cut = FindUniqueSkill(u"Cut", 1);
    CCharSkillData slot;
    slot.SetSkill(cut, true);
    slot.skill.baseSkill = FindUniqueSkill(u"Cut", 2);
    slot.AddExp(100);
    EXPECT_EQ(slot.skill.data.level, 1) << "no threshold";
    slot.skill.data.neededExp = 102;
    slot.AddExp(1);
    EXPECT_EQ(slot.skill.data.level, 2);
    slot.Refresh({.attackPower1 = 10});
    EXPECT_EQ(slot.skill.data.atOnce.power1, 70);
    slot.SetRate(110);
    EXPECT_EQ(slot.skill.data.atOnce.power1, 70);
    EXPECT_EQ(cut->data.atOnce.power1, 60);
}

TEST_F(SkillInfo, ReleasedSkillsLeaveTheirSlots) {
    CSkillInfo* const skill = m_skills.CreateSkill(u"RND", 0);
    CCharSkillData slot;
    slot.SetSkill(skill, true);
    m_skills.ReleaseSkill(skill->data.key, skill->data.id);
    m_skills.CreateSkill(u"RND", 0);  // the next one has its place
    slot.Refresh();
    EXPECT_TRUE(slot.IsEmpty());
}

TEST_F(SkillInfo, SlotsAskForShares) {
    CCharSkillData slot;
    EXPECT_FALSE(slot.MeetsRequirements({}));
    EXPECT_FALSE(slot.HasUnmetNegativeRequirement({}));
    slot.SetSkill(FindUniqueSkill(u"Cut", 1));
    slot.skill.data.requiredApproval = 30;
    slot.skill.data.requiredShares = {-5, 10, 0, 0, 7};
    slot.skill.data.approvalChange = -99;
    slot.skill.data.shareChanges = {50, -20};
    EXPECT_TRUE(slot.MeetsRequirements({0, 10, 0, 0, 7}));
    EXPECT_FALSE(slot.MeetsRequirements({0, 10, 0, 0, 6}));
    EXPECT_FALSE(slot.HasUnmetNegativeRequirement({0, 20}));
    EXPECT_TRUE(slot.HasUnmetNegativeRequirement({0, 19}));
    EXPECT_TRUE(slot.IsUsableAt(30));
    EXPECT_FALSE(slot.IsUsableAt(29));
}

TEST_F(SkillInfo, SavedSlotsFindTheirSkills) {
    CSkillInfo* const highId = m_skills.CreateSkill(u"Guard", 1);
    highId->data.id = CSkillInfoCtrl::FirstRandomId;
    for (CSkillInfo* const skill :
         {m_skills.CreateSkill(u"RND", 0), m_skills.CreateSkill(u"Cut", 2), highId, (CSkillInfo*)nullptr}) {
        CCharSkillData slot;
        slot.SetSkill(skill, true);
        const std::vector<std::byte> saved = WriteColumns(slot);
        CCharSkillData loaded;
        ASSERT_EQ(ReadColumns(loaded, saved, m_skills, nullptr), S_OK);
        EXPECT_EQ(loaded.source, skill);
        EXPECT_EQ(loaded.charges, slot.charges);
        ASSERT_EQ(ReadColumns(loaded, saved, CSkillInfoCtrl(), nullptr), S_OK);
        EXPECT_EQ(loaded.IsEmpty(), !skill || skill->IsRandom());
    }
}
