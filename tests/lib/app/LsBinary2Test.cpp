#include "app/LsBinary2.h"

#include <gtest/gtest.h>

#include "TableWriter.h"
#include "TestFiles.h"

namespace {

struct Weapon {
    std::int32_t id = 0;
    std::u16string name;
    std::array<std::uint16_t, 2> power{};

    bool operator==(const Weapon&) const = default;
};

class WeaponTable : public TLsBinary2<Weapon> {
public:
    CodePage page = CodePage::Chinese;

private:
    HRESULT ReadElement(CLsBinary2& in, Weapon& weapon) override {
        in.SetCodePage(page);
        return in.ReadColumns(weapon.id, weapon.name, weapon.power);
    }
};

const std::vector<Weapon> Weapons{{1, u"長劍", {7, 8}}, {-2, u"", {9, 10}}};

std::vector<std::byte> MakeTable() {
    TableWriter writer;
    for (const Weapon& weapon : Weapons) {
        writer.AddRecord(weapon.id, weapon.name, weapon.power);
    }
    return writer.Take();
}

HRESULT Load(WeaponTable& table, const std::vector<std::byte>& content) {
    const TempFolder folder;
    File file;
    EXPECT_EQ(file.Open(folder.Put("a.bin", content), FileMode::Read), S_OK);
    return table.Load(file);
}

}  // namespace

TEST(LsBinary2, TableHasTheseBytes) {
    const std::vector<std::byte> sound = MakeTable();
    EXPECT_EQ(ToHex(std::span(sound).subspan(32)),
              "01 00 00 00 04 00 00 00 55 C7 E5 1A 00 07 00 08 00 6D A5 FE FF FF FF 00 00 00 00 09 00 0A 00 7A 09");
    WeaponTable table;
    ASSERT_EQ(Load(table, sound), S_OK);
    EXPECT_TRUE(std::equal(Weapons.begin(), Weapons.end(), table.Elements().begin(), table.Elements().end()));

    for (std::size_t offset = 32; offset < sound.size(); ++offset) {
        std::vector<std::byte> damaged = sound;
        damaged[offset] ^= std::byte{1};
        const HRESULT hr = Load(table, damaged);
        EXPECT_TRUE(hr == E_FILE_CORRUPT || hr == E_END_OF_FILE) << offset;
        EXPECT_TRUE(table.Elements().empty());
    }
    EXPECT_EQ(Load(table, {sound.begin(), sound.begin() + 31}), E_FAIL);
    EXPECT_EQ(Load(table, {sound.begin(), sound.end() - 1}), E_END_OF_FILE);
}

TEST(LsBinary2, TextsOfTables) {
    struct Case {
        std::u16string stored;
        CodePage page;
        HRESULT expected;
    };
    const Case cases[] = {
        {std::u16string(15000, u'中'), CodePage::Chinese, S_OK},  // 30,000 bytes
        {u"\uFEFF中é", CodePage::Utf8, S_OK},
    };
    for (const Case& row : cases) {
        TableWriter writer(row.page);
        writer.AddRecord(std::int32_t{1}, row.stored, std::array<std::uint16_t, 2>{});
        WeaponTable table;
        table.page = row.page;
        ASSERT_EQ(Load(table, writer.Take()), row.expected);
        EXPECT_EQ(table.Elements()[0].name, row.page == CodePage::Utf8 ? row.stored.substr(1) : row.stored);
    }
    for (const std::int32_t length : {-1, 30001}) {
        TableWriter writer;
        writer.AddRecord(std::int32_t{1}, length, std::array<char, 30002>{});
        WeaponTable table;
        EXPECT_EQ(Load(table, writer.Take()), E_FILE_CORRUPT);
    }
}

TEST(LsBinary2, HoldsAtMost65535Records) {
    TableWriter writer;
    for (int i = 0; i < 65540; ++i) {
        writer.AddRecord(i, std::u16string(), std::array<std::uint16_t, 2>{});
    }
    WeaponTable table;
    EXPECT_EQ(Load(table, writer.Take()), S_OK);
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
