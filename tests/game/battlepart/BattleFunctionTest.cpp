#include "battlecommon/BattleFunction.h"

#include <gtest/gtest.h>

#include <functional>

#include "battlecommon/BattleChar.h"
#include "battlecommon/BattleSkill.h"

namespace {

/// An attack of 100 on somebody with 1000 HP.
struct Hit {
    Hit() {
        for (CCharInfo* const character : {&actor, &target}) {
            character->define = &define;
            character->status.maxHp = 1000;
            character->hp = 1000;
            character->status.attributeRate.fill(100);
        }
        skill.data.atOnce.power1 = 100;
    }

    SBattleDamage Calc(std::int32_t boost = 0) const {
        return CalcBattleDamage({.actor = &actor,
                                 .skill = &skill,
                                 .target = &target,
                                 .guard = isGuarded ? &guard : nullptr,
                                 .boost = boost},
                                coefficients);
    }

    SCharDefineData define;
    CCharInfo actor, target;
    CSkillInfo skill, guard;
    bool isGuarded = false;
    CCoefficientLoader coefficients;
};

void Guard(Hit& hit) {
    hit.isGuarded = true;
}

}  // namespace

TEST(BattleFunction, CalculatesDamage) {
    struct Case {
        const char* what;
        std::function<void(Hit& hit)> change;
        std::int32_t net;
    };
    const Case cases[] = {
        {"power alone", [](Hit&) {}, 100},
        {"no power, no damage", [](Hit& hit) { hit.skill.data.atOnce.power1 = 0, hit.actor.status.attack1 = 50; }, 0},
        {"with the actor's attack and amplifier",
         [](Hit& hit) { hit.actor.status.attack1 = 50, hit.actor.status.amplifier = 60; }, 165},
        {"its defence doesn't help without a guard", [](Hit& hit) { hit.target.status.defence1 = 80; }, 100},
        {"but behind one",
         [](Hit& hit) { Guard(hit), hit.target.status.defence1 = 80, hit.guard.data.atOnce.power1 = 10; }, 50},
        {"a share of the HP", [](Hit& hit) { hit.skill.data.atOnce = {.hpShare1 = 150}, hit.target.hp = 700; }, 700},
        {"a weakness", [](Hit& hit) { hit.skill.data.attributes = 1, hit.target.status.attributeRate[0] = 150; }, 150},
        {"a weakness and a resistance",
         [](Hit& hit) {
             hit.skill.data.attributes = 0x8003;
             hit.target.status.attributeRate[0] = 150, hit.target.status.attributeRate[1] = 50;
         },
         75},
        {"executed", [](Hit& hit) { hit.target.hp = 100, hit.skill.data.atOnce.execute = 11; }, 1000},
        {"not quite", [](Hit& hit) { hit.target.hp = 100, hit.skill.data.atOnce.execute = 10; }, 100},
        {"healing", [](Hit& hit) { hit.skill.data.atOnce = {.heal = 50, .healPercent = 10}; }, -150},
        {"immune, but it can be healed",
         [](Hit& hit) { hit.define.defineFlags = 0x40, hit.skill.data.atOnce.heal = 30; }, -30},
        {"a state can lift that",
         [](Hit& hit) { hit.define.defineFlags = 0x40, hit.target.status.effectFlags = 1 | 2; }, 100},
        {"a huge hit stays huge",
         [](Hit& hit) { hit.skill.data.atOnce.power1 = 2'000'000'000, hit.actor.status.amplifier = 99'999; },
         9'999'999},
        {"a coefficient column that the table doesn't have", [](Hit& hit) { hit.skill.data.coefficient = 15; }, 100},
    };
    for (const Case& each : cases) {
        Hit hit;
        each.change(hit);
        const SBattleDamage damage = hit.Calc();
        EXPECT_EQ(damage.net, each.net) << each.what;
        EXPECT_EQ(damage.finishing, damage.net >= static_cast<std::int32_t>(hit.target.hp)) << each.what;
    }
}

TEST(BattleFunction, GuardsTakeTheirPart) {
    Hit hit;
    Guard(hit);
    hit.skill.data.owner = 2;
    hit.skill.data.guardRates = {50, 0, 0, 0, 0, 0, 0, 0, 20};   // pierce, drain
    hit.guard.data.guardRates = {0, 0, 0, 40, 0, 0, 30, 10, 0};  // against style 2, reflect, absorb
    const SBattleDamage damage = hit.Calc();
    EXPECT_EQ(damage.guardBlock[0], 20);
    EXPECT_EQ(damage.reflect[0], 15);
    EXPECT_EQ(damage.absorb[0], 5);
    EXPECT_EQ(damage.drain[0], 16);
    EXPECT_EQ(damage.net, 80 + 16 - 5);
    EXPECT_EQ(hit.Calc(100).attack[0], 100);
    EXPECT_EQ(hit.Calc(100).total, 80);
    EXPECT_EQ(hit.Calc(101).total, 160);
}

TEST(BattleFunction, NobodyFallsByWhatComesBack) {
    Hit hit;
    CBattleChar actor, target;
    actor.data = &hit.actor;
    target.data = &hit.target;
    hit.actor.hp = 10;
    CCharSkillData slot;
    slot.SetSkill(&hit.skill, true);

    SBattleActionResult record;
    record.target = &target;
    record.total = 300;
    record.reflect = {50, 0};
    CBattleFunction().Apply(record, actor, slot);
    EXPECT_EQ(hit.target.hp, 700u);
    EXPECT_EQ(hit.actor.hp, 1u);

    hit.target.hp = 0;
    record.reviveHeal = 40;
    CBattleFunction().Apply(record, actor, slot);
    EXPECT_EQ(hit.target.hp, 0u) << "the skill revives nobody";
    slot.skill.data.effects = SkillEffect::Revives;
    record.total = 0;
    CBattleFunction().Apply(record, actor, slot);
    EXPECT_EQ(hit.target.hp, 40u);
    EXPECT_EQ(CBattleFunction().CalcNet(record).target, -40) << "that is what numbers and bars show";
}
