#include "FieldMapScript.h"

#include "FieldMapDefData.h"
#include "FieldMapSaveData.h"
#include "GameSaveParts.h"
#include "ScriptTest.h"
#include "scenariocontrol/AdvScriptContext.h"

namespace {

std::u16string reports;

int Listen(LogType /*type*/, const char16_t* text) {
    reports += text;
    return 0;
}

/// A story with nothing but a task in the map's place.
struct TestStory final : IAdvScriptContext {
    CTaskInfo* GetAdventureTask() const override { return nullptr; }
    CTaskInfo* GetScenarioTask() const override { return nullptr; }
    CTaskInfo* GetDungeonTask() const override { return nullptr; }
    CTaskInfo* GetFieldMapTask() const override { return map; }
    TaskSlot map;
};

class FieldMapScript : public ScriptTest {
protected:
    static void SetUpTestSuite() { JoinGameSaveParts(); }
    void SetUp() override {
        ScriptTest::SetUp();
        commands.Add(FieldMapCommands());
        ASSERT_EQ(ScenarioTaskCreate({.slot = &m_teller,
                                      .globalVariables = &GlobalVariables(),
                                      .localVariables = &CurrentGameState().GetVariables(),
                                      .commands = &commands,
                                      .owner = &m_story}),
                  S_OK);
        folder.Put("data/fm/town.dtax", "Place \"Inn\" { } Place \"Pier\" { } Alias \"Harbour\" { Place \"Pier\"; }");
        LogSetHandler(Listen);
    }
    void TearDown() override {
        LogSetHandler(nullptr);
        TheFieldMapDefinition.Reset();
        Record().Reset();
        ScriptTest::TearDown();
    }

    static CFieldMapSaveData& Record() { return *CurrentGameState().Find(FieldMapSavePart); }

    /// Runs the first frame of a script that begins with `source` and also has the labels "tea" and "fish".
    STaskResult Tell(const std::string& source) {
        reports.clear();
        const std::string name = "tale" + std::to_string(++scripts);
        Script(name, source + "\nyield\nlabel tea\nlabel fish\nyield\n");
        EXPECT_EQ(ScenarioStartFileAtOffset(m_teller, FromUtf8(name), 0), S_OK);
        return m_teller->RunStep();
    }

    TestStory m_story;
    TaskSlot m_teller;
};

}  // namespace

TEST_F(FieldMapScript, FillsTheMapWithEventsAndTakesThemAway) {
    const std::string events =
        "map \"town\"\n"
        "map-event \"Inn\", 1, 0, \"Tea\", tea\n"
        "map-event \"Harbour\", 2, 1, \"Fish\", fish\n"
        "map-event \"Inn\", 2, 2, \"More tea\", tea\n"
        "map-place-event \"Inn\", \"Sleep\", tea\n"
        "map-place-event \"Inn\", \"Rest\", tea\n";
    ASSERT_EQ(Tell(events), TaskResult_Yield);
    EXPECT_EQ(reports, u"");
    const SFieldMapEvent fish{2, 1, u"Fish", u"Harbour", FromUtf8("tale" + std::to_string(scripts)), u"fish"};
    ASSERT_EQ(Record().events.size(), 3u);
    EXPECT_EQ(Record().events[1], fish);
    ASSERT_EQ(Record().placeEvents.size(), 1u);
    EXPECT_EQ(Record().placeEvents[0].title, u"Rest");

    const struct {
        std::string command;
        std::int32_t counted;
        std::size_t left, placesLeft;
    } cases[] = {
        {"map-events-at \"Inn\"", 2, 3, 1},      {"map-events-at \"Pier\"", 0, 3, 1},
        {"map-events-at \"_all\"", 3, 3, 1},     {"map-events-with 2", 2, 3, 1},
        {"map-events-with 0", 3, 3, 1},          {"map-events-remove-at \"Inn\"", -1, 1, 1},
        {"map-events-remove-at \"\"", -1, 0, 1}, {"map-events-remove-with 2", -1, 1, 1},
        {"map-events-remove-with 0", -1, 0, 1},  {"map-events-clear", -1, 0, 0},
    };
    for (const auto& [command, counted, left, placesLeft] : cases) {
        SCOPED_TRACE(command);
        Tell(events + "set rv, -1\n" + command);
        EXPECT_EQ(Value(u"rv"), counted);
        EXPECT_EQ(Record().events.size(), left);
        EXPECT_EQ(Record().placeEvents.size(), placesLeft);
    }
}

TEST_F(FieldMapScript, TellsTheAuthorAndGoesOn) {
    const std::string longName(32, 'n');
    const struct {
        std::string command;
        std::u16string_view report;
        std::size_t events, placeEvents;
    } cases[] = {
        {"map \"nowhere\"", u"移動マップ情報 \"nowhere\" を讀取できませんでした。", 0, 0},
        {"map-event \"Inn\", 1, 0, \"Tea\", nothing in other", u"は存在していません。", 0, 0},
        {"map-event \"Moon\", 1, 0, \"Tea\", tea", u"場所 \"Moon\" はマップ \"名称不明\" の中に", 1, 0},
        {"map-event \"" + longName + "\", 1, 0, \"Tea\", tea", u"は無効な場所名です。", 1, 0},
        {"map-event \"Inn\", 1, 0, \"" + longName + "\", tea", u"は無効な標題です。", 1, 0},
        {"map-place-event \"Harbour\", \"Tea\", tea", u"場所 \"Harbour\" はマップ", 0, 0},
        {"map-place-event \"Inn\", \"" + longName + "\", tea", u"は無効な標題です。", 0, 0},
        {"map-place-shown \"Moon\", 0", u"場所 \"Moon\" はマップ", 0, 0},
        {"map-date 4", u"日付表示モードの指定 4 は存在しないモードの指定です。", 0, 0},
        {"map-date -1", u"日付表示モードの指定 -1 は", 0, 0},
        {"map-animation 0, 0, 0, \"\", 1", u"バッファ番号に 0 を", 0, 0},
    };
    for (const auto& [command, report, events, placeEvents] : cases) {
        SCOPED_TRACE(command);
        Value(u"a") = 0;
        EXPECT_EQ(Tell("map \"town\"\n" + command + "\nset a, 7"), TaskResult_Yield);
        EXPECT_NE(reports.find(report), reports.npos) << ToUtf8(reports);
        EXPECT_EQ(Value(u"a"), 7) << "the story goes on";
        EXPECT_EQ(Record().events.size(), events);
        EXPECT_EQ(Record().placeEvents.size(), placeEvents);
    }
    EXPECT_EQ(Record().dateMode, 1);
}

TEST_F(FieldMapScript, SetsPlacesSceneAndDate) {
    ASSERT_EQ(Tell("map \"town\"\n"
                   "map-place-shown \"_all\", 0\nmap-place-shown \"Inn\", 1\nmap-place-auto-save \"Harbour\", 0\n"
                   "map-camera 2\nmap-light 3\nmap-fog 4\nmap-bloom 5\n"
                   "map-day 12, 1\nmap-date 3\nmap-title \"Home\"\nmap-second-number 8\n"
                   "map-gauge-target 90\nmap-gauge 40\nmap-gauge-target 60\n"),
              TaskResult_Yield);
    EXPECT_EQ(reports, u"");
    const CFieldMapSaveData& record = Record();
    EXPECT_FALSE(record.GetPlaceSwitch(u"Pier").shown);
    EXPECT_TRUE(record.GetPlaceSwitch(u"Inn").shown);
    EXPECT_TRUE(record.GetPlaceSwitch(u"Pier").autoSave) << "another name doesn't reach the place";
    EXPECT_FALSE(record.GetPlaceSwitch(u"Harbour").autoSave);
    const std::int32_t numbers[] = {record.cameraIndex, record.lightIndex,  record.fogIndex, record.bloomIndex,
                                    record.dateMode,    record.day,         record.period,   record.gaugeShown,
                                    record.gaugeTarget, record.secondNumber};
    EXPECT_TRUE(std::ranges::equal(numbers, std::array{2, 3, 4, 5, 3, 12, 1, 40, 60, 8}));
    EXPECT_EQ(record.title, u"Home");

    Tell("map \"town\"");
    EXPECT_EQ(record.cameraIndex, CFieldMapSaveData::SceneDefault);
    EXPECT_TRUE(record.placeSwitches.empty());
    EXPECT_EQ(record.day, 12) << "the date isn't the map's";
}

TEST_F(FieldMapScript, CantChangeWhatAnOpenMapShows) {
    Tell("map \"town\"\nmap-event \"Inn\", 1, 0, \"Tea\", tea");
    TaskCreate(&m_story.map)->Activate();
    Tell("map \"nowhere\"\nmap-event \"Inn\", 1, 0, \"Tea\", tea\nmap-place-event \"Inn\", \"Rest\", tea");
    EXPECT_NE(reports.find(u"このコマンドは移動マップ起動中は使用できません。"), reports.npos);
    EXPECT_EQ(Record().mapName, u"town");
    EXPECT_EQ(Record().events.size(), 1u);
    EXPECT_TRUE(Record().placeEvents.empty());
    TaskDestroy(m_story.map);
}
