#include "battlescript/BattleSkillChoice.h"

#include <gtest/gtest.h>

#include "app/CrtRand.h"
#include "battlecommon/BattleSkill.h"

TEST(BattleSkillChoice, RanksFiveValues) {
    EXPECT_EQ(BtlScriptRankFive({3, 7, 7, 0, 1}), (std::array<std::size_t, 5>{1, 2, 0, 4, 0}));
    EXPECT_EQ(BtlScriptRankFive({-5, 0, 0, 0, 0}), (std::array<std::size_t, 5>{}));
}

TEST(BattleSkillChoice, FollowsAudienceAndTaste) {
    std::array<CSkillInfo, 3> skills;
    std::array<CCharSkillData, 4> slots;
    std::array<const CCharSkillData*, 5> candidates{};  // the last place has no skill
    for (std::size_t i = 0; i < slots.size(); ++i) {
        if (i < skills.size()) {
            skills[i].data.level = static_cast<std::int16_t>(i == 1 ? 9 : 1);
            skills[i].data.flags = SkillFlag::Attack;
            slots[i].SetSkill(&skills[i]);
        }
        candidates[i] = &slots[i];
    }
    EXPECT_EQ(BtlScriptChooseStrongest(candidates), 2);
    EXPECT_EQ(BtlScriptChooseStrongest(std::span(candidates).last(2)), 3);
    EXPECT_EQ(BtlScriptAiChooseSkill({}, std::span(candidates).first(1)), 1);
    EXPECT_EQ(BtlScriptAiChooseSkill({}, std::span(candidates).last(2)), 0);

    slots[0].skill.data.shareChanges[0] = -5;  // takes listeners of the first group
    slots[2].skill.data.shareChanges[1] = -5;
    EXPECT_EQ(BtlScriptChooseByAudience({10, 20, 30, 0, 0}, candidates), 2);
    EXPECT_EQ(BtlScriptChooseByAudience({20, 10, 30, 0, 0}, candidates), 0);
    CrtSrand(1);  // the first draw asks the audience
    EXPECT_EQ(BtlScriptAiChooseSkill({10, 20, 30, 0, 0}, candidates), 3);
}
