#include "scenariocontrol/BattleWordReader.h"

#include <gtest/gtest.h>

#include "AppFolders.h"
#include "TestFiles.h"
#include "app/ByteWriter.h"
#include "app/DataKeys.h"

namespace {

using Record = CCdReader1CRC::Record;

void WriteSection(ByteWriter& out, std::span<const std::byte> section) {
    const std::size_t start = out.Size();
    out.WriteBytes(section);
    if (!section.empty()) {
        out.WriteCrc(start);
    }
}

std::vector<std::byte> MakeFile(const std::vector<std::uint32_t>& index, const std::vector<Record>& records,
                                const ByteWriter& pool) {
    ByteWriter out;
    out.Write(static_cast<std::uint32_t>(index.size() * sizeof(std::uint32_t)));
    out.Write(static_cast<std::uint32_t>(records.size() * sizeof(Record)));
    out.Write(static_cast<std::uint32_t>(pool.Size()));
    out.WriteCrc();
    WriteSection(out, std::as_bytes(std::span(index)));
    WriteSection(out, std::as_bytes(std::span(records)));
    WriteSection(out, pool.Data());
    return out.Take();
}

void WriteText(ByteWriter& pool, std::string text) {
    pool.Write(static_cast<std::uint32_t>(text.size()) ^ DataKeys::BattleWordLength);
    for (char& character : text) {
        character = static_cast<char>(character ^ DataKeys::BattleWordText);
    }
    pool.WriteText(text);
}

/// One message of two variants: "Go", "now" and a shared line; and an empty line.
class BattleWordReader : public testing::Test {
protected:
    void SetUp() override {
        AppFolders().data = folder.Root();
        pool.Write(std::uint32_t{0});  // variants: index entries
        pool.Write(std::uint32_t{1});
        for (const std::uint32_t value : {7u, 0u, 2u}) {
            pool.Write(value);
        }
        WriteText(pool, "Go");
        WriteText(pool, "now");
        records = {{3, 2, 0}, {0}, {1, 0, 8}, {4, 2}, {0}, {5}, {0}};
    }
    void TearDown() override { AppFolders() = {}; }

    HRESULT Load(std::size_t message, std::uint32_t variant) {
        folder.Put("bw/words", MakeFile({16, 40, 16}, records, pool));
        return reader.LoadMessage(u"words", message, variant);
    }

    TempFolder folder;
    ByteWriter pool;
    std::vector<Record> records;
    CBattleWordReader reader;
};

}  // namespace

TEST_F(BattleWordReader, AMessageHasVariantsOfLines) {
    ASSERT_EQ(Load(0, 1), S_OK);
    ASSERT_EQ(reader.GetLines().size(), 2u);
    EXPECT_EQ(reader.GetLines()[0].value, 7u);
    EXPECT_EQ(reader.GetLines()[0].texts, (std::vector<std::u16string>{u"Go", u"now"}));
    EXPECT_EQ(reader.GetLines()[1].texts, reader.GetLines()[0].texts);
    ASSERT_EQ(Load(0, 2), S_OK);
    EXPECT_EQ(reader.GetLines().size(), 1u);
    EXPECT_EQ(Load(0, 3), S_OK);  // one at random
    EXPECT_EQ(Load(1, 1), E_INVALIDARG);
    EXPECT_EQ(reader.LoadEntry(u"words", 40), S_OK);
    EXPECT_EQ(reader.LoadEntry(u"words", 41), E_INVALID_DATA);
    for (const std::vector<std::byte>& empty : {MakeFile({}, {}, ByteWriter()), std::vector<std::byte>()}) {
        folder.Put("bw/words", empty);
        EXPECT_EQ(reader.LoadMessage(u"words", 0, 1), S_OK);
        EXPECT_TRUE(reader.GetLines().empty());
    }
}

TEST_F(BattleWordReader, ASharedLineMayBeSharedItself) {
    records[3] = {4, 1};
    records[5] = {4, 2};
    ASSERT_EQ(Load(0, 1), S_OK);
    EXPECT_EQ(reader.GetLines()[1].texts, (std::vector<std::u16string>{u"Go", u"now"}));
}

TEST_F(BattleWordReader, WhatMakesNoSenseIsRefused) {
    const std::vector<Record> good = records;
    const struct {
        const char* what;
        std::size_t at;
        Record record;
    } cases[] = {
        {"no variants", 0, {3, 0, 0}},
        {"values outside the pool", 0, {3, 2, 9999}},
        {"more than three lines", 4, {5}},
        {"a shared line that shares itself", 2, {4, 0}},
        {"a text outside the pool", 2, {1, 0, 0}},
        {"an unknown line", 2, {9}},
        {"no end behind the messages", 1, {5}},
    };
    for (const auto& row : cases) {
        records = good;
        records[row.at] = row.record;
        EXPECT_EQ(Load(0, 1), E_INVALID_DATA) << row.what;
    }
    std::vector<std::byte> file = MakeFile({16}, good, pool);
    for (std::size_t i = 0; i < file.size(); ++i) {
        std::vector<std::byte> damaged = file;
        damaged[i] ^= std::byte{0x10};
        folder.Put("bw/words", damaged);
        EXPECT_TRUE(Failed(reader.LoadMessage(u"words", 0, 1))) << i;
    }
}
