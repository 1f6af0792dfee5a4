#pragma once

#include "../SkillFixture.h"
#include "DataChar.h"
#include "Growth.h"

/// One heroine, in a running game with the fixture's skills and items.
class HeroineFixture : public SkillFixture {
protected:
    void SetUp() override {
        SkillFixture::SetUp();
        JoinDataCharSaveParts();
        EXPECT_EQ(GetCharInfoList().CreateChar(m_define, 1, m_growth, m_hero), S_OK);
        m_hero->HealByPercent(100);
    }
    void TearDown() override {
        GetCharInfoList().ReleaseAll();
        GetItemInfoCtrl().Reset();
        GetSkillInfoCtrl().Reset();
        SkillFixture::TearDown();
    }

    const SCharDefineData m_define{.charIndex = 0, .name = u"Mira", .key = u"CH001a", .uiIndex = 1};
    const CCharGrowthTable m_growth = MakeGrowth({100});
    CCharInfo* m_hero = nullptr;
};
