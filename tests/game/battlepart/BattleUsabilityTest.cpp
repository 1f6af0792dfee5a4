#include <gtest/gtest.h>

#include <functional>

#include "battlecommon/BattleCtrl.h"

namespace {

/// A reaction of side 0 to an attack of side 1.
struct Reaction {
    Reaction() {
        actor.place = {1, 0};
        user.place = {0, 1};
        for (CBattleChar* const character : {&actor, &user}) {
            character->data = character == &actor ? &actorData : &userData;
            character->data->status.maxHp = character->data->hp = 100;
        }
        action.flags = SkillFlag::Active | SkillFlag::Attack;
        action.usage = SkillUsage::Action;
        answer.level = 1;
        answer.usage = SkillUsage::Reaction;
        answer.hpThreshold = -1;
    }

    bool Can() {
        CSkillInfo actionSkill, answerSkill;
        actionSkill.data = action;
        answerSkill.data = answer;
        CCharSkillData actionSlot, answerSlot;
        actionSlot.SetSkill(&actionSkill, true);
        answerSlot.SetSkill(&answerSkill, true);
        return ctrl.CanReactWith(hasAction ? &actionSlot : nullptr, &actor, side, &answerSlot, user);
    }

    CBattleCtrl ctrl;
    CCharInfo actorData, userData;
    CBattleChar actor, user;
    SSkillData action, answer;
    bool hasAction = true;
    std::int32_t side = 1;
};

}  // namespace

TEST(BattleUsability, ReactionsAnswerWhatTheyAreFor) {
    struct Case {
        const char* what;
        std::function<void(Reaction& reaction)> change;
        bool can;
    };
    const auto usage = [](std::int32_t bits) { return [bits](Reaction& r) { r.answer.usage |= bits; }; };
    const Case cases[] = {
        {"any action", [](Reaction&) {}, true},
        {"no reaction at all", [](Reaction& r) { r.answer.usage = SkillUsage::Action; }, false},
        {"its level is sealed", [](Reaction& r) { r.answer.level = 0; }, false},
        {"from behind", [](Reaction& r) { r.answer.flags = SkillFlag::FromBackRow; }, true},
        {"only from behind", [](Reaction& r) { r.answer.flags = SkillFlag::FromBackRow, r.user.place.slot = 0; },
         false},
        {"in the own turn", usage(SkillUsage::OwnTurn), false},
        {"in the other turn", usage(SkillUsage::OtherTurn), true},
        {"an attack", usage(0x400), true},
        {"a recovery", usage(0x800), false},
        {"a recovery or an attack", usage(0xC00), true},
        {"songs and attacks, but the action is chained",
         [](Reaction& r) { r.answer.usage |= 0x2400, r.action.flags |= SkillFlag::Chained; }, false},
        {"chained ones as well", [](Reaction& r) { r.answer.usage |= 0x42400, r.action.flags |= SkillFlag::Chained; },
         true},
        {"an action of no kind", [](Reaction& r) { r.answer.usage |= 0x400, r.action.flags = 0; }, false},
        {"whatever there is", [](Reaction& r) { r.answer.usage |= 0x3FC00, r.action.flags = 0; }, true},
        {"an active skill", usage(SkillUsage::Action), true},
        {"a skill of the phase's end", usage(SkillUsage::PhaseEnd), false},
        {"a reaction counts for each time",
         [](Reaction& r) { r.answer.usage |= SkillUsage::PhaseEnd, r.action.usage = SkillUsage::Reaction; }, true},
        {"nothing to answer", [](Reaction& r) { r.answer.usage |= 0x400, r.hasAction = false; }, false},
        {"somebody who is hurt",
         [](Reaction& r) { r.answer.hpThreshold = 30, r.hasAction = false, r.actorData.hp = 30; }, true},
        {"not hurt enough", [](Reaction& r) { r.answer.hpThreshold = 30, r.hasAction = false, r.actorData.hp = 31; },
         false},
        {"hurt, but an action is answered", [](Reaction& r) { r.answer.hpThreshold = 30, r.actorData.hp = 1; }, false},
        {"the dead need a revival",
         [](Reaction& r) { r.answer.hpThreshold = 30, r.hasAction = false, r.actorData.hp = 0; }, false},
        {"an action that no breaking one may answer",
         [](Reaction& r) {
             r.action.effects = SkillEffect::NotAnsweredByBreaking, r.answer.effects = SkillEffect::Breaks;
         },
         false},
    };
    for (const Case& each : cases) {
        Reaction reaction;
        each.change(reaction);
        EXPECT_EQ(reaction.Can(), each.can) << each.what;
    }
}
