#include "BattleScriptTest.h"

#include "battlescript/BattleLabels.h"

TEST_F(BattleScriptTest, GoesThroughBranchesCallsAndCases) {
    Put("Other", "label twice\nmultiply a, 2\nreturn\n");
    Load(
        "label start\n"
        "set a, 1\n"
        "if a == 2 jump nowhere\n"
        "call twice in Other\n"
        "if a == 2 call add\n"
        "switch a jump start, 1: start, 12: next\n"
        "label add\n"
        "add a, 10\n"
        "return\n"
        "label next\n"
        "select a\n"
        "case 1\n"
        "    set b, 1\n"
        "case 12\n"
        "    add b, 10\n"
        "case 12\n"
        "    add b, 100\n"
        "    break\n"
        "case 12\n"
        "    set b, -1\n"
        "select-end\n"
        "jump start in Other2\n"
        "label nowhere\n"
        "finish\n");
    Put("Other2", "label start\nset c, 7\nfinish\nset c, 0\n");
    Value(u"b") = 0;
    EXPECT_EQ(Run(u"start"), S_OK);
    EXPECT_EQ(Value(u"a"), 12);
    EXPECT_EQ(Value(u"b"), 110);
    EXPECT_EQ(Value(u"c"), 7);
    EXPECT_EQ(Run(u"missing"), S_OK);
}

TEST_F(BattleScriptTest, ARunThatCameToTheEndOfItsFileStopsNoLaterOne) {
    Load("label first\njump second\nlabel second\nadd a, 1\n");
    Value(u"a") = 0;
    EXPECT_EQ(Run(u"second"), S_OK);
    EXPECT_EQ(Run(u"first"), S_OK);
    EXPECT_EQ(Value(u"a"), 2);
}

TEST_F(BattleScriptTest, MistakesEndTheRunAndNothingElse) {
    for (const char* const lines : {"return", "label again\ncall again", "label again\njump again", "get-hp-of a, 2, 0",
                                    "jump start in Missing"}) {
        testing::internal::CaptureStderr();
        EXPECT_EQ(RunLines(lines), S_OK) << lines;
        EXPECT_TRUE(testing::internal::GetCapturedStderr().starts_with("Script")) << lines;
    }
    for (const char* const lines :
         {"set a, 7\ndivide a, 0\ndivide a, -2", "chance jump 0, start\nmatch 3, jump 0, 4, start\nset a, -3"}) {
        EXPECT_EQ(RunLines(lines), S_OK) << lines;
    }
    EXPECT_EQ(Value(u"a"), -3);
}

TEST_F(BattleScriptTest, ChancesAreDrawnUntilOneWins) {
    std::array<int, 3> times{};
    Load(
        "label start\nchance jump 50, a, 50, b\n"
        "label a\nset a, 0\nfinish\n"
        "label b\nset a, 1\nfinish\n");
    for (int i = 0; i < 600; ++i) {
        Value(u"a") = 2;
        ASSERT_EQ(Run(u"start"), S_OK);
        ++times[static_cast<std::size_t>(Value(u"a"))];
    }
    EXPECT_EQ(times[2], 0);
    EXPECT_NEAR(times[0], 400, 60);  // the second one wins half of what the first one leaves
}

TEST_F(BattleScriptTest, TheAssemblerNamesWhatIsWrong) {
    const std::string needed =
        "label WaitESO\nlabel InESO\nlabel ActiveSkillESO\nlabel ActiveSkillFinESO\nlabel DamageESO\n";
    const struct {
        std::string file, source, mistake;
    } cases[] = {
        {"Alicia", needed + "finish", "6: there is no label \"DeadESO\" in Alicia"},
        {"BtlCom", "finish", "1: there is no label \"EM_Start_BG\" in BtlCom"},
        {"BtlAI_001", "finish\nchance jump 100, AIStart", "2: there is no label \"AIStart\" in BtlAI_001"},
        {"BtlAI_001", "select a\ncase 1\nselect b", "3: a case can't hold another \"select\""},
        {"BtlAI_001", "select a\ncase 1", "2: a \"select\" lacks its end"},
        {"BtlAI_001", "label AIStart\nfinish", ""},
    };
    for (const auto& c : cases) {
        const TempFolder sources;
        const std::string path = ToUtf8(sources.Put(c.file + ".txt", c.source));
        std::string mistake;
        try {
            AssembleScenarioFolder(ToUtf8(sources.Root()), GetBattleCommandTable().Words(), variables, {},
                                   GetNeededBattleLabels);
        } catch (const std::runtime_error& error) {
            mistake = error.what();
        }
        EXPECT_EQ(mistake, c.mistake.empty() ? "" : path + ":" + c.mistake);
    }
}
