#include "scenariocontrol/ScenarioVariables.h"

#include <gtest/gtest.h>

#include "AppFolders.h"
#include "TestFiles.h"
#include "VariableWriter.h"
#include "text/Format.h"

namespace {

/// So many of each kind. The first local one is "rv", and the last one, if there are more, `last`.
CTevVariableDataBase MakeNames(std::uint16_t globals, std::uint16_t locals, const std::u16string& last = u"last") {
    CTevVariableDataBase names{{u"rv", LocalVariableBit}};
    for (std::uint16_t i = 0; i < globals; ++i) {
        names.emplace(Format(u"g%u", i), i);
    }
    for (std::uint16_t i = 1; i < locals; ++i) {
        names.emplace(i + 1 < locals ? Format(u"l%u", i) : last, LocalVariableBit + i);
    }
    return names;
}

}  // namespace

TEST(ScenarioVariables, StartUpTakesWhatFitsTheStores) {
    const std::u16string longest(64, u'x');
    CTevVariableDataBase behindTheStore = MakeNames(1, 1);
    behindTheStore.emplace(u"far", 50);
    std::vector<std::byte> damaged = WriteVariableFile(MakeNames(1, 1));
    damaged[40] ^= std::byte{1};
    const struct {
        const char* what;
        std::vector<std::byte> file;
        HRESULT result;
    } cases[] = {
        {"full stores", WriteVariableFile(MakeNames(50, 500)), S_OK},
        {"a global too many", WriteVariableFile(MakeNames(51, 1)), E_FAIL},
        {"a local too many", WriteVariableFile(MakeNames(1, 501)), E_FAIL},
        {"too many in all", WriteVariableFile(MakeNames(51, 500)), E_FILE_CORRUPT},
        {"the longest name", WriteVariableFile(MakeNames(1, 2, longest)), S_OK},
        {"a name too long", WriteVariableFile(MakeNames(1, 2, u'x' + longest)), E_FILE_CORRUPT},
        {"a place outside the store", WriteVariableFile(behindTheStore), E_FAIL},
        {"a damaged byte", damaged, E_FILE_CORRUPT},
        {"a short file", Bytes("VAR"), E_END_OF_FILE},
    };
    for (const auto& row : cases) {
        const TempFolder folder;
        AppFolders().data = folder.Root();
        folder.Put("tev/sarvel.var", row.file);
        EXPECT_EQ(ScenarioVariablesInit(), row.result) << row.what;
        EXPECT_EQ(LocalVariableNames().Names().contains(u"rv"), row.result == S_OK);
        ScenarioVariablesRelease();
    }
    AppFolders() = {};
}

TEST(ScenarioVariables, SavesGoByName) {
    CScenarioVariableNameList names;
    names.Add(u"b", 0);
    names.Add(u"a", 1);
    EXPECT_EQ(names.Add(u"a", 2), E_FAIL);
    CScenarioVariable store;
    ASSERT_EQ(store.Create(3, &names), S_OK);
    *store.FindValue(u"a") = -1;
    *store.FindValue(u"b") = 2;
    const TempFolder folder;
    File file;
    ASSERT_EQ(file.Open(folder.Root() + u"save", FileMode::Create), S_OK);
    std::uint32_t written = 0;
    ASSERT_EQ(store.WriteChunk(file, &written), S_OK);

    CScenarioVariableNameList otherOrder;
    otherOrder.Add(u"new", 0);
    otherOrder.Add(u"b", 1);
    otherOrder.Add(u"a", 2);
    CScenarioVariable other;
    ASSERT_EQ(other.Create(3, &otherOrder), S_OK);
    *other.FindValue(u"new") = 7;
    file.Seek(0, SeekFrom::Start);
    std::uint32_t read = 0;
    ASSERT_EQ(other.ReadChunk(file, &read), S_OK);
    EXPECT_EQ(read, written);
    EXPECT_EQ(std::vector(other.Values().begin(), other.Values().end()), (std::vector{7, 2, -1}));

    CScenarioVariableNameList fewer;
    fewer.Add(u"a", 0);
    ASSERT_EQ(other.Create(1, &fewer), S_OK);
    file.Seek(0, SeekFrom::Start);
    EXPECT_EQ(other.ReadChunk(file), E_FILE_CORRUPT);
    EXPECT_EQ(*other.FindValue(u"a"), 0);
}
