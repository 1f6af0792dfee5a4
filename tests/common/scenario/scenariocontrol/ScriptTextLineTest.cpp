#include "scenariocontrol/ScriptTextLine.h"

#include "ScenarioWriter.h"
#include "ScriptTest.h"
#include "app/DataKeys.h"

namespace {

SScriptTextLine line;
HRESULT result = S_FALSE;

HRESULT ReadLine(ScriptCall& call, RecordValue counts, CParamCtrl3& arguments) {
    line = {};
    result = line.Read(call.Access(), static_cast<std::uint32_t>(counts.value), arguments);
    return call.NextFrame();
}
constexpr ScriptCommand Commands[] = {Command<ReadLine>(1, ScriptTextWord)};

class ScriptTextLine : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        commands.Add(Commands);
    }
    HRESULT Read(const ScenarioWriter& script) {
        const std::string name = "line" + std::to_string(++scripts);
        folder.Put("data/tev/" + name + ".bin", script.File());
        EXPECT_EQ(ScenarioStartFileAtOffset(task, FromUtf8(name), 0), S_OK);
        EXPECT_EQ(Frame(), TaskResult_Yield);
        return result;
    }
};

struct Ruby {
    std::uint16_t row = 1, column = 1, length = 1, placement = 0;
    std::uint32_t size = 1;
};
std::uint32_t AddRuby(ScenarioWriter& script, Ruby ruby) {
    ruby.size ^= DataKeys::ScenarioTextLength;
    std::vector<std::byte> bytes(sizeof(ruby) + 1);
    std::memcpy(bytes.data(), &ruby, sizeof(ruby));
    return script.AddToPool(bytes);
}

}  // namespace

TEST_F(ScriptTextLine, HoldsTheSpeakerTheTextAndItsRuby) {
    Run("天黑了。\n\n[薇塔 voice 400002] 「我們去點亮{燈塔|ㄉㄥ ㄊㄚˇ}吧。\n牽著手。」\nyield\n");
    EXPECT_EQ(Frame(), TaskResult_Yield);
    ASSERT_EQ(result, S_OK);
    EXPECT_EQ(line.number, 1u);
    EXPECT_EQ(line.voice, 400002u);
    EXPECT_TRUE(line.startsWithName);
    const std::vector<std::string> texts{WideToMb(u"薇塔"), WideToMb(u"「我們去點亮燈塔吧。"), WideToMb(u"牽著手。」")};
    EXPECT_EQ(line.text.GetRecords(), texts);
    ASSERT_EQ(line.ruby.GetEntries().size(), 1u);
    const STextRubyInfo& ruby = line.ruby.GetEntries().front().info;
    EXPECT_EQ(std::tuple(ruby.line, ruby.column, ruby.baseLength), std::tuple(0, 6, 2));
}

TEST_F(ScriptTextLine, NumbersAndRubyStandInRecordsOfAnyKind) {
    for (const ParamKind kind : {ParamKind::Record, ParamKind::Integer, ParamKind::Storage}) {
        ScenarioWriter script;
        constexpr std::uint32_t Numbers[] = {7, 400002};
        const std::uint32_t numbers = script.AddToPool(std::as_bytes(std::span(Numbers)));
        script.Command(1, 3, 0x10001);
        script.Argument(kind, static_cast<std::int32_t>(numbers), 1);
        script.Text("a");
        script.Argument(kind, static_cast<std::int32_t>(AddRuby(script, {})));
        EXPECT_EQ(Read(script), S_OK);
        EXPECT_EQ(line.number, 7u);
        EXPECT_EQ(line.voice, 400002u);
        EXPECT_TRUE(line.startsWithName);
        EXPECT_EQ(line.ruby.GetEntries().size(), 1u);
    }
}

TEST_F(ScriptTextLine, DamagedLinesAreRefused) {
    const struct {
        const char* what;
        std::size_t arguments;
        std::uint32_t counts;
        std::uint32_t place;  // of number and voice; the pool begins with them
        Ruby ruby;
        HRESULT expected = E_FILE_CORRUPT;
    } cases[] = {
        {"intact", 3, 0x10001, 0, {}, S_OK},
        {"more texts than arguments", 3, 0x10002, 0, {}},
        {"no text", 2, 0x10000, 0, {}},
        {"numbers outside of the pool", 3, 0x10001, 4000, {}},
        {"a ruby over nothing", 3, 0x10001, 0, {.length = 0}},
        {"a ruby before the first column", 3, 0x10001, 0, {.column = 0}},
        {"a ruby without text", 3, 0x10001, 0, {.size = 0}},
        {"a ruby that is longer than the pool", 3, 0x10001, 0, {.size = 900}},
        {"a ruby that is too long", 3, 0x10001, 0, {.size = 1025}},
    };
    for (const auto& c : cases) {
        ScenarioWriter script;
        constexpr std::uint32_t Numbers[] = {7, 0};
        script.AddToPool(std::as_bytes(std::span(Numbers)));
        script.Command(1, c.arguments, c.counts);
        script.Pool(c.place);
        if (c.arguments == 3) {
            script.Text("a");
        }
        script.Pool(AddRuby(script, c.ruby));
        EXPECT_EQ(Read(script), c.expected) << c.what;
    }
}
