#include "savecontrol/GlobalSave.h"

#include <gtest/gtest.h>

#include "AppFolders.h"
#include "DiskFull.h"
#include "TestFiles.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "user/BitSwitchDynamic.h"

namespace {

/// A save folder of its own, and one global variable.
class GlobalSave : public testing::Test {
protected:
    GlobalSave() {
        AppFolders().save = m_folder.Root();
        m_names.Add(u"chapter", 0);
        GlobalVariables().Create(GlobalVariableCount, &m_names);
        GlobalSaveReset();
    }
    ~GlobalSave() override {
        GlobalSaveReset();
        TheReadTextFlags.Clear();
        GlobalVariables().Release();
        AppFolders().save.clear();
    }

    CScenarioVariableNameList m_names;
    const TempFolder m_folder;
    const Path m_path = m_folder.Root() + u"Sarvel000.bin";
};

}  // namespace

TEST_F(GlobalSave, ComesBackWithAllThatBelongsToThePlayer) {
    GlobalSaveUnlockCg(543);
    GlobalSaveUnlockCg(544);  // there is none
    GlobalSaveSetCgViewed(0);
    GlobalSaveUnlockSong(95);
    GlobalSaveSetClearFlag(1);
    GlobalSaveSetTitleValue(9);
    GlobalSaveSetLogoData({std::byte{1}});
    TheReadTextFlags.SetBit(u"main", 3);
    *GlobalVariables().FindValue(u"chapter") = 4;
    ASSERT_EQ(GlobalSaveSave(), S_OK);
    GlobalSaveReset();
    TheReadTextFlags.Clear();
    EXPECT_FALSE(GlobalSaveIsCgUnlocked(543));
    EXPECT_EQ(*GlobalVariables().FindValue(u"chapter"), 0);
    ASSERT_EQ(GlobalSaveLoad(), S_OK);
    EXPECT_TRUE(GlobalSaveIsCgUnlocked(543));
    EXPECT_FALSE(GlobalSaveIsCgUnlocked(544));
    EXPECT_FALSE(GlobalSaveIsCgViewed(543));
    EXPECT_TRUE(GlobalSaveIsCgViewed(0));
    EXPECT_TRUE(GlobalSaveIsSongUnlocked(95));
    EXPECT_TRUE(GlobalSaveIsClearFlag(1));
    EXPECT_TRUE(GlobalSaveIsVoiceHeard(6));
    EXPECT_EQ(GlobalSaveGetTitleValue(), 9u);
    EXPECT_EQ(GlobalSaveGetLogoData()[0], std::byte{1});
    EXPECT_TRUE(TheReadTextFlags.TestBit(u"main", 3));
    EXPECT_EQ(*GlobalVariables().FindValue(u"chapter"), 4);
}

TEST_F(GlobalSave, DamageIsFoundAndAFullDiskHarmsNothing) {
    ASSERT_EQ(GlobalSaveSave(), S_OK);
    const std::vector<std::byte> good = Bytes(ReadAll(m_path));
    {
        const DiskFull full(100);
        EXPECT_TRUE(Failed(GlobalSaveSave()));
    }
    EXPECT_EQ(Bytes(ReadAll(m_path)), good);
    EXPECT_EQ(m_folder.Count(), 1u);

    const auto load = [&](std::size_t offset, std::uint8_t value, std::size_t blockStart, std::size_t blockSize) {
        std::vector<std::byte> bad = good;
        bad[offset] = std::byte(value);
        SealBlock(bad, blockStart, blockSize);
        m_folder.Put("Sarvel000.bin", bad);
        return GlobalSaveLoad();
    };
    EXPECT_EQ(load(18, 2, 10, 12), S_OK) << "the second version says nothing";
    EXPECT_EQ(load(0, 'X', 10, 12), E_FILE_CORRUPT) << "magic";
    EXPECT_EQ(load(14, 1, 10, 12), E_FILE_CORRUPT) << "version";
    EXPECT_EQ(load(24, 'X', 24, 76), E_FILE_CORRUPT) << "tag of a block";
    EXPECT_EQ(load(212, 16, 208, 20), E_FILE_CORRUPT) << "length of a block";
    EXPECT_EQ(load(good.size() - 50, 'X', good.size() - 50, 48), E_FILE_CORRUPT) << "tag of the last block";
    m_folder.Put("Sarvel000.bin", std::span(good).first(good.size() - 1));
    EXPECT_EQ(GlobalSaveLoad(), E_END_OF_FILE);
}
