#include "app/LsBinary2.h"

#include <gtest/gtest.h>

#include "TableWriter.h"
#include "TestFiles.h"

namespace {

struct Weapon {
    std::int32_t id = 0;
    TFixedText<4> name;
    std::array<std::uint16_t, 3> power{};  // the file has no second one

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.name);
        column("power", self.power[2]);
        column("power", Places<0, 1>(self.power));
    }
    bool operator==(const Weapon&) const = default;
};

const std::vector<Weapon> Weapons{{1, u"長劍", {8, 0, 7}}, {-2, u"", {10, 0, 9}}};

/// A text column made by hand, for lengths that no writer gives.
struct AnyText {
    std::int32_t length = 0;
    std::array<char, 30001> text{};

    static void Columns(auto& self, auto&& column) {
        column("length", self.length);
        column("text", self.text);
    }
};
struct LongText {
    static constexpr CodePage TableTexts = CodePage::Utf8;
    TFixedText<15001> text;

    static void Columns(auto& self, auto&& column) { column("text", self.text); }
};

template <typename T>
HRESULT Load(TLsBinary2<T>& table, const std::vector<std::byte>& content) {
    const TempFolder folder;
    File file;
    EXPECT_EQ(file.Open(folder.Put("a.bin", content), FileMode::Read), S_OK);
    return table.Load(file);
}

}  // namespace

TEST(LsBinary2, TableHasTheseBytes) {
    const std::vector<std::byte> intact = MakeTable<Weapon>(Weapons);
    EXPECT_EQ(ToHex(std::span(intact).subspan(32)),
              "01 00 00 00 04 00 00 00 55 7C 5E A1 00 07 00 08 00 6D A5 FE FF FF FF 00 00 00 00 09 00 0A 00 7A 09");
    TLsBinary2<Weapon> table;
    ASSERT_EQ(Load(table, intact), S_OK);
    EXPECT_TRUE(std::ranges::equal(Weapons, table.Elements()));

    for (std::size_t offset = 32; offset < intact.size(); ++offset) {
        std::vector<std::byte> damaged = intact;
        damaged[offset] ^= std::byte{1};
        const HRESULT hr = Load(table, damaged);
        EXPECT_TRUE(hr == E_FILE_CORRUPT || hr == E_END_OF_FILE) << offset;
        EXPECT_TRUE(table.Elements().empty());
    }
    EXPECT_EQ(Load(table, {intact.begin(), intact.begin() + 31}), E_FAIL);
    EXPECT_EQ(Load(table, {intact.begin(), intact.end() - 1}), E_END_OF_FILE);
}

TEST(LsBinary2, TextsOfTables) {
    const LongText mixed[] = {{u"\uFEFF中é"}, {std::u16string(10000, u'中')}};  // 30,000 bytes
    TLsBinary2<LongText> texts;
    ASSERT_EQ(Load(texts, MakeTable<LongText>(mixed)), S_OK);
    EXPECT_EQ(texts.Elements()[0].text, u"中é");
    EXPECT_EQ(texts.Elements()[1].text, mixed[1].text);

    const Weapon longName[] = {{1, u"一二三四", {}}};
    TLsBinary2<Weapon> weapons;
    ASSERT_EQ(Load(weapons, MakeTable<Weapon>(longName)), S_OK);
    EXPECT_EQ(weapons.Elements()[0].name, u"一二三");

    for (const std::int32_t length : {-1, 30001}) {
        const AnyText bad[] = {{length}};
        EXPECT_EQ(Load(texts, MakeTable<AnyText>(bad)), E_FILE_CORRUPT);
    }
}

TEST(LsBinary2, HoldsAtMost65535Records) {
    std::vector<Weapon> many(65540);
    for (std::size_t i = 0; i < many.size(); ++i) {
        many[i].id = static_cast<std::int32_t>(i);
    }
    TLsBinary2<Weapon> table;
    EXPECT_EQ(Load(table, MakeTable<Weapon>(many)), S_OK);
    EXPECT_EQ(table.Elements().size(), 65535u);
    EXPECT_EQ(table.Elements().back().id, 65534);
}

TEST(LsBinary2, TextsOfSaves) {
    const TempFolder folder;
    const std::u16string text(600, u'文');
    File file;
    ASSERT_EQ(file.Open(folder.Root() + u"a", FileMode::Create), S_OK);
    CLsBinary2 record(file);
    ASSERT_EQ(record.WriteStringW(text), S_OK);
    ASSERT_EQ(record.WriteCrc(), S_OK);

    std::u16string read;
    ASSERT_EQ(file.Seek(0, SeekFrom::Start), S_OK);
    record.ResetCrc();
    EXPECT_EQ(record.ReadStringW(read, 600), S_OK);
    EXPECT_EQ(read, text);
    EXPECT_EQ(record.CheckCrc(), S_OK);

    ASSERT_EQ(file.Seek(0, SeekFrom::Start), S_OK);
    EXPECT_EQ(record.ReadStringW(read, 599), E_FILE_CORRUPT);
    EXPECT_EQ(read, u"");
    const std::int32_t odd = 3;
    ASSERT_EQ(file.Seek(0, SeekFrom::Start), S_OK);
    ASSERT_EQ(file.Write(&odd, sizeof odd), S_OK);
    ASSERT_EQ(file.Seek(0, SeekFrom::Start), S_OK);
    EXPECT_EQ(record.ReadStringW(read, 600), E_FILE_CORRUPT);
}

TEST(LsBinary2, RecordsAreGatheredAndReadAhead) {
    const TempFolder folder;
    const Path path = folder.Put("save", "head");
    File file;
    ASSERT_EQ(file.Open(path, FileMode::ReadWrite), S_OK);
    ASSERT_EQ(file.Seek(0, SeekFrom::End), S_OK);
    const std::array<std::int16_t, 2> pair{3, -4};
    CLsBinary2 out(file);
    out.Gather();
    ASSERT_EQ(out.WriteNumbers(7, pair), S_OK);
    ASSERT_EQ(out.WriteStringW(u"剣"), S_OK);
    ASSERT_EQ(out.WriteCrc(), S_OK);
    EXPECT_EQ(ReadAll(path), "head");
    ASSERT_EQ(out.Flush(), S_OK);
    ASSERT_EQ(file.Write("tail", 4), S_OK);

    ASSERT_EQ(file.Seek(4, SeekFrom::Start), S_OK);
    CLsBinary2 in(file);
    in.ReadAhead();
    std::int32_t number = 0;
    std::array<std::int16_t, 2> numbers{};
    std::u16string text;
    ASSERT_EQ(in.ReadNumbers(number, numbers), S_OK);
    ASSERT_EQ(in.ReadStringW(text, 1), S_OK);
    ASSERT_EQ(in.CheckCrc(), S_OK);
    EXPECT_EQ(number, 7);
    EXPECT_EQ(numbers, pair);
    EXPECT_EQ(text, u"剣");
    ASSERT_EQ(in.EndReadAhead(file), S_OK);
    std::array<char, 4> tail{};
    ASSERT_EQ(file.Read(tail.data(), tail.size()), S_OK);
    EXPECT_EQ(std::string_view(tail.data(), 4), "tail");
}
