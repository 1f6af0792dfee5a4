#include "DungeonScript.h"

#include "DataChar.h"
#include "DungeonQuests.h"
#include "GameSaveParts.h"
#include "ScriptTest.h"
#include "scenariocontrol/AdvScriptContext.h"

namespace {

/// A story without a dungeon.
struct TestStory final : IAdvScriptContext {
    CTaskInfo* GetAdventureTask() const override { return nullptr; }
    CTaskInfo* GetScenarioTask() const override { return nullptr; }
    CTaskInfo* GetDungeonTask() const override { return nullptr; }
    CTaskInfo* GetFieldMapTask() const override { return nullptr; }
};

class DungeonScript : public ScriptTest {
protected:
    static void SetUpTestSuite() {
        JoinGameSaveParts();
        JoinDataCharSaveParts();
    }
    void SetUp() override {
        ScriptTest::SetUp();
        commands.Add(DungeonCommands());
        Work().SetOwner(&m_story);
        DungeonRecord().Reset();
    }

    TestStory m_story;
};

}  // namespace

TEST_F(DungeonScript, ReadsAndChangesTheRecord) {
    CDungeonSaveData& record = DungeonRecord();
    record.place = 2;
    record.floor = 17;
    record.setting = 3;
    record.bt = 5;
    record.blanks = {4, 1};
    record.battles = {9, 3};
    record.bonusBattles = {2, 0};
    record.keysPerVisit = 20;
    const struct {
        const char* commands;
        std::int32_t a;
    } cases[] = {
        {"dungeon-place a", 2},
        {"dungeon-floor a", 17},
        {"dungeon-setting a", 3},
        {"dungeon-battles-to-bonus a", 5},
        {"dungeon-blanks a, 0", 4},
        {"dungeon-blanks a, 5", 5},
        {"dungeon-battles a, 1", 3},
        {"dungeon-bonus-battles a, 0", 2},
        {"dungeon-open 3, 40\ndungeon-open-areas a, 3", 12},
        {"dungeon-open 3, -1\ndungeon-open-areas a, 3", 0},
        {"dungeon-open 9, 1\ndungeon-open-areas a, 9", -1},
        {"dungeon-reached 1, 2\ndungeon-floor-of a, 1", 20},
        {"dungeon-reached 1, 2\ndungeon-reached-areas a, 1", 3},
        {"dungeon-reached 1, 99\ndungeon-floor-of a, 1", 20},
        {"dungeon-level-of a, 7", 99},
        {"dungeon-level-of a, 1", 0},
        {"quest-open 4\nquest-is-open a, 4", 1},
        {"quest-is-cleared a, 4", 0},
    };
    for (const auto& [script, expected] : cases) {
        Value(u"a") = -100;
        ASSERT_EQ(Run(std::string(script) + "\nyield\n"), TaskResult_Yield) << script;
        EXPECT_EQ(Value(u"a"), expected) << script;
    }
    Run("dungeon-keys 5\nyield\n");
    EXPECT_EQ(record.keysPerVisit, 25);
    Run("dungeon-keys -99\nyield\n");
    EXPECT_EQ(record.keysPerVisit, 0);
}

TEST_F(DungeonScript, DoesNothingToADungeonThatDoesNotRun) {
    Value(u"rv") = Value(u"a") = 7;
    EXPECT_EQ(Run("dungeon-talk a, 0, 0\ndungeon-talk-open\ndungeon-message \"...\", 0\ndungeon-leave\n"
                  "quest-party \"Rats\", 100\nyield\n"),
              TaskResult_Yield);
    EXPECT_EQ(Value(u"a"), 0);
    EXPECT_EQ(Value(u"rv"), 0);
}
