#include "battlecommon/BattleParam.h"

#include <gtest/gtest.h>

TEST(BattleParam, RefusesWhatDoesNotExist) {
    CBattleParam param;
    EXPECT_EQ(param.SetMode(5, 0), E_INVALIDARG);
    EXPECT_EQ(param.SetMode(2, -1), S_OK);
    EXPECT_EQ(param.phaseLimit, 0xFFFFFFFF);
    param.SetPhaseLimit(-1);
    EXPECT_EQ(param.phaseLimit, 1000u);
    EXPECT_EQ(param.SetInitiative(4), E_INVALIDARG);
    EXPECT_EQ(param.SetField(41), E_INVALIDARG);
    EXPECT_EQ(param.SetField(-1, std::u16string(100, u'x')), S_OK);
    EXPECT_EQ(param.fieldName.size(), 63u);
    EXPECT_EQ(param.SetMember(2, 0, nullptr), E_INVALIDARG);
    EXPECT_EQ(param.SetMember(0, -1, nullptr), E_INVALIDARG);
    EXPECT_EQ(param.SetSidePartner(0, true, false, nullptr), E_INVALIDARG);
    param.AddAudience(2'000'000'000);
    EXPECT_EQ(param.approval, 100);
    param.SetAudience(30);
    EXPECT_EQ(param.GetAudienceShare(1), 70);
}

TEST(BattleParam, NothingOfTheLastBattleIsLeft) {
    CBattleParam param;
    param.song = {5, 6};
    param.money = 7;
    param.phaseCount = 8;
    param.result = BattleResult::Victory;
    param.ResetProgress();
    EXPECT_EQ(param.song, (std::array{0, 0}));
    EXPECT_EQ(param.money, 0);
    EXPECT_EQ(param.phaseCount, 0u);
    EXPECT_EQ(param.result, BattleResult::Draw);
}
