#include "ScenarioAssembler.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "TestFiles.h"
#include "VariableWriter.h"
#include "app/DataKeys.h"
#include "scenariocontrol/CdReader31.h"
#include "scenariocontrol/ScriptCommandTable.h"
#include "scenariocontrol/ScriptMath.h"
#include "scenariocontrol/ScriptStd.h"
#include "text/Text.h"

namespace {

constexpr ScriptArgument Choices[] = {ScriptArgument::Groups, ScriptArgument::Text};
constexpr ScriptArgument Shop[] = {ScriptArgument::JapaneseText};
constexpr ScriptCommand TextCommands[] = {{{.id = 1, .name = ScriptTextWord}, nullptr},
                                          {{.id = 101, .name = "shop", .arguments = Shop}, nullptr},
                                          {{.id = 100, .name = "choose", .arguments = Choices}, nullptr}};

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
        {"\nfly a\n", "2: there is no command \"fly\"; text that begins with a letter gets a \">\" in front"},
        {"set b, 1\n", "1: nothing is called \"b\""},
        {"set 1, 1\n", "1: a number can't stand here"},
        {"set a\n", "1: argument 2 is missing"},
        {"set a, 1, 2\n", "1: \",\" is too much"},
        {"set a, 9999999999\n", "1: \"9999999999\" is no number"},
        {"label x\nlabel x\n", "2: the label \"x\" is there already"},
        {"label x\njump x y\n", "2: \"y\" is too much"},
        {"jump x\n\n", "1: there is no label \"x\" in the script"},
        {"jump \"x\n", "1: a text lacks its last quotation mark"},
        {"if a == 1 go x\n", "1: \"jump\" or \"call\" expected before \"go\""},
        {"[小雪]\n\n", "2: a speaker has nothing to say"},
        {"do f\nfunction f\nend\n", "2: the script runs into the function \"f\""},
        {"function f\nlabel x\n", "2: the function \"f\" lacks its end"},
        {"jump x\nfunction f\nlabel x\nend\n", "1: the label \"x\" lies inside of a function"},
        {"do f with 1\nreturn\nfunction f\nend\n", "1: the function \"f\" takes 0 arguments, and here stand 1"},
        {"do f 1\nreturn\nfunction f\nend\n", "1: \"with\" expected in place of \"1\""},
        {"constant a 1\n", "1: \"a\" is a variable"},
        {"絵文字😀\n", "1: the game can't write the \"絵\" of \"絵文字😀\""},
        {"choose\n", "1: argument 1 is missing"},
        {"choose \"1\", \"2\", \"3\", \"4\", \"5\", \"6\", \"7\"\n", "1: there is room for 6 choices"},
        {"choose \"好\", \"一二三四五六七八九十一二三四五六七八九\"\n",
         "1: the choice \"一二三四五六七八九十一二三四五六七八九\" is too long: there is room for 18 characters"},
        {"[一二三四五六七八] 「早安！」\n",
         "1: the name \"一二三四五六七八\" is too long: there is room for 7 characters"},
        {"一\n二\n三\n四\n五\n",
         "5: the page is too long: there is room for 4 lines of 30 characters, and an empty line begins the next page"},
        {"1一二三四五六七八九十一二三四五六七八九十一二三四五六七八九"
         "2一二三四五六七八九十一二三四五六七八九十一二三四五六七八九"
         "3一二三四五六七八九十一二三四五六七八九十一二三四五六七八九"
         "4一二三四五六七八九十一二三四五六七八九十一二三四五六七八九好了\n",
         "1: the page is too long: there is room for 4 lines of 30 characters, and an empty line begins the next page"},
        {"燈塔|ㄉㄥ ㄊㄚˇ}\n", "1: braces stand around a word and the small text over it: {word|small text}"},
        {"{燈塔|}\n", "1: braces stand around a word and the small text over it: {word|small text}"},
        {"{燈塔}的{人|ㄖㄣˊ}\n", "1: braces stand around a word and the small text over it: {word|small text}"},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(GetMistake([&] { Assemble(row.source); }), row.message);
    }
}

TEST(ScenarioAssembler, ReturnsFindTheirCallWhateverIsCalledElsewhere) {
    const auto returnsOf = [](const std::string& calls) {
        CCdReader3Factor script;
        EXPECT_EQ(script.Load(Assemble("label start\n" + calls + "label end\ncall tea\nlabel tea\nlabel song\n")),
                  S_OK);
        std::set<std::string> names;
        for (const SScenarioLabel& label : script.Labels(ScenarioLabelKind::Return)) {
            EXPECT_LE(label.name.size(), 64u);  // what saves keep
            names.insert(label.name);
        }
        return names;
    };
    const std::set<std::string> before = returnsOf("call tea\ncall song\ncall song\n");
    const std::set<std::string> without = returnsOf("call song\ncall song\n");
    EXPECT_EQ(before.size(), 4u);
    EXPECT_EQ(without.size(), 3u);
    EXPECT_TRUE(std::ranges::includes(before, without));
}

TEST(ScenarioAssembler, ChecksTheScriptsOfAFolderAgainstEachOther) {
    const TempFolder folder;
    folder.Put("story/first.txt", "constant Price 7\nlabel start\ndo pay in second with a\njump start in second\n");
    const auto assemble = [&] {
        return AssembleScenarioFolder(ToUtf8(folder.Root()) + "story", Commands().Words(), Variables);
    };
    const std::string path = ToUtf8(folder.Root()) + "story/first.txt:";
    EXPECT_EQ(GetMistake(assemble), path + "3: there is no script \"second\"");
    folder.Put("story/second.txt", "function pay who\nadd who, Price\nend\n");
    EXPECT_EQ(GetMistake(assemble), path + "4: there is no label \"start\" in second");
    folder.Put("story/second.txt", "function pay who\nadd who, Price\nend\nlabel start\njump start in first\n");
    folder.Put("story/third.txt", "\xEF\xBB\xBFlabel end\r\n「再見。」\r\n");
    EXPECT_EQ(GetMistake(assemble),
              ToUtf8(folder.Root()) +
                  "story/third.txt:2: the script has no end and would begin again: a command like "
                  "\"jump\" leads away");
    std::filesystem::remove(ToUtf8(folder.Root()) + "story/third.txt");
    for (const char* const leftByEditors : {".first.txt.swp", ".first.txt", "first.txt~", "#first.txt#"}) {
        folder.Put("story/" + std::string(leftByEditors), "\"");
    }
    const std::vector<ArchiveEntry> entries = assemble();
    ASSERT_EQ(entries.size(), 4u);
    EXPECT_EQ(entries[2].name, u"second.bin");
    EXPECT_EQ(entries[3].name, u"second.lines");
    CCdReader3Factor second;
    ASSERT_EQ(second.Load(entries[2].data), S_OK);
    EXPECT_EQ(second.Records()[2].value, 7u);
}

TEST(ScenarioAssembler, AsksWhetherNamesExistWhereTheyEndUp) {
    const TempFolder folder;
    folder.Put("story/first.txt",
               "constant Price 7\nfunction pay who, much\nadd who, much\nend\nlabel start\ndo pay with a, Price\n"
               "[薇塔 voice Price] 「好。」\njump start\n");
    std::set<std::string> asked;
    const auto ask = [&asked](std::string_view command, std::size_t argument, const std::string& name) {
        asked.insert(std::string(command) + " " + std::to_string(argument) + " " + name);
        return false;
    };
    AssembleScenarioFolder(ToUtf8(folder.Root()) + "story", Commands().Words(), Variables, {}, nullptr, ask);
    EXPECT_EQ(asked, (std::set<std::string>{"add 2 Price", "voice 1 Price"}));
}

TEST(ScenarioAssembler, WritesTextsForTheCommandsToWhichFunctionsHandThem) {
    const TempFolder folder;
    folder.Put("story/first.txt", "label here\ndo visit in second with \"港\"\njump here\n");
    folder.Put("story/second.txt", "label 港\njump 港\nfunction visit name\nshop name\nend\n");
    const auto assemble = [&] {
        const auto isLabel = [](std::string_view command, std::size_t, const std::string&) {
            return command == "shop";
        };
        return AssembleScenarioFolder(ToUtf8(folder.Root()) + "story", Commands().Words(), Variables, {}, nullptr,
                                      isLabel);
    };
    const auto readText = [&assemble](CodePage page) {
        CCdReader3Factor first;
        EXPECT_EQ(first.Load(assemble()[0].data), S_OK);
        CCdReader31 cursor(first);
        cursor.SeekPool(first.Records()[3].value);
        return MbToWide(*cursor.ReadPoolString(first.Records()[3].count), page);
    };
    EXPECT_EQ(readText(CodePage::Japanese), u"港");
    folder.Put("story/second.txt", "label 港\njump 港\nfunction visit name\nchoose name\nshop name\nend\n");
    EXPECT_EQ(readText(CodePage::Chinese), u"港") << "the player sees it";

    folder.Put("story/second.txt", "function visit name\nshop name\nend\n");
    EXPECT_EQ(GetMistake(assemble), ToUtf8(folder.Root()) + "story/first.txt:2: there is no label \"港\" in second");
}
