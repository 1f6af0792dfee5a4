#include "battlecommon/BattleCtrl.h"

#include "../SkillFixture.h"
#include "BattleReactionSets.h"
#include "Growth.h"
#include "RulesBattle.h"
#include "TestTexture.h"

namespace {

class BattleCtrl : public SkillFixture {
protected:
    void SetUp() override {
        SkillFixture::SetUp();
        JoinDataCharSaveParts();
        EXPECT_EQ(m_character.Init(m_define, m_growth, 1), S_OK);
        m_character.HealByPercent(100);
        EXPECT_EQ(m_ctrl.Begin(BattleScripts::Leave), S_OK);
        EXPECT_EQ(m_ctrl.SetupMembers(0, 0, &m_character, false), S_OK);
        m_ctrl.currentSide = 0;
        m_ctrl.timing = BattleTiming::Attack;
    }
    void TearDown() override {
        m_ctrl.End();
        GetItemInfoCtrl().Reset();
        SkillFixture::TearDown();
    }

    const SCharDefineData m_define;
    const CCharGrowthTable m_growth = MakeGrowth({100});
    CCharInfo m_character;
    CBattleCtrl m_ctrl;
};

}  // namespace

TEST(BattleRules, EndsEveryBattleTheSameWayAgain) {
    JoinDataCharSaveParts();
    CBattleCtrl used;
    for (std::uint32_t seed = 1; seed <= 60; ++seed) {
        SCOPED_TRACE(seed);
        CBattleCtrl fresh;
        const CRulesBattle::SOutcome first = CRulesBattle(seed).Play(fresh);
        EXPECT_TRUE(first.isValid);
        EXPECT_EQ(CRulesBattle(seed).Play(used), first);
    }
}

TEST_F(BattleCtrl, GivesBackWhatWasChosenButNotUsed) {
    CSkillInfo heal;
    heal.data.charges = 1;
    CItemInfo* potion = nullptr;
    EXPECT_EQ(GetItemInfoCtrl().AddItemByName(u"Potion", false, 1, &potion, BagContainer), S_OK);
    potion->skill = &heal;
    CBattleChar& user = *m_ctrl.GetChar(0, 0);
    for (const bool isUsed : {false, true}) {
        potion->SubCount(1);
        user.SetActionRecord(potion);
        GetItemInfoCtrl().DeleteEmptyStacks(BagContainer, nullptr);
        user.Set(BattleCharFlag::JustStepped);  // she can't act in this turn
        if (isUsed) {
            user.useItemSkill.UseCharge(true);
        }
        m_ctrl.EndTurn();
        CItemInfo* const left = GetItemInfoCtrl().Find(BagContainer, u"Potion");
        EXPECT_EQ(left ? left->count : 0, isUsed ? 0 : 1);
    }
}

TEST_F(BattleCtrl, KeepsNoPicturesForTheNextBattle) {
    EXPECT_TRUE(TheEsoTextures.Get(u"besg.arc", u"flash.png", CTestTexture::Shared));
    m_ctrl.End();
    EXPECT_EQ(TheEsoTextures.Count(), 0u);
}

TEST_F(BattleCtrl, NobodyActsWithoutACharge) {
    CSkillInfo cut;
    cut.data.level = 1;
    cut.data.charges = 1;
    cut.data.usage = SkillUsage::Action;
    cut.data.targetType = static_cast<std::int32_t>(SkillTarget::Self);
    EXPECT_EQ(m_character.SetSkill(0, &cut, true), S_OK);
    CBattleChar& actor = *m_ctrl.GetChar(0, 0);
    EXPECT_TRUE(actor.SelectSkill(0));
    actor.currentSkill = actor.GetSelectedSkill();
    EXPECT_EQ(m_ctrl.FindNextActor(), &actor);
    actor.currentSkill->UseCharge(true);
    EXPECT_EQ(m_ctrl.FindNextActor(), nullptr);
}

TEST_F(BattleCtrl, OnlyASkillThatBuildsOnAnotherGoesOnByItself) {
    CSkillInfo song, base;
    song.data.level = base.data.level = 1;
    EXPECT_EQ(m_character.SetSkill(0, &song, true), S_OK);
    CBattleChar& actor = *m_ctrl.GetChar(0, 0);
    EXPECT_TRUE(actor.SelectSkill(0));
    for (CSkillInfo* const from : {static_cast<CSkillInfo*>(nullptr), &base}) {
        actor.currentSkill = actor.GetSelectedSkill();
        actor.currentSkill->skill.baseSkill = from;
        EXPECT_EQ(actor.CommitAction(true), from != nullptr);
        EXPECT_EQ(actor.GetContinuedSkill() != nullptr, from != nullptr);
    }
}

TEST_F(BattleCtrl, HealsWhoStandsWhereHeStandsNow) {
    CSkillInfo heal;
    heal.data.atOnce.heal = 30;
    CCharSkillData slot;
    slot.SetSkill(&heal, true);
    CBattleChar& healer = *m_ctrl.GetChar(0, 0);
    healer.SetTargetFromSkill(&slot);
    EXPECT_EQ(m_ctrl.SwapSlots(0, 0, 2), S_OK);
    EXPECT_EQ(m_ctrl.BuildActionRecords(healer, slot, {}), S_OK);
    EXPECT_EQ(m_ctrl.GetActionRecord(0, 2)->target, &healer);
    EXPECT_EQ(m_ctrl.CountFilledRecords(0), 1);
}

TEST_F(BattleCtrl, WhoWasChosenFromBothSidesStaysTheTarget) {
    CSkillInfo gift;
    gift.data.targetType = static_cast<std::int32_t>(SkillTarget::Chosen);
    CCharSkillData slot;
    slot.SetSkill(&gift, true);
    CBattleChar& actor = *m_ctrl.GetChar(0, 0);
    actor.currentSkill = &slot;
    actor.target = {0, 0};
    actor.UpdateTarget();
    EXPECT_TRUE(m_ctrl.HasValidTarget(actor, &slot));
}

TEST_F(BattleCtrl, HelpForOneBehindTheFrontNeedsOneWhoWasChosen) {
    EXPECT_EQ(m_ctrl.SetupMembers(0, 1, &m_character, false), S_OK);
    CSkillInfo help;
    help.data.targetType = static_cast<std::int32_t>(SkillTarget::OwnBack);
    CCharSkillData slot;
    slot.SetSkill(&help, true);
    CBattleChar& actor = *m_ctrl.GetChar(0, 0);
    actor.SetTargetFromSkill(&slot);
    EXPECT_FALSE(m_ctrl.HasValidTarget(actor, &slot));
    actor.target = {0, 1};
    EXPECT_TRUE(m_ctrl.HasValidTarget(actor, &slot));
}

TEST_F(BattleCtrl, AReactionToAGuardThatIsGoneIsntHeldOff) {
    CSkillInfo shield;
    shield.data.flags = SkillFlag::Guard;
    shield.data.level = shield.data.charges = 1;
    CCharInfo foe;
    EXPECT_EQ(foe.Init(m_define, m_growth, 1), S_OK);
    foe.HealByPercent(100);
    EXPECT_EQ(foe.SetBattleItem(0, &shield, true), S_OK);
    EXPECT_EQ(m_ctrl.SetupMembers(1, 0, &foe, false), S_OK);
    CBattleChar& target = *m_ctrl.GetChar(1, 0);
    EXPECT_TRUE(target.SelectItem(0));
    CBattleChar& actor = *m_ctrl.GetChar(0, 0);
    actor.linked = &target;

    CSkillInfo stab;
    stab.data.flags = SkillFlag::Active;
    stab.data.atOnce.power1 = 30;
    stab.data.targetType = static_cast<std::int32_t>(SkillTarget::Linked);
    CCharSkillData slot;
    slot.SetSkill(&stab, true);
    for (const bool isBroken : {false, true}) {
        target.Set(BattleCharFlag::GuardBroken, isBroken);
        EXPECT_EQ(m_ctrl.BuildActionRecords(actor, slot, {}), S_OK);
        EXPECT_EQ(m_ctrl.GetActionRecord(1, 0)->guardItem == nullptr, isBroken);
    }
    m_ctrl.End();  // before the foe goes
}

TEST_F(BattleCtrl, AnActionWithoutASingleTargetHasNoPreview) {
    CSkillInfo wave;
    wave.data.atOnce.power1 = 30;
    EXPECT_EQ(m_character.SetSkill(0, &wave, true), S_OK);
    CBattleChar& actor = *m_ctrl.GetChar(0, 0);
    EXPECT_TRUE(actor.SelectSkill(0));
    actor.PreviewOwnAction(&actor, &actor);
    EXPECT_EQ(actor.preview.attack[0], 30);
    actor.PreviewOwnAction(nullptr, nullptr);
    EXPECT_EQ(actor.preview.attack[0], 0);
}

/// Her last target was a foe with ten times the HP.
TEST_F(BattleCtrl, AnAnswersPreviewIsForWhomItAnswers) {
    CSkillInfo balm;
    balm.data.flags = SkillFlag::Recovery;
    balm.data.usage = SkillUsage::Reaction;
    balm.data.targetType = static_cast<std::int32_t>(SkillTarget::Linked);
    balm.data.level = balm.data.charges = 1;
    balm.data.hpThreshold = 100;
    balm.data.atOnce.healPercent = 50;
    const CCharGrowthTable strong = MakeGrowth({1000});
    CCharInfo foe, healer;
    EXPECT_EQ(foe.Init(m_define, strong, 1), S_OK);
    EXPECT_EQ(healer.Init(m_define, m_growth, 1), S_OK);
    EXPECT_EQ(healer.SetSpecialSkill(0, &balm, true), S_OK);
    foe.HealByPercent(100);
    healer.HealByPercent(100);
    EXPECT_EQ(m_ctrl.SetupMembers(0, 1, &healer, false), S_OK);
    EXPECT_EQ(m_ctrl.SetupMembers(1, 0, &foe, false), S_OK);
    CBattleChar& user = *m_ctrl.GetChar(0, 1);
    EXPECT_TRUE(user.SelectSpecialSkill(0));
    user.currentSkill = user.GetSelectedSpecialSkill();
    user.target = {1, 0};
    m_ctrl.currentTarget = m_ctrl.GetChar(0, 0);
    SReactionSet set{.kind = ReactionKind::After};
    EXPECT_TRUE(BattleGatherReactions(m_ctrl, {}, set));
    EXPECT_EQ(user.preview.heal, 50);
    m_ctrl.End();  // before the others go
}

/// Whoever stands alone has all places of her side, and the computer aims at any of them.
TEST_F(BattleCtrl, WhoStandsAloneLosesHerEffectsWhereverSheIsHit) {
    EXPECT_EQ(m_ctrl.SetupMembers(0, 0, &m_character, true), S_OK);
    CSkillInfo help;
    CCharSkillData effect;
    effect.SetSkill(&help, true);
    effect.turns = 3;
    for (const std::int32_t slot : {0, 2}) {
        m_character.AddBuff(effect, true, true);
        m_ctrl.EndActionPhase();
        EXPECT_FALSE(m_character.Buffs().empty()) << "it ages once, not in each of her places";
        m_ctrl.GetChar(0, slot)->Set(BattleCharFlag::LosesEffects);
        m_ctrl.EndActionPhase();
        EXPECT_TRUE(m_character.Buffs().empty()) << slot;
    }
}

TEST_F(BattleCtrl, WhatGoesOnCanAnswerAgainInTheNextPhase) {
    CCharSkillData& skill = m_ctrl.GetChar(0, 0)->continuedSkill;
    skill.used = true;
    m_ctrl.EndActionPhase();
    EXPECT_FALSE(skill.used);
}

TEST_F(BattleCtrl, ListenersLeaveStylesThatNobodyHas) {
    std::array<CSkillInfo, 2> skills;
    for (std::int32_t style = 0; style < 2; ++style) {
        skills[static_cast<std::size_t>(style)].data.owner = style;
        EXPECT_EQ(m_character.SetSkill(static_cast<std::size_t>(style), &skills[static_cast<std::size_t>(style)], true),
                  S_OK);
    }
    AudienceShares changes;
    EXPECT_TRUE(m_ctrl.CalcAudienceShift({40, 20, 10, 7, 0}, changes));
    EXPECT_EQ(changes, (AudienceShares{4, 4, -5, -3, 0}));
    EXPECT_FALSE(m_ctrl.CalcAudienceShift({40, 20, 1, 0, 0}, changes)) << "the last listener stays";
    skills[0].data.owner = 2;
    EXPECT_EQ(m_character.SetSkill(0, &skills[0], true), S_OK);
    EXPECT_FALSE(m_ctrl.CalcAudienceShift({3, 20, 10, 0, 0}, changes)) << "one can't be divided by two";
}

TEST_F(BattleCtrl, ASkillHasItsActorsRankWhenItHits) {
    CSkillInfo cut;
    cut.data.rankTop = 40;
    cut.data.atOnce.power1 = 100;
    EXPECT_EQ(m_character.SetSkill(0, &cut, true), S_OK);
    CBattleChar& actor = *m_ctrl.GetChar(0, 0);
    CCharSkillData& skill = *m_character.GetSkillSlot(0);
    SBattleAudience audience;
    for (const auto& [counter, damage] : {std::pair{0, 90}, {40, 130}, {20, 110}}) {
        actor.rankCounter = counter;
        EXPECT_EQ(m_ctrl.BuildActionRecords(actor, skill, audience), S_OK);
        m_ctrl.ApplyEffects(true, actor, skill, audience);
        EXPECT_EQ(m_ctrl.SimulateAll(skill, actor, audience), S_OK);
        EXPECT_EQ(m_ctrl.GetActionRecord(0, 0)->attack[0], damage);
    }
}
