// The story's commands for the party, on the sample's heroines.
#include "AppFolders.h"
#include "ApsCharacter.h"
#include "ApsGeneral.h"
#include "DataChar.h"
#include "GameTables.h"
#include "SaveParts.h"
#include "ScriptTest.h"
#include "SlotRules.h"
#include "partylist/StdPartyInfo.h"
#include "skillinfo/AbilityTrees.h"

namespace {

std::u16string reports;

int TakeReport(LogType /*type*/, const char16_t* text) {
    reports += text;
    return 0;
}

class PartyCommands : public ScriptTest {
protected:
    static void SetUpTestSuite() { JoinSaveParts(); }
    void SetUp() override {
        AppFolders().data = FromUtf8(KESTROVA_SAMPLE_GAME) + u"/data/";
        ASSERT_EQ(LoadDataChar(), S_OK);
        ASSERT_EQ(LoadAbilityTrees(), S_OK);
        ScriptTest::SetUp();
        commands.Add(ApsCharacterCommands());
        commands.Add(ApsGeneralPartyCommands());
    }
    void TearDown() override {
        LogSetHandler(nullptr);
        TheStdParty.Clear();
        TheLocalSaveData().Reset();
        ReleaseDataChar();
        ScriptTest::TearDown();
    }

    void NewGame() {
        TheStdParty.Clear();
        GetCharInfoList().ReleaseAll();
        GetSkillInfoCtrl().Reset();
        ASSERT_EQ(Run("heroines-create\nparty-join 0\nparty-join 1\nyield"), TaskResult_Yield);
        reports.clear();
    }
    /// The heroines' numbers, '-' for an empty place.
    static std::string Places() {
        std::string places;
        for (const CCharInfo* const member : TheStdParty.Members()) {
            places += member ? static_cast<char>('0' + member->define->charIndex) : '-';
        }
        return places;
    }
};

}  // namespace

TEST_F(PartyCommands, PutHeroinesIntoTheirPlaces) {
    const struct {
        std::string script;
        std::string places;
        std::u16string_view report;
    } cases[] = {
        {"party-place 2, 0", "-10-", u""},
        {"party-place 1, 0", "-0--", u""},
        {"party-place 0, -1", "-1--", u""},
        {"party-place 4, 0", "01--", u"ロール指定が不正です。"},
        {"party-place 2, 4", "01--", u"角色番号が不正です。"},
        {"party-join 1", "01--", u""},
        {"party-join 3\nparty-join 2\nparty-leave 0\nparty-join 0", "0132", u""},
        {"party-join 2\nparty-join 3\nparty-join 0", "0123", u""},
        {"party-join -1", "01--", u"角色番号が不正です。"},
        {"character-delete 0\nparty-join 0", "-1--", u"角色 \"CH001a\" は存在していません。"},
        {"character-delete 3", "01--", u""},
        {"heal 7, 50", "01--", u"角色番号が不正です。"},
    };
    LogSetHandler(TakeReport);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.script);
        NewGame();
        EXPECT_EQ(Run(c.script + "\nset a, 7\nyield"), TaskResult_Yield);
        EXPECT_EQ(Places(), c.places);
        EXPECT_TRUE(c.report.empty() ? reports.empty() : reports.find(c.report) != reports.npos) << ToUtf8(reports);
        EXPECT_EQ(Value(u"a"), 7) << "the story goes on";
        Value(u"a") = 0;
    }
}

TEST_F(PartyCommands, WhatADeletedHeroineWoreStaysWithTheParty) {
    NewGame();
    CItemInfo* ring = nullptr;
    ASSERT_EQ(GetItemInfoCtrl().AddUniqueItemByName(u"港口戒指", false, &ring, BagContainer), S_OK);
    ASSERT_EQ(WearItem(*TheStdParty.GetMember(0), 0, ring), S_OK);
    Run("character-delete 0\nyield");
    EXPECT_TRUE(MayWearItem(*TheStdParty.GetMember(1), *ring));
}

TEST_F(PartyCommands, WhatAHeroineTakesOffIsThereAlsoWhenChaptersCreateTheHeroinesAgain) {
    NewGame();
    Run("heroines-create\nyield");
    CCharInfo& alicia = *TheStdParty.GetMember(0);
    CSkillInfo* const skill = alicia.GetSkillSlot(0)->source;
    ASSERT_EQ(PutSkill(alicia, 0, nullptr), S_OK);
    EXPECT_EQ(ListStoredSkills(), std::vector{skill});
}

TEST_F(PartyCommands, AHeroineComesBackAtAnotherLevelWithAllHerSkills) {
    NewGame();
    LogSetHandler(TakeReport);
    Run("character-create 6\nyield");
    EXPECT_NE(reports.find(u"preset 6 is there already"), reports.npos) << ToUtf8(reports);
    Run("character-delete 1\ncharacter-create 6\nparty-join 1\nyield");
    const CCharInfo& veta = *TheStdParty.GetMember(1);
    EXPECT_EQ(veta.status.level, 12);
    EXPECT_EQ(veta.Slots()[0].skill.data.key.View(), u"Needle");
    EXPECT_EQ(veta.Slots()[0].skill.data.level, 2);
}

TEST_F(PartyCommands, TellWhereSomebodyStandsAndWhatTheyKnow) {
    NewGame();
    Run("party-place-of a, 1\nparty-place-of b, 3\nyield");
    EXPECT_EQ(Value(u"a"), 1);
    EXPECT_EQ(Value(u"b"), -1);
    Run("ability-learned a, 0, \"CH001:ma001\"\nability-learned b, 0, \"CH001:sa001\"\nyield");
    EXPECT_EQ(Value(u"a"), 1);
    EXPECT_EQ(Value(u"b"), 0);
    Run("ability-learn 0, \"CH001:sa001\", 2\nability-learned b, 0, \"CH001:sa001\"\nyield");
    EXPECT_EQ(Value(u"b"), 1);
    Run("skill-count a, \"Needle\"\nskill-add \"Anvil\", 1\nskill-count b, \"Anvil\"\nyield");
    EXPECT_EQ(Value(u"a"), 1);
    EXPECT_EQ(Value(u"b"), 1);
}

TEST_F(PartyCommands, AbilitiesRiseAsFarAsThePointsReach) {
    NewGame();
    CCharInfo& alicia = *TheStdParty.GetMember(0);
    alicia.SetAbilityPoints(5);
    alicia.AddHp(-3);
    LogSetHandler(TakeReport);
    Run("ability-raise 0, \"CH001:ma001\", 3\nyield");
    EXPECT_EQ(alicia.learning.Find(u"CH001:ma001")->learnedLevel, 2u);
    EXPECT_EQ(alicia.abilityPoints, 1);
    EXPECT_NE(reports.find(u"Lv 2 を習得させるためのＡＰが足りません。"), reports.npos) << ToUtf8(reports);
    EXPECT_EQ(alicia.GetHp(), static_cast<std::uint32_t>(alicia.GetMaxHp())) << "she is rested";
}

TEST_F(PartyCommands, WhatIsLearnedAndForgottenCountsAtOnce) {
    NewGame();
    CCharInfo& alicia = *TheStdParty.GetMember(0);
    const int before = alicia.GetMaxHp();
    Run("ability-learn 0, \"CH001:ma002\", 9\nyield");  // it has three levels
    EXPECT_EQ(alicia.GetMaxHp(), before + 36);
    alicia.SetHp(before + 36);
    Run("ability-forget 0, \"CH001:ma002\"\nyield");
    EXPECT_EQ(alicia.GetMaxHp(), before);
    EXPECT_EQ(alicia.GetHp(), static_cast<std::uint32_t>(before));
}

TEST_F(PartyCommands, WhatNeedsATaughtAbilityCanBeLearnedAtOnce) {
    NewGame();
    Run("ability-learned a, 0, \"CH001:sa001\"\n"
        "ability-learn 0, \"CH001:ma002\", 2\nability-learned b, 0, \"CH001:sa001\"\nyield");
    EXPECT_EQ(Value(u"a"), 0);
    EXPECT_EQ(Value(u"b"), 1);
}

TEST_F(PartyCommands, HealTheWounded) {
    NewGame();
    CCharInfo& alicia = *TheStdParty.GetMember(0);
    CCharInfo& veta = *TheStdParty.GetMember(1);
    alicia.SetHp(1);
    veta.SetHp(1);
    Run("heal 0, 50\nyield");
    EXPECT_EQ(alicia.GetHp(), 1u + static_cast<std::uint32_t>(alicia.CalcHpByPercent(50)));
    EXPECT_EQ(veta.GetHp(), 1u);
    Run("party-heal 100\nyield");
    EXPECT_EQ(veta.GetHp(), static_cast<std::uint32_t>(veta.GetMaxHp()));
}
