#include "battlecommon/BattleAudience.h"

#include <gtest/gtest.h>

#include "battlecommon/BattleParam.h"

namespace {

SAudiencePeople MakePeople(std::int16_t total, const AudienceShares& shares) {
    SAudiencePeople people;
    people.total = total;
    people.shares = shares;
    return people;
}

}  // namespace

TEST(BattleAudience, SharesFollowWishesAsFarAsThereIsRoom) {
    struct Case {
        const char* what;
        std::int16_t total;
        AudienceShares shares;
        std::int32_t delta;
        AudienceShares changes;
        AudienceShares expected;
    };
    const Case cases[] = {
        {"new friends come from the rest", 100, {0, 0, 0, 0, 100}, 0, {10, 20}, {10, 20, 0, 0, 70}},
        {"only as many as there are", 100, {40, 40, 0, 0, 20}, 0, {0, 0, 30, 10}, {40, 40, 15, 5, 0}},
        {"whoever leaves joins the rest", 100, {40, 40, 0, 0, 20}, 0, {-50, 0}, {0, 40, 0, 0, 60}},
        {"too many: each gives a quarter", 100, {50, 40, 30, 22, 0}, 0, {}, {38, 30, 20, 12, 0}},
        {"no room: a wish changes nothing", 100, {50, 50, 0, 0, 7}, 0, {0, 0, 5}, {50, 50, 0, 0, 7}},
        {"more people", 100, {40, 40, 0, 0, 20}, 50, {0, 0, 60}, {40, 40, 60, 0, 10}},
        {"fewer people", 100, {40, 40, 0, 0, 20}, -30, {}, {36, 34, 0, 0, 0}},
    };
    for (const Case& each : cases) {
        SAudiencePeople people = MakePeople(each.total, each.shares);
        people.AddTotal(each.delta, each.changes);
        EXPECT_EQ(people.shares, each.expected) << each.what;
    }
}

TEST(BattleAudience, KeepsItsHeadCountInRange) {
    struct Case {
        std::int16_t from, to, total;
        std::array<std::int16_t, 3> expected;
    };
    const Case cases[] = {
        {500, 100, -1, {100, 500, 100}},
        {10, 20'000, 30, {40, 9999, 40}},
        {50, -1, 200, {50, 9999, 200}},
    };
    for (const Case& each : cases) {
        SAudiencePeople people;
        people.SetRange(each.from, each.to, each.total);
        EXPECT_EQ((std::array{people.minimum, people.maximum, people.total}), each.expected);
    }
    SAudiencePeople people;
    people.AddTotal(2'000'000'000, {});
    EXPECT_EQ(people.total, 9999);
    people.AddTotal(-2'000'000'000, {});
    EXPECT_EQ(people.total, 40);
}

TEST(BattleAudience, EffectsChangeWhatActionsChange) {
    CSkillInfo source;
    source.data.own.audiencePercents[0] = 50;
    source.data.own.audiencePercents[1] = -100;
    source.data.own.duration = 2;
    CCharSkillData song;
    song.SetSkill(&source, true);
    song.UseCharge(true);

    CBattleParam param;
    std::int32_t approval = 10, total = 40;
    AudienceShares shares{10, -10, 30'000};
    param.ApplyAudienceModifiers(approval, shares, total);
    EXPECT_EQ(total, 0) << "without a modifier";

    param.audience.AddEffect(song);
    total = 40;
    param.ApplyAudienceModifiers(approval, shares, total);
    EXPECT_EQ(approval, 0);
    EXPECT_EQ(shares, (AudienceShares{15, -15, 32'767}));
    EXPECT_EQ(total, 20);
    param.audience.CountDownEffects();
    EXPECT_EQ(param.audience.modifiers[0].percent, 50);
    param.audience.CountDownEffects();
    EXPECT_EQ(param.audience.modifiers[0].percent, 0);
    EXPECT_TRUE(param.audience.effects.empty());
}
