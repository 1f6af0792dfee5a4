#include "SkillFixture.h"

namespace {

SSkillData MakeUnique(std::u16string_view key, std::int16_t level, std::int32_t power) {
    SSkillData skill;
    skill.id = level;
    skill.name = skill.key = key;
    skill.level = level;
    skill.charges = 5;
    skill.flags = SkillFlag::Active | SkillFlag::Attack;
    skill.atOnce.power1 = power;
    return skill;
}

}  // namespace

void SkillFixture::SetUp() {
    DataCharFixture::SetUp();
    SGameTables& tables = TheGameTables();
    Put("unjudge.bin", std::vector<SUnjudgeName>{{u"never"}, {u"Strange"}});
    EXPECT_EQ(tables.unjudgeNames.Load(u"unjudge.bin", u"unjudge.bin"), S_OK);

    Put("skills.bin", std::vector{MakeUnique(u"Cut", 1, 60), MakeUnique(u"Cut", 2, 80), MakeUnique(u"Guard", 1, 5)});
    EXPECT_EQ(tables.skills.Load({u"skills.bin"}), S_OK);

    SAbility_MainData main;
    main.abilityName = u"Main";
    main.level = 1;
    main.charges = 10;
    main.flags = SkillFlag::Active | SkillFlag::Attack;
    main.atOnce.power1 = 200;
    main.requiredShares[0] = 1000;
    Put("main.bin", std::vector{main});
    EXPECT_EQ(tables.abilities.main.Load({u"main.bin"}), S_OK);

    SAbility_SubData sub;
    sub.abilityName = u"Sub";
    sub.level = 1;
    sub.requiredSharesPercent = 10;
    sub.powerPercent = 50;
    sub.states = 4;
    Put("sub.bin", std::vector{sub});
    EXPECT_EQ(tables.abilities.sub.Load({u"sub.bin"}), S_OK);

    SSkillDefine define{.id = 7, .name = u"Ember", .key = u"RND", .unjudgeIndex = 1, .enchantCategory = 1};
    define.mainAbilityName = u"Main";
    define.mainAbilityLevel = 1;
    define.subAbilities[0] = define.subAbilities[1] = {u"Sub", 1, 1, 100};
    SSkillDefine longKey = define;
    longKey.key = u"FoundAtTheEndOfTheLongestWay";
    Put("defines.bin", std::vector{define, SSkillDefine{.key = u"Broken"}, longKey});
    EXPECT_EQ(tables.skillDefines.Load({u"defines.bin"}), S_OK);

    const SItemData potion{.id = 1, .name = u"Potion", .bagStackLimit = 20};
    const SItemData sword{.id = 2, .name = u"Sword", .unjudgeIndex = 1, .kind = 4};
    const SItemData herb{.id = 3, .name = u"Herb", .unjudgeIndex = 1, .bagStackLimit = 20};
    Put("items.bin", std::vector{potion, sword, herb});
    EXPECT_EQ(tables.items.Load({u"items.bin"}), S_OK);
}

void SkillFixture::TearDown() {
    ReleaseDataChar();
    DataCharFixture::TearDown();
}
