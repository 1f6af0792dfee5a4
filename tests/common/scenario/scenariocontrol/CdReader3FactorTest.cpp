#include "scenariocontrol/CdReader3Factor.h"

#include <gtest/gtest.h>

#include "ScenarioWriter.h"
#include "TestFiles.h"
#include "scenariocontrol/CdReader31.h"

namespace {

std::vector<std::byte> MakeScript() {
    ScenarioWriter script;
    script.Label(ScenarioLabelKind::Entry, u"早上", 0);
    script.Label(ScenarioLabelKind::Entry, u"ab", 0);
    script.Label(ScenarioLabelKind::Entry, u"a", 8);
    script.Label(ScenarioLabelKind::Entry, u"b", 16);
    script.Command(13, 1);
    script.Text("text");
    return script.File();
}

template <typename T>
void Put(std::vector<std::byte>& file, std::size_t offset, T value) {
    std::memcpy(file.data() + offset, &value, sizeof(T));
}

/// So that only the damage under test is found.
void MendHeaderCrc(std::vector<std::byte>& file) {
    SealBlock(file, 0, 40);
}

}  // namespace

TEST(CdReader3Factor, FindsLabelsByTheirWholeName) {
    CCdReader3Factor script;
    ASSERT_EQ(script.Load(MakeScript()), S_OK);
    EXPECT_EQ(script.FindLabel(ScenarioLabelKind::Entry, u"a"), 8u);
    EXPECT_EQ(script.FindLabel(ScenarioLabelKind::Entry, u"ab"), 0u);
    EXPECT_EQ(script.FindLabel(ScenarioLabelKind::Entry, u"早上"), 0u);
    EXPECT_EQ(script.FindLabel(ScenarioLabelKind::Entry, u"b"), 16u);
    EXPECT_EQ(script.FindLabel(ScenarioLabelKind::Entry, u"abc"), std::nullopt);
    EXPECT_EQ(script.FindLabel(ScenarioLabelKind::Function, u"a"), std::nullopt);
}

TEST(CdReader3Factor, TheCursorWrapsAndStaysInside) {
    CCdReader3Factor script;
    ASSERT_EQ(script.Load(MakeScript()), S_OK);
    CCdReader31 cursor(script);
    EXPECT_FALSE(cursor.Next());
    EXPECT_TRUE(cursor.Next());
    cursor.SeekOffset(16);
    EXPECT_TRUE(cursor.IsAtEnd());
    EXPECT_EQ(cursor.Current().kind, 13);
    EXPECT_TRUE(cursor.Next());
    for (const std::uint32_t outside : {24u, 12u, 0xFFFFFFFFu}) {
        cursor.SeekOffset(8);
        cursor.SeekOffset(outside);
        EXPECT_EQ(cursor.GetOffset(), 0u);
    }
    EXPECT_EQ(cursor.ReadPoolString(4), "text");
    EXPECT_EQ(cursor.ReadPoolString(1), std::nullopt);
    EXPECT_FALSE(cursor.SeekPool(5));
    EXPECT_TRUE(cursor.SeekPool(2));
    EXPECT_EQ(cursor.ReadPoolRecord<std::uint32_t>(), std::nullopt);
}

TEST(CdReader3Factor, RefusesDamagedFilesAndKeepsTheOldOne) {
    const std::vector<std::byte> intact = MakeScript();
    constexpr std::size_t Section = 42;
    const struct {
        const char* what;
        std::function<void(std::vector<std::byte>&)> damage;
        HRESULT result = E_FILE_CORRUPT;
    } cases[] = {
        {"short header", [](auto& file) { file.resize(41); }, E_END_OF_FILE},
        {"header CRC", [](auto& file) { Put(file, 40, '!'); }},
        {"magic", [](auto& file) { Put(file, 0, 'X'), MendHeaderCrc(file); }},
        {"version", [](auto& file) { Put(file, 4, 2), MendHeaderCrc(file); }},
        {"negative count", [](auto& file) { Put(file, 8, -1), MendHeaderCrc(file); }},
        {"hostile count", [](auto& file) { Put(file, 8, 0x7FFFFFFF), MendHeaderCrc(file); }},
        {"a record too few", [](auto& file) { Put(file, 8, 3), MendHeaderCrc(file); }},
        {"negative size", [](auto& file) { Put(file, 12, -8), MendHeaderCrc(file); }},
        {"sizes that wrap at 32 bits",
         [](auto& file) { Put(file, 12, 0x7FFFFFFF), Put(file, 20, 0x7FFFFFFF), MendHeaderCrc(file); }},
        {"half a record", [](auto& file) { Put(file, 32, 12), MendHeaderCrc(file); }},
        {"label behind the stream", [](auto& file) { Put(file, Section, 24); }},
        {"label inside a record", [](auto& file) { Put(file, Section, 12); }},
        {"name longer than its section", [](auto& file) { Put(file, Section + 4, 0); }},
        {"section CRC", [](auto& file) { Put(file, Section + 8, '!'); }},
        {"pool CRC", [](auto& file) { file.back() ^= std::byte{1}; }},
        {"cut", [](auto& file) { file.pop_back(); }},
    };
    CCdReader3Factor script;
    ASSERT_EQ(script.Load(intact), S_OK);
    for (const auto& row : cases) {
        std::vector<std::byte> file = intact;
        row.damage(file);
        EXPECT_EQ(script.Load(file), row.result) << row.what;
        EXPECT_EQ(script.Records().size(), 2u);
    }
}

TEST(CdReader3Factor, FileLayout) {
    ScenarioWriter script;
    script.Label(ScenarioLabelKind::Function, u"f", 8);
    script.Command(12, 1, 2);
    script.Text("A");
    EXPECT_EQ(ToHex(script.File()),
              "56 45 4C 4D 00 00 01 00 "                          // magic, version
              "00 00 00 00 00 00 00 00 01 00 00 00 09 00 00 00 "  // labels of each kind: number, bytes
              "00 00 00 00 00 00 00 00 10 00 00 00 01 00 00 00 "  // the last kind, stream, pool
              "C8 A4 00 00 "                                      // CRC, that of no labels
              "08 00 00 00 94 95 95 95 F3 8F CE 00 00 "           // label, CRC over its plain form
              "0C 00 01 00 02 00 00 00 05 00 01 00 00 00 00 00 E1 C2 "
              "D4 8B F9");
}
