#include "ScenarioAssembler.h"

#include <gtest/gtest.h>

#include "TestFiles.h"
#include "VariableWriter.h"
#include "app/DataKeys.h"
#include "scenariocontrol/CdReader31.h"
#include "scenariocontrol/ScriptCommandTable.h"
#include "scenariocontrol/ScriptMath.h"
#include "scenariocontrol/ScriptStd.h"
#include "text/Text.h"

namespace {

constexpr ScriptCommand TextCommands[] = {{{.id = 1, .name = ScriptTextWord}, nullptr}};

CScriptCommandTable Commands() {
    CScriptCommandTable commands;
    commands.Add(ScriptStdCommands());
    commands.Add(ScriptMathCommands());
    commands.Add(TextCommands);
    return commands;
}
const CTevVariableDataBase Variables = ParseVariableSource("local rv\nlocal a\n");

std::vector<std::byte> Assemble(std::string_view source) {
    return AssembleScenario(source, Commands().Words(), Variables);
}

template <typename Function>
std::string GetMistake(Function function) {
    try {
        function();
    } catch (const std::runtime_error& mistake) {
        return mistake.what();
    }
    return "";
}

}  // namespace

TEST(ScenarioAssembler, LinesOfTextBecomeOneCommandWithSpeakerVoiceAndRuby) {
    CCdReader3Factor script;
    ASSERT_EQ(script.Load(Assemble("他走了。\n\n[小雪 voice 100001] 「早安！」\n> 今{天也|ㄊㄧㄢ}好\n")), S_OK);
    const std::span<const SScenarioRecord> records = script.Records();
    ASSERT_EQ(records.size(), 3u + 6u);
    EXPECT_EQ(records[0].count, 2);
    EXPECT_EQ(records[3].kind, 1);
    EXPECT_EQ(records[3].count, 5);
    EXPECT_EQ(records[3].value, 3u | 1u << 16);

    CCdReader31 cursor(script);
    EXPECT_EQ(records[4].count, 1);  // the first text is a name
    cursor.SeekPool(records[4].value);
    EXPECT_EQ(cursor.ReadPoolRecord<std::int32_t>(), 1);  // the second text of the script
    EXPECT_EQ(cursor.ReadPoolRecord<std::int32_t>(), 100001);
    const char16_t* const texts[] = {u"小雪", u"「早安！」", u" 今天也好"};
    for (std::size_t i = 0; i < std::size(texts); ++i) {
        cursor.SeekPool(records[5 + i].value);
        EXPECT_EQ(MbToWide(*cursor.ReadPoolString(records[5 + i].count)), texts[i]);
    }
    cursor.SeekPool(records[8].value);
    using Numbers = std::array<std::uint16_t, 4>;
    EXPECT_EQ(cursor.ReadPoolRecord<Numbers>(), (Numbers{2, 3, 2, 3}));
    const std::uint32_t length = *cursor.ReadPoolRecord<std::uint32_t>() ^ DataKeys::ScenarioTextLength;
    EXPECT_EQ(MbToWide(*cursor.ReadPoolString(length)), u"ㄊㄧㄢ");
}

TEST(ScenarioAssembler, SaysWhatIsWrongAndWhere) {
    const struct {
        const char* source;
        const char* message;
    } cases[] = {
        {"\nfly a\n", "line 2: there is no command \"fly\""},
        {"set b, 1\n", "line 1: \"b\" is no variable"},
        {"set 1, 1\n", "line 1: a number can't stand here"},
        {"set a\n", "line 1: argument 2 is missing"},
        {"set a, 1, 2\n", "line 1: \",\" is too much"},
        {"set a, 9999999999\n", "line 1: \"9999999999\" is no number"},
        {"label x\nlabel x\n", "line 2: the label \"x\" is there already"},
        {"label x\njump x y\n", "line 2: \"y\" is too much"},
        {"jump x\n\n", "line 1: there is no label \"x\" in the script"},
        {"jump \"x\n", "line 1: a text lacks its last quotation mark"},
        {"if a == 1 go x\n", "line 1: \"call\" expected in place of \"go\""},
        {"[小雪]\n\n", "line 2: a speaker has nothing to say"},
        {"do f\nfunction f\nend\n", "line 2: the script runs into the function \"f\""},
        {"function f\nlabel x\n", "line 2: the function \"f\" lacks its end"},
        {"jump x\nfunction f\nlabel x\nend\n", "line 1: the label \"x\" lies inside of a function"},
        {"do f with 1\nreturn\nfunction f\nend\n", "line 1: the function \"f\" takes 0 arguments"},
        {"constant a 1\n", "line 1: \"a\" is a variable"},
        {"絵文字😀\n", "line 1: the game's code page can't write all of \"絵文字😀\""},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(GetMistake([&] { Assemble(row.source); }), row.message);
    }
}

TEST(ScenarioAssembler, ChecksTheScriptsOfAFolderAgainstEachOther) {
    const TempFolder folder;
    folder.Put("story/first.txt", "constant Price 7\nlabel start\ndo pay in second with a\njump start in second\n");
    const auto assemble = [&] {
        return AssembleScenarioFolder(ToUtf8(folder.Root()) + "story", Commands().Words(), Variables);
    };
    const std::string path = ToUtf8(folder.Root()) + "story/first.txt, ";
    EXPECT_EQ(GetMistake(assemble), path + "line 3: there is no script \"second\"");
    folder.Put("story/second.txt", "function pay who\nadd who, Price\nend\n");
    EXPECT_EQ(GetMistake(assemble), path + "line 4: there is no label \"start\" in second");
    folder.Put("story/second.txt", "function pay who\nadd who, Price\nend\nlabel start\njump start in first\n");
    const std::vector<ArchiveEntry> scripts = assemble();
    ASSERT_EQ(scripts.size(), 2u);
    EXPECT_EQ(scripts[1].name, u"second.bin");
    CCdReader3Factor second;
    ASSERT_EQ(second.Load(scripts[1].data), S_OK);
    EXPECT_EQ(second.Records()[2].value, 7u);
}
