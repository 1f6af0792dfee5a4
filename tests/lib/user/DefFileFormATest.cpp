#include "user/DefFileFormA.h"

#include <gtest/gtest.h>

#include "DefinitionWriter.h"
#include "TestFiles.h"
#include "text/Text.h"

namespace {

/// What the handlers and the messages said, in order.
struct Story {
    std::u16string calls;
    std::vector<std::u16string> messages;
};

HRESULT Record(const SDefStatement& statement, DefStatementKind kind, void* context) {
    std::u16string& calls = static_cast<Story*>(context)->calls;
    calls += Format(u"%u", kind);
    for (const SDefArg& argument : statement) {
        calls += Format(u" %s:%u", argument.text, argument.kind);
    }
    calls += u"|";
    return S_OK;
}

HRESULT Refuse(const SDefStatement&, DefStatementKind, void*) {
    return E_PENDING;
}

constexpr SDefKeyword Inner[] = {{u"At", u"nn", Record}, {DefEndBlock, u"", Record}, {}};
constexpr SDefKeyword Root[] = {
    {u"Place", u"s", Record, Inner},
    {u"Any", u"*", Record},
    {u"One", u"?", Record},
    {u"Name", u"i", Record},
    {u"Refuse", u"", Refuse},
    {u"Wrong", u"z", Record},
    {},
};

void KeepMessage(const SSourceLocation&, std::u16string_view message, void* context) {
    static_cast<Story*>(context)->messages.emplace_back(message);
}

HRESULT Read(const std::vector<std::byte>& content, bool binary, Story& story) {
    const TempFolder folder;
    File file;
    EXPECT_EQ(file.Open(folder.Put("a", content), FileMode::Read), S_OK);
    return DefFileFormRead(file, static_cast<std::uint32_t>(content.size()), binary, Root, KeepMessage, &story);
}

}  // namespace

TEST(DefFileFormA, BothFormsCallTheSameHandlers) {
    struct Case {
        std::u16string_view text;
        std::u16string_view calls;
    };
    const Case cases[] = {
        {u"Place \"中 ;\n文\" {\r\n At 10 -20; # 註解 {\r}", u"1 Place:0 中 ;\n文:1|0 At:0 10:2 -20:2|2|"},
        {u"Any;Any a;Any a\"b\"0x1f;", u"0 Any:0|0 Any:0 a:0|0 Any:0 a:0 b:1 0x1f:2|"},
        {u"Any 0b101 0o17 0x1F -3 + \"\";", u"0 Any:0 0b101:2 0o17:2 0x1F:2 -3:2 +:2 :1|"},
        {u"Place \"a\" { }One 1;", u"1 Place:0 a:1|2|0 One:0 1:2|"},
        {u" # nothing", u""},
    };
    for (const Case& row : cases) {
        const std::string text = WideToMb(row.text);
        Story fromText, fromBinary;
        EXPECT_EQ(Read(Bytes(text), false, fromText), S_OK);
        EXPECT_EQ(fromText.calls, row.calls);
        EXPECT_EQ(Read(MakeBinaryDefinition(text), true, fromBinary), S_OK);
        EXPECT_EQ(fromBinary.calls, row.calls);
        EXPECT_EQ(fromText.messages.size() + fromBinary.messages.size(), 0u);
    }
}

TEST(DefFileFormA, FaultsAreReportedWithTheirLine) {
    struct Case {
        std::u16string_view text;
        HRESULT expected;
        std::u16string_view message;
    };
    const Case cases[] = {
        {u"\n\nNo;", E_FAIL, u"3 行目 : No は無効な識別子です。"},
        {u"Any 0o18;", E_FILE_CORRUPT, u"1 行目 : \"0o18\" は使用できない文字を含んでいます。"},
        {u"Any 012;", E_FILE_CORRUPT, u"1 行目 : \"012\" は使用できない文字を含んでいます。"},
        {u"Any 0r00ff;", E_FILE_CORRUPT, u"1 行目 : \"0r00ff\" は使用できない文字を含んでいます。"},
        {u"Any 1\n2", E_FILE_CORRUPT, u"2 行目 : ステートメント終端 ';' がありません。予期しないファイル終端です。"},
        {u"Place \"a\" {\n", E_FILE_CORRUPT, u"2 行目 : 區域終端がありません。予期しないファイル終端です。"},
        {u"Any {", E_FILE_CORRUPT, u"1 行目 : 無効な區域開始 '{' です。"},
        {u"}", E_FILE_CORRUPT, u"対応する區域開始がありません。"},
        {u";", E_FILE_CORRUPT, u"1 行目 : 空のステートメントです。"},
        {u"{", E_FILE_CORRUPT, u"1 行目 : 空のステートメントです。"},
        {u"Name a b;", S_OK, u"1 行目 : Name の引数が多すぎます。"},
        {u"Name;", E_FAIL, u"1 行目 : Name の引数が足りません。"},
        {u"Name 1;", E_FILE_CORRUPT, u"1 行目 : Name : 第 1 引数は識別子でなければなりません。"},
        {u"Place a {", E_FILE_CORRUPT, u"1 行目 : Place : 第 1 引数は文字列でなければなりません。"},
        {u"Place \"a\" { At 1 \"2\";", E_FILE_CORRUPT, u"1 行目 : At : 第 2 引数は数値でなければなりません。"},
        {u"Wrong 1;", E_FILE_CORRUPT, u"Wrong : フォーマット定義に無効な文字 z が含まれています。"},
        {u"Any 中;", E_FILE_CORRUPT, u""},
        {u"Refuse;", E_PENDING, u"1 行目 : Refuse は無効です。"},
    };
    for (const Case& row : cases) {
        Story story;
        EXPECT_EQ(Read(Bytes(WideToMb(row.text)), false, story), row.expected) << ToUtf8(row.text);
        EXPECT_EQ(story.messages.empty() ? u"" : story.messages[0], row.message);
    }
    Story story;
    EXPECT_EQ(Read(Bytes("Any " + std::string(261, 'a') + ";"), false, story), E_FILE_CORRUPT);
    EXPECT_EQ(Read(Bytes("Any \"\xA4"), false, story), E_FILE_CORRUPT);
    EXPECT_EQ(Read(MakeBinaryDefinition({{DefStatementKind::Statement, {}}}), true, story), E_FILE_CORRUPT);
    EXPECT_EQ(Read(MakeBinaryDefinition({{static_cast<DefStatementKind>(4), {}}}), true, story), E_INVALIDARG);
}

TEST(DefFileFormA, BinaryFormHasTheseBytes) {
    const std::vector<std::byte> intact = MakeBinaryDefinition("Any 1;");
    EXPECT_EQ(ToHex(intact),
              "44 54 46 41 00 00 02 00 E8 46 00 00 00 00 00 00 00 00 02 00 66 62 00 00 03 00 00 00 00 00 CE E0 "
              "7D 52 45 EA E5 00 00 01 00 02 00 00 00 A8 C8 0D D1 AD 00 00 00 00 03 00 00 00 00 00 CE E0");
    struct Case {
        std::size_t offset;
        std::u16string_view message;
    };
    const Case cases[] = {
        {0, u"異なるファイル形式か、ファイルが壊れています。"},
        {4, u"ファイルが壊れています。"},
        {14, u"ファイルが壊れています。"},
        {24, u"ファイルが壊れています。"},
        {33, u"ファイルが壊れています。"},
    };
    for (const Case& row : cases) {
        std::vector<std::byte> damaged = intact;
        damaged[row.offset] ^= std::byte{1};
        Story story;
        EXPECT_EQ(Read(damaged, true, story), E_FILE_CORRUPT);
        ASSERT_EQ(story.messages.size(), 1u);
        EXPECT_EQ(story.messages[0], row.message);
    }
    for (std::size_t size = 1; size < intact.size(); ++size) {
        Story story;
        EXPECT_EQ(Read({intact.begin(), intact.begin() + static_cast<std::ptrdiff_t>(size)}, true, story),
                  E_END_OF_FILE);
    }
}

TEST(DefFileFormA, ParsesNumbers) {
    struct Case {
        std::u16string_view text;
        std::uint32_t expected;
    };
    const Case cases[] = {
        {u"0b101", 5},       {u"0o17", 15},
        {u"0x1F", 31},       {u"0r11223344", 0x44332211},
        {u"0r1122", 0x2211}, {u"0R1122334455", 0x44332211},
        {u"0.5", 0},         {u"012", 0},
        {u"07", 7},          {u"-20", static_cast<std::uint32_t>(-20)},
        {u"+3", 3},          {u"0xg1", 0},
        {u"12ab", 12},       {u"", 0},
    };
    for (const Case& row : cases) {
        EXPECT_EQ(DefParseNumber(row.text), row.expected) << ToUtf8(row.text);
    }
}
