// Battles that the story starts, from its command to the next line.
#include <gtest/gtest.h>

#include <algorithm>

#include "AppFolders.h"
#include "DataTable.h"
#include "Journey.h"
#include "NamedTable.h"
#include "ScenarioAssembler.h"
#include "TableWriter.h"
#include "battlescript/BattleCall.h"
#include "charinfo/CharDefine.h"
#include "partylist/PartyTables.h"
#include "skillinfo/ItemData.h"
#include "skillinfo/SkillData.h"
#include "text/Text.h"

namespace {

/// The log tells how the battle ended: the story then asks for unknown enemies named "won", "lost" or "drawn".
std::string Fight(std::string_view party, std::string_view battle) {
    std::string story = "heroines-create\n" + std::string(party) + "set a, 50\nbattle " + std::string(battle) +
                        "\nif rv == 0 jump won\nif rv == 1 jump lost\njump drawn\n";
    for (const char* const outcome : {"won", "lost", "drawn"}) {
        story += std::string("label ") + outcome + "\nbattle 0, 9, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"" + outcome +
                 "\", 1, a, -1\nwait 1000000, 0\n";
    }
    return story;
}

/// Changes each record of one of the sample game's tables.
template <typename Record, typename Change>
void ChangeRecords(Journey& journey, const std::string& file, const Change& change) {
    AppFolders().data = FromUtf8(KESTROVA_SAMPLE_GAME) + u"/data/";
    TLsBinary2<Record> table;
    ASSERT_EQ(LoadTable(table, DataCharArchive, FromUtf8(file)), S_OK);
    AppFolders() = {};
    std::vector<Record> records = table.Take();
    std::ranges::for_each(records, change);
    journey.ChangeData("data/dc/" + file, Text(MakeTable<Record>(records)));
}

/// With what is chosen already: "fight" in the command menu, then "do it" for whoever is in front.
std::string FightOn(int rounds) {
    std::string script;
    for (int i = 0; i < rounds; ++i) {
        script += "+60 click 724 576\n+15 click 330 576\n";
    }
    return script;
}

struct Case {
    const char* name;
    std::string_view battle;
    int rounds;
    std::u16string_view outcome;
};
const Case Cases[] = {
    {"ToVictory", R"(0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, "Rats in the Reeds", 1, a, -1)", 120, u"\"won\""},
    {"UntilItTakesTooLong", R"(0, 1, 0, 1, 0, 100, 100, 25, 25, 25, 25, "The Drowned Watch", 1, a, -1)", 26,
     u"\"drawn\""},
};

class Battle : public testing::TestWithParam<Case> {};

TEST_P(Battle, GoesOnWithTheStory) {
    Journey journey;
    journey.TellStory(Fight("party-join 0\n", GetParam().battle));
    EXPECT_EQ(journey.Run(ToStory + FightOn(GetParam().rounds) + "+1 quit\n"), 0) << journey.Output();
    EXPECT_TRUE(journey.LogHas(GetParam().outcome));
}

INSTANTIATE_TEST_SUITE_P(All, Battle, testing::ValuesIn(Cases), [](const auto& each) { return each.param.name; });

// What can happen in a battle. The log then has the case's `events`, in their order.

const std::string Heroines = "heroines-create\nparty-join 0\nparty-join 1\nparty-join 2\nparty-join 3\nset a, 50\n";
const std::string Hurry = "+10 hold Ctrl\n";
/// From a tab that the mouse has just reached, the arrow leads back to "fight".
const std::string ToMenu = Hurry +
                           "until log EM_MenuOpen@BtlCom\n+1 release Ctrl\n"
                           "+30 move 602 576\n+1 press Right\n+2 press Enter\nuntil log EM_CMDMenuOpen\n";
const std::string Do = "+25 click 330 576\n", StandBy = "+25 click 330 549\n";
const std::string SecondSkill = "+25 click 330 465\n+40 click 80 533\n+15 move 330 549\n";

struct Course {
    const char* name;
    std::string story;
    std::string script;
    std::vector<std::u16string_view> events;
};
const Course Courses[] = {
    // Each ends with the window closed at another point.
    {"OthersReact",
     Heroines + "battle 0, 20, 0, 0, 0, 100, 100, 25, 25, 25, 25, \"Ambush in the Reeds\", 1, a, -1\n",
     ToMenu + Do + Do + Do + StandBy + Hurry +
         "until log could react with 還擊\n+1 release Ctrl\n+60 click 650 423\nuntil log - 還擊\n"
         "+30 fullscreen\n+60 fullscreen\n" +
         Hurry + "until log - 燈火斬\n+30 quit\n",
     {u"- 搖籃曲", u"- 燈火斬", u"could react with 反咬", u"could react with 還擊", u"- 還擊", u"- 燈火斬"}},
    {"TheComputerBegins",
     Heroines + "battle 0, 20, 1, 0, 0, 100, 100, 25, 25, 25, 25, \"Ambush in the Reeds\", 1, a, -1\n",
     Hurry + "until log moves to\n+30 quit\n",
     {u"turn 1, side 1", u"- 沼澤低吟", u"- 推擠", u"艾莉希亞 (0-0) moves to 3"}},
    // While the crab withdraws into its shell, somebody finds a way in.
    {"AGuardIsAnswered",
     Heroines + "battle 0, 2, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1\n",
     ToMenu + Do + SecondSkill + StandBy + StandBy + Hurry +
         "until log could react with 尋隙\n+1 release Ctrl\n+60 click 650 423\n" + Hurry +
         "until log - 燈火斬\n+30 quit\n",
     {u"- 燈火斬", u"could react with 尋隙", u"- 尋隙", u"- 燈火斬"}},
    // Whoever is behind steps to the front, and the turn ends with a skill.
    {"PlacesChange",
     Heroines + "battle 0, 20, 0, 0, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n",
     ToMenu + Do + StandBy + SecondSkill + Do + Hurry + "until log - 餘音\n+30 quit\n",
     {u"- 燈火斬", u"- 挺身", u"露娜 (0-3) moves to 0", u"- 餘音"}},
    // The key that closes the bag comes up when the orders are back. It mustn't lead to the heroine before.
    {"TheBagIsClosedSlowly",
     Heroines + "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n",
     ToMenu + Do + "+60 click 330 521\n+60 hold Escape\n+25 release Escape\n" + StandBy + StandBy + StandBy + Hurry +
         "until log - 燈火斬\n+30 quit\n",
     {u"- 燈火斬"}},
    // Her second skill answers an attack; the window closes while the player is asked for it.
    {"ClosedInTheQuestion",
     Heroines + "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n",
     DrawEverything + ToMenu + "+25 click 330 465\n+40 click 80 533\n+40 click 400 477\n+15 move 330 549\n" + StandBy +
         StandBy + StandBy + Hurry + "until log could react\n+60 quit\n",
     {u"could react"}},
    {"APartnerFightsForOne",
     Heroines + "battle-with-partner 0, 2, 0, 2, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1, 4, 1\n",
     ToMenu + Do + StandBy + StandBy + StandBy + Hurry + "until log - 鐵砧\n+150 quit\n",
     {u"turn 1, side 0", u"- 鐵砧"}},
    // All have her HP. The player gives up, and the story goes on.
    {"APartnerFightsForAllUntilThePlayerGivesUp",
     Heroines + "battle-with-partner 0, 20, 1, 0, 0, 100, 100, 25, 25, 25, 25, \"The Drowned Watch\", 1, a, -1, 4, 0\n"
                "if rv == 1 jump lost\nwait 1000000, 0\nlabel lost\n"
                "battle 0, 1, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1\n",
     Hurry + "until log EM_MenuOpen@BtlCom\n+1 release Ctrl\n+40 click 255 576\n+40 click 356 350\n"
             "until log EM_Start@BtlCom\n+40 quit\n",
     {u"turn 1, side 1", u"- 鏽刃橫掃", u"turn 1, side 0", u"ends with 1", u"EM_Start@BtlCom"}},
    {"ABoastFailsAndAnotherBattleBegins",
     Heroines + "battle 0, 1, 1, 0, 0, 100, 100, 25, 25, 25, 25, \"The Loud Crab\", 1, a, -1\n"
                "battle 0, 1, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1\n",
     Hurry + "until log ends with\nuntil log EM_Start@BtlCom\n+40 quit\n",
     {u"- 誇口", u"ends with 2", u"EM_Start@BtlCom"}},
};

class BattleCourse : public testing::TestWithParam<Course> {};

TEST_P(BattleCourse, Runs) {
    Journey journey;
    journey.TellStory(GetParam().story + "wait 1000000, 0\n");
    EXPECT_EQ(journey.Run(ToStory + GetParam().script), 0) << journey.Output();
    const std::vector<LogLine> log = journey.Log();
    auto line = log.begin();
    for (const std::u16string_view event : GetParam().events) {
        line =
            std::find_if(line, log.end(), [&](const LogLine& each) { return each.text.find(event) != each.text.npos; });
        ASSERT_NE(line, log.end()) << ToUtf8(event);
        ++line;
    }
}

INSTANTIATE_TEST_SUITE_P(All, BattleCourse, testing::ValuesIn(Courses),
                         [](const auto& each) { return each.param.name; });

TEST(Battle, EndsWhileThePlayerChoosesWhenItsScriptWantsThat) {
    Journey journey;
    journey.TellStory(Fight("party-join 0\n", "0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1"));
    const std::vector<std::byte> script = AssembleScenario(
        "label EM_Start_BG\nfield 0, \"\", 0, \"pier.vgs\", \"\"\nfinish\n"
        "label EM_CMDMenuOpen\nabort\nfinish\n",
        GetBattleCommandTable().Words(), {});
    journey.ChangeData("data/bscp/BtlCom.bin", Text(script));
    EXPECT_EQ(journey.Run(ToStory + Hurry +
                          "until log EM_MenuOpen@BtlCom\n+1 release Ctrl\n+30 click 724 576\n"
                          "until log \"drawn\"\n+1 quit\n"),
              0)
        << journey.Output();
}

TEST(Battle, AChangeOfTheLineUpByItsScriptCostsThePlayerNothing) {
    Journey journey;
    journey.TellStory(Heroines + "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1\n");
    const std::vector<std::byte> script = AssembleScenario(
        "label EM_Start_BG\nfield 0, \"\", 0, \"pier.vgs\", \"\"\nfinish\n"
        "label EM_MenuOpen\nto-front 0, 1\nfinish\n",
        GetBattleCommandTable().Words(), {});
    journey.ChangeData("data/bscp/BtlCom.bin", Text(script));
    const std::string command = "+1 release Ctrl\n+150 press Enter\nuntil log EM_CMDMenuOpen\n";
    EXPECT_EQ(journey.Run(ToStory + Hurry + "until log turn 1, side 0\n" + command + StandBy + StandBy + StandBy +
                          StandBy + Hurry + "until log turn 2, side 0\n" + command + "+1 quit\n"),
              0)
        << journey.Output();
}

TEST(Battle, WhatItsScriptChoosesAsAMenuOpensIsSeenThere) {
    Journey journey;
    journey.TellStory(Heroines + "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1\n");
    for (const std::string menu : {"EM_MenuOpen", "EM_CMDMenuOpen"}) {
        const std::vector<std::byte> script =
            AssembleScenario("label EM_Start_BG\nfield 0, \"\", 0, \"pier.vgs\", \"\"\nfinish\nlabel " + menu +
                                 "\nto-front 0, 1\nchoose-skill-for 0, 0, 2\nfinish\n",
                             GetBattleCommandTable().Words(), {});
        journey.ChangeData("data/bscp/BtlCom.bin", Text(script));
        EXPECT_EQ(journey.Run(ToStory + Hurry +
                              "until log turn 1, side 0\n+1 release Ctrl\n+150 press Enter\n+150 screenshot " + menu +
                              ".png\n+1 quit\n"),
                  0)
            << journey.Output();
    }
    ExpectSameScreen(journey, "EM_MenuOpen.png", "EM_CMDMenuOpen.png");
}

TEST(Battle, GoesOnWithoutScriptsThatNobodyWrote) {
    Journey journey;
    ChangeRecords<SCharDefineData>(journey, "charData.bin",
                                   [](SCharDefineData& character) { character.scriptLabel = u"Fihgter"; });
    journey.TellStory(Fight("party-join 0\n", "0, 1, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1"));
    EXPECT_EQ(journey.Run(ToStory + FightOn(26) + "+1 quit\n"), 0) << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"\"drawn\""));
    EXPECT_NE(journey.Output().find("[Fihgter]"), std::string::npos) << journey.Output();
}

TEST(Battle, AThingForOneGoesToWhoeverIsChosen) {
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI000.bin", [](SSkillData& skill) {
        skill.targetType = static_cast<std::int32_t>(SkillTarget::Own);
    });
    journey.TellStory(
        "heroines-create\nparty-join 0\nparty-join 1\nset a, 50\nitem-give \"嗅鹽\", 1\n"
        "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1\n");
    const std::string takeItem = "+25 click 330 518\n+60 click 240 29\n+30 click 342 352\n";
    EXPECT_EQ(journey.Run(ToStory + ToMenu + Do + takeItem + "+60 press Escape\n" + takeItem +
                          "+60 press Enter\nuntil log - 嗅鹽\n+1 quit\n"),
              0)
        << journey.Output();
}

/// The first fight brings two of them. In the second one, two heroines take one each.
TEST(Battle, OfSeveralUnknownThingsEachIsUsedOnce) {
    Journey journey;
    ChangeRecords<SItemData>(journey, "ItemData004.bin", [](SItemData& item) { item.unjudgeIndex = 1; });
    ChangeRecords<SPartyAppearance>(journey, "ADVApp001.bin", [](SPartyAppearance& group) {
        constexpr std::size_t FirstItem = 5;
        group.drops = {};
        group.drops.at(FirstItem) = group.drops.at(FirstItem + 1) = {u"嗅鹽", 1000};
    });
    journey.TellStory(
        "heroines-create\nparty-join 0\nparty-join 1\nparty-join 2\nset a, 50\n"
        "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n"
        "battle 0, 1, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1\n"
        "get-item-count a, \"嗅鹽\"\nif a == 0 jump none\nwait 1000000, 0\n"
        "label none\nbattle 0, 9, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"none\", 1, a, -1\nwait 1000000, 0\n");
    const std::string takeItem = "+90 click 330 518\n+60 click 240 29\n+30 click 342 352\n";
    EXPECT_EQ(journey.Run(ToStory + ToMenu + Do + StandBy + StandBy + Hurry +
                          "+20 click 724 576\n+10 click 330 576\n+10 again\nuntil log ends with 0\n" + ToMenu + Do +
                          takeItem + takeItem + Hurry + "until log ends with 2\n+300 quit\n"),
              0)
        << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"\"none\""));
}

TEST(Battle, AnOrderForSomebodyBehindTheFrontAsksForWhomBeforeItIsRepeated) {
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI201.bin", [](SSkillData& skill) {
        skill.targetType = static_cast<std::int32_t>(SkillTarget::EnemyBack);
    });
    journey.TellStory(Heroines + "battle 0, 20, 0, 0, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n");
    EXPECT_EQ(journey.Run(ToStory + ToMenu + Do + "+60 press Enter\n+15 move 330 549\n" + StandBy + StandBy + StandBy +
                          Hurry + "until log turn 1, side 1\n+1 quit\n"),
              0)
        << journey.Output();
}

TEST(Battle, ABlowThatSendsAllBackBringsTheNextOneForward) {
    constexpr std::int32_t Shove = 505;
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI501.bin", [](SSkillData& skill) {
        if (skill.id == Shove) {
            skill.targetType = static_cast<std::int32_t>(SkillTarget::AllEnemies);
        }
    });
    journey.TellStory(Heroines +
                      "battle 0, 20, 1, 0, 0, 100, 100, 25, 25, 25, 25, \"Ambush in the Reeds\", 1, a, -1\n");
    EXPECT_EQ(journey.Run(ToStory + Hurry + "until log turn 1, side 0\n+1 quit\n"), 0) << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"艾莉希亞 (0-0) moves to 3"));
    EXPECT_FALSE(journey.LogHas(u"薇塔 (0-0) moves"));
}

TEST(Battle, ASongGoesOnWhenItsLoneSingerStrikesWithASkillThatSendsHerBack) {
    constexpr std::int32_t ToBack = 1;
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI203.bin", [](SSkillData& skill) {
        skill.actorMove = skill.key == u"Lowtide" ? ToBack : skill.actorMove;
    });
    journey.TellStory(Fight("party-join 2\n", "0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1"));
    EXPECT_EQ(journey.Run(ToStory + ToMenu + Do + Do + StandBy + StandBy + Hurry + "until log - 退潮\n" + ToMenu +
                          StandBy + Do + StandBy + StandBy + Hurry + "until log - 搖籃曲\n+1 quit\n"),
              0)
        << journey.Output();
}

/// The crab's boast sends it back, from where it then hums. Before it gets there, Alicia heals whom it has hit.
TEST(Battle, ASkillGoesOnFromBehindAlsoForWhoFightsAlone) {
    constexpr std::int32_t ToBack = 1;
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI501.bin", [](SSkillData& skill) {
        if (skill.key == u"Boast") {
            skill.shareChanges = {};
            skill.atOnce.power1 = 40;
            skill.actorMove = ToBack;
            skill.baseSkillKey = u"MarshHum";
            skill.baseSkillLevel = 1;
        }
    });
    ChangeRecords<SSkillData>(journey, "SkillUI201.bin", [](SSkillData& skill) {
        skill.hpThreshold = skill.key == u"Beacon" ? std::int16_t{99} : skill.hpThreshold;
    });
    journey.TellStory(
        "heroines-create\nparty-join 1\nparty-join 0\nset a, 50\n"
        "battle 0, 20, 0, 0, 0, 100, 100, 25, 25, 25, 25, \"The Loud Crab\", 1, a, -1\n");
    EXPECT_EQ(journey.Run(ToStory + ToMenu + StandBy + Do + Hurry +
                          "until log could react with 信標\n+1 release Ctrl\n+60 click 650 423\nuntil log - 信標\n" +
                          ToMenu + StandBy + StandBy + Hurry + "until log - 沼澤低吟\n" + ToMenu + StandBy + StandBy +
                          Hurry + "until log - 沼澤低吟\nuntil log turn 4, side 0\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"潮汐蟹 (1-3) - 沼澤低吟"));
}

/// Noemi's strike sends her back and echoes from there, once, for the echo brings her forward. All the while she sings.
TEST(Battle, WhatGoesOnCanEndAndLetsTheSongOfALoneSingerBe) {
    constexpr std::int32_t ToFront = 0, ToBack = 1;
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI203.bin", [](SSkillData& skill) {
        if (skill.key == u"Lowtide") {
            skill.actorMove = ToBack;
            skill.baseSkillKey = u"Echo";
            skill.baseSkillLevel = 1;
        } else if (skill.key == u"Echo") {
            skill.usage = SkillUsage::OwnTurn | SkillUsage::PhaseStart;
            skill.targetType = static_cast<std::int32_t>(SkillTarget::EnemyFront);
            skill.actorMove = ToFront;
        }
    });
    ChangeRecords<SSkillData>(journey, "SkillUI501.bin", [](SSkillData& skill) { skill.atOnce = {}; });
    journey.TellStory(Fight("party-join 2\n", "0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1"));
    const std::string sing = Do + StandBy, yes = "+30 click 358 373\n";
    EXPECT_EQ(journey.Run(ToStory + ToMenu + Do + sing + StandBy + Hurry + "until log - 退潮\n" + ToMenu + StandBy +
                          sing + Do + Hurry + "until log - 回聲\n" + ToMenu + StandBy + yes + sing + StandBy + Hurry +
                          "until log turn 3, side 1\n+1 quit\n"),
              0)
        << journey.Output();
    std::vector<std::u16string> skills;
    for (const LogLine& line : journey.Log()) {
        if (line.text.find(u"諾艾米") != line.text.npos) {
            skills.push_back(line.text.substr(line.text.rfind(u' ') + 1));
        }
    }
    EXPECT_EQ(skills, (std::vector<std::u16string>{u"搖籃曲", u"退潮", u"搖籃曲", u"回聲", u"搖籃曲"}));
}

/// Two answer the enemy's blow, and the one of its own side comes first.
TEST(Battle, WhoeverStepsForwardForTheFallenNoLongerReacts) {
    constexpr std::int32_t SnapBack = 507, Deadly = 9999;
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI501.bin", [](SSkillData& skill) {
        if (skill.id == SnapBack) {
            skill.usage = SkillUsage::Reaction | SkillUsage::OwnTurn | SkillUsage::AnswersAttack;
            skill.targetType = static_cast<std::int32_t>(SkillTarget::EnemyFront);
            skill.atOnce.power1 = Deadly;
        }
    });
    journey.TellStory(Heroines +
                      "battle 0, 20, 0, 0, 0, 100, 100, 25, 25, 25, 25, \"Ambush in the Reeds\", 1, a, -1\n");
    EXPECT_EQ(journey.Run(ToStory + ToMenu + Do + Do + StandBy + StandBy + Hurry +
                          "until log could react with 還擊\n+1 release Ctrl\n+60 click 650 423\n" + Hurry +
                          "until log turn 2, side 0\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"- 反咬"));
    EXPECT_FALSE(journey.LogHas(u"- 還擊"));
}

/// A song lasts beyond the battle's end. The equipment page shows in red what her values would lose.
TEST(Battle, LeavesNoEffectsInTheValuesOfTheMenu) {
    Journey journey;
    journey.TellStory(Heroines +
                      "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n"
                      "shop-name \"港口雜貨店\"\nshop 0\n");
    EXPECT_EQ(journey.Run(ToStory + ToMenu + Do + StandBy + Do + StandBy + Hurry +
                          "+20 click 724 576\n+10 click 330 576\n+10 again\nuntil log ends with 0\n"
                          "+1 release Ctrl\n+60 click 80 356\n+60 click 690 197\n+60 press Enter\n+40 press Enter\n"
                          "+30 press Up\n+30 screenshot nothing.png\n+1 quit\n"),
              0)
        << journey.Output();
    const Screenshot nothing = journey.GetScreenshot("nothing.png");
    EXPECT_EQ(nothing.At(281, 142), nothing.At(210, 142)) << "the bar of her strength has one colour";
}

/// Whoever is bitten falls.
void MakeBitesDeadly(Journey& journey) {
    constexpr std::int32_t Bite = 501, Deadly = 9999;
    ChangeRecords<SSkillData>(journey, "SkillUI501.bin", [](SSkillData& skill) {
        skill.atOnce.power1 = skill.id == Bite ? Deadly : skill.atOnce.power1;
    });
}

TEST(Battle, WhoeverIsRevivedWaitsForAnOrder) {
    Journey journey;
    MakeBitesDeadly(journey);
    ChangeRecords<SSkillData>(journey, "SkillUI000.bin", [](SSkillData& skill) {
        skill.targetType = static_cast<std::int32_t>(SkillTarget::AllOwn);
        skill.effects = SkillEffect::Revives;
    });
    journey.TellStory(
        "heroines-create\nparty-join 2\nparty-join 0\nparty-join 1\nset a, 50\nitem-give \"嗅鹽\", 1\n"
        "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n");
    EXPECT_EQ(journey.Run(ToStory + ToMenu + StandBy + StandBy + StandBy + Hurry + "until log turn 2, side 0\n" +
                          ToMenu + StandBy + "+25 click 330 518\n+60 click 240 29\n+30 click 342 352\n" + Hurry +
                          "until log - 嗅鹽\nuntil log turn 2, side 1\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_FALSE(journey.LogHas(u"- 搖籃曲"));
}

/// Two answer her blow. The first one fells her, and the other one's answer is dropped with her action.
TEST(Battle, OrdersForThePhasesEndStandThoughTheAttackerHasFallen) {
    constexpr std::int32_t SnapBack = 507, MarshHum = 508, Deadly = 9999;
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI501.bin", [](SSkillData& skill) {
        if (skill.id == SnapBack || skill.id == MarshHum) {
            skill.flags = SkillFlag::Active | SkillFlag::FromBackRow;
            skill.usage = SkillUsage::Reaction | SkillUsage::OtherTurn | SkillUsage::AnswersAttack;
            skill.targetType = static_cast<std::int32_t>(SkillTarget::Linked);
            skill.atOnce.power1 = Deadly;
        }
    });
    journey.TellStory(Heroines +
                      "battle 0, 20, 0, 0, 0, 100, 100, 25, 25, 25, 25, \"Ambush in the Reeds\", 1, a, -1\n");
    EXPECT_EQ(
        journey.Run(ToStory + ToMenu + Do + StandBy + StandBy + Do + Hurry + "until log turn 1, side 1\n+1 quit\n"), 0)
        << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"- 挺身"));
}

TEST(Battle, SomebodyStepsForwardForTheFallenAlsoWhenHelpComesTooLate) {
    Journey journey;
    MakeBitesDeadly(journey);
    ChangeRecords<SSkillData>(journey, "SkillUI201.bin", [](SSkillData& skill) { skill.hpThreshold = -1; });
    journey.TellStory(
        "heroines-create\nparty-join 1\nparty-join 0\nset a, 50\n"
        "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n");
    const std::string asked = "until log could react with 信標\n+1 release Ctrl\n";
    EXPECT_EQ(journey.Run(ToStory + ToMenu + StandBy + Do + Hurry + asked + "+60 click 750 423\n" + Hurry + asked +
                          "+60 click 650 423\n" + Hurry + "until log turn 2, side 0\n" + ToMenu + Do + Hurry +
                          "until log - 燈火斬\n+1 quit\n"),
              0)
        << journey.Output();
}

/// The first bite fells the one behind.
TEST(Battle, WhoeverAimsAtAnybodyFindsTheLastOneStanding) {
    constexpr std::int32_t Bite = 501, Deadly = 9999;
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI501.bin", [](SSkillData& skill) {
        if (skill.id == Bite) {
            skill.targetType = static_cast<std::int32_t>(SkillTarget::Enemy);
            skill.atOnce.power1 = Deadly;
        }
    });
    journey.TellStory(
        "heroines-create\nparty-join 0\nparty-join 1\nset a, 50\n"
        "battle 0, 3, 1, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n");
    EXPECT_EQ(journey.Run(ToStory + ToMenu + StandBy + Hurry + "until log ends with\n+1 quit\n"), 0)
        << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"ends with 1"));
}

TEST(Battle, TheFallenDontComeToTheFrontWhenTheirScriptChangesPlaces) {
    constexpr std::int32_t Lampcut = 101, Deadly = 9999;
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI201.bin", [](SSkillData& skill) {
        skill.atOnce.power1 = skill.id == Lampcut ? Deadly : skill.atOnce.power1;
    });
    journey.ChangeData("data/bscp/BtlAI_001.bin",
                       Text(AssembleScenario("label PosChange\nswap 2, 0, 1\nfinish\nlabel AIStart\nfinish\n",
                                             GetBattleCommandTable().Words(), {})));
    journey.TellStory(
        Fight("party-join 0\n", "0, 3, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1"));
    EXPECT_EQ(journey.Run(ToStory + FightOn(40) + "+1 quit\n"), 0) << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"\"won\""));
}

/// A wisp hums, and Noemi sings. Once the other wisp has fallen, it stands in front and hums no more.
TEST(Battle, ASongEndsWithoutItsSingerAlsoWhileTheOtherSideSings) {
    constexpr std::int32_t Lampcut = 101, Deadly = 9999;
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI201.bin", [](SSkillData& skill) {
        skill.atOnce.power1 = skill.id == Lampcut ? Deadly : skill.atOnce.power1;
    });
    journey.TellStory(
        "heroines-create\nparty-join 0\nparty-join 2\nset a, 50\n"
        "battle 0, 20, 1, 1, 0, 100, 100, 25, 25, 25, 25, \"False Lights\", 1, a, -1\n");
    EXPECT_EQ(
        journey.Run(ToStory + ToMenu + Do + Do + Hurry +
                    "until log turn 2, side 1\n+1 release Ctrl\n+100 screenshot its.png\n" + ToMenu + StandBy + Do +
                    Hurry + "until log turn 3, side 1\n+1 release Ctrl\n+100 screenshot hers.png\n+1 quit\n"),
        0)
        << journey.Output();
    EXPECT_NE(journey.GetScreenshot("its.png").At(628, 416), journey.GetScreenshot("hers.png").At(628, 416))
        << "her title is longer, and begins there";
}

/// The first blow fells the other one.
TEST(Battle, TheLastOneStandingHealsItself) {
    Journey journey;
    ChangeRecords<SSkillData>(journey, "SkillUI501.bin", [](SSkillData& skill) {
        if (skill.key == u"Bite") {
            skill.targetType = static_cast<std::int32_t>(SkillTarget::Own);
            skill.atOnce = {.heal = 40};
        }
    });
    ChangeRecords<SSkillData>(journey, "SkillUI201.bin", [](SSkillData& skill) {
        skill.atOnce.power1 = skill.key == u"Lampcut" ? 9999 : skill.atOnce.power1;
    });
    journey.TellStory(Heroines + "battle 0, 20, 0, 0, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n");
    EXPECT_EQ(journey.Run(ToStory + ToMenu + Do + StandBy + StandBy + StandBy + Hurry + "until log turn 2, side 0\n" +
                          ToMenu + StandBy + StandBy + StandBy + StandBy + Hurry + "until log - 啃咬\n+1 quit\n"),
              0)
        << journey.Output();
}

TEST(Battle, EnterChoosesASkillAlsoWithTheMouseOnAnArrowThatLeadsNowhere) {
    Journey journey;
    journey.TellStory(Fight("party-join 0\n", "0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Low Tide\", 1, a, -1"));
    EXPECT_EQ(journey.Run(ToStory + ToMenu + "+25 press Enter\n+40 move 288 456\n+5 press Enter\n" + StandBy + StandBy +
                          StandBy + "until log EM_CMDMenuClose\n+1 quit\n"),
              0)
        << journey.Output();
}

}  // namespace
