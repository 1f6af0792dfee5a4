#include <gtest/gtest.h>

#include <sys/stat.h>

#include "AppFolders.h"
#include "DiskFull.h"
#include "RoomSaveParts.h"
#include "TestFiles.h"
#include "TestGraphics.h"
#include "VariableWriter.h"
#include "dialogs/MessageBox.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveDeque.h"
#include "savecontrol/LocalSaveFile.h"
#include "savecontrol/SaveThumbnail.h"
#include "savecontrol/SaveTime.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "text/Text.h"
#include "threads/Clock.h"
#include "userinterface/UIFControl.h"

namespace {

constexpr std::size_t HeadSize = 167;

class SaveSlot : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        ScriptMessageBoxAnswers({});
        Clock::StartStepping();
        m_control.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(m_control, TheGraphics);
        AppFolders().save = m_folder.Root();
        AppFolders().data = m_data.Root();
        m_data.Put("tev/sarvel.var", WriteVariableFile(ParseVariableSource("local gold")));
        ASSERT_EQ(ScenarioVariablesInit(), S_OK);
        JoinRoomSaveParts();
        LocalSaveResetState();
        ASSERT_EQ(LocalSaveRegisterData(TheLocalSaveData()), S_OK);
        ASSERT_EQ(SaveDataCreateThumbSurface(SaveDataThumbnail()), S_OK);
    }
    void TearDown() override {
        LocalSaveClearRotations();
        LocalSaveReleaseData();
        SaveDataReleaseThumbnails();
        TheTaskController.reset();
        ScenarioVariablesRelease();
        AppFolders() = {};
        Clock::StopStepping();
        GraphicsFixture::TearDown();
    }

    static std::string Content(std::uint32_t slot) { return ReadAll(LocalSaveGetSlotPath(slot)); }
    static CLocalSceneParam& Scene() { return CurrentGameState().GetSceneParam(); }
    void Put(std::uint32_t slot, std::string_view content) {
        m_folder.Put("Sarvel" + std::to_string(slot) + ".bin", content);
    }
    /// Saves so many times, and returns the slots that were written.
    static std::string Save(CLocalSaveDeque& rotation, int count) {
        std::string slots;
        for (int index = 0; index < count; ++index) {
            Clock::Advance(1000);
            std::uint32_t slot = 0;
            EXPECT_EQ(rotation.SaveToOldest(&slot), S_OK);
            slots += std::to_string(slot) + " ";
        }
        return slots;
    }

    const TempFolder m_folder;  // of the saves
    const TempFolder m_data;
    GsUIF::CControl m_control;
};

}  // namespace

TEST_F(SaveSlot, TheHeadStandsInTheFileAsEveryVersionReadsIt) {
    SLocalSaveHeader header;
    header.saveTime = SaveTimeFrom({2007, 3, 2, 6, 12, 30, 15, 250});
    header.playTime = 0x0102030405;
    header.difficulty = 2;
    header.spare = 0x1122;
    header.bits = 0x33445566;
    header.value = 0x77;
    header.flags = SLocalSaveHeader::GameClearFlag;
    header.title = u"twenty characters 20";
    header.comment = u"ok";
    const Path path = LocalSaveGetSlotPath(7);
    std::vector<std::byte> content;
    ASSERT_EQ(LocalSavePackFile(header, nullptr, TheLocalSaveData(), content), S_OK);
    ASSERT_EQ(ReplaceFile(path, content), S_OK);

    const std::string file = Content(7);
    const std::string head = file.substr(0, HeadSize);
    EXPECT_EQ(head.substr(0, 22), std::string("BREXSarvelLOCL\0\1\1\0\0\0\1\0", 22));
    EXPECT_EQ(ToHex(Bytes(head.substr(28, 37))),
              ToHex(FromHex("48 44 52 5F 00 00 00 00 00 00 00 00 20 0B 4E 31 EB 5F C7 01 05 04 03 02 01 00 00 00 02 22 "
                            "11 66 55 44 33 77 01")));
    SLocalSaveHeader read;
    ASSERT_EQ(LocalSaveReadFile(path, read, TheLocalSaveData()), S_OK);
    header.title = u"twenty characters ";
    header.version = 0x00010100;
    header.version2 = 0x00010000;
    EXPECT_EQ(read, header);
    EXPECT_EQ(SaveTimeToSystemTime(read.saveTime).milliseconds, 250);
    EXPECT_EQ(SaveTimeToSystemTime(~0ull).year, 0);
}

TEST_F(SaveSlot, ADamagedFileIsRefusedAndTheHeadStays) {
    ASSERT_EQ(LocalSaveSaveSlot(1, nullptr), S_OK);
    const std::string intact = Content(1);
    struct {
        std::size_t at;
        char byte;
        HRESULT read, verified;
    } constexpr Cases[]{
        {0, 'X', E_FILE_CORRUPT, E_FILE_CORRUPT},
        {4, 'X', E_FILE_CORRUPT, E_FILE_CORRUPT},
        {10, 'X', E_FILE_CORRUPT, E_FILE_CORRUPT},
        {23, 'X', E_FILE_CORRUPT, E_FILE_CORRUPT},  // the place of the game state
        {60, 'X', E_FILE_CORRUPT, E_FILE_CORRUPT},  // the header
        {168, 'X', S_OK, E_FILE_CORRUPT},           // the picture's length
    };
    for (const auto& damage : Cases) {
        std::string content = intact;
        content[damage.at] = damage.byte;
        Put(2, "");
        m_folder.Put("Sarvel002.bin", content);
        LocalSaveCurrentHeader().comment = u"mine";
        EXPECT_EQ(LocalSaveLoadSlot(2), damage.read) << damage.at;
        EXPECT_EQ(LocalSaveVerifySlot(2), damage.verified) << damage.at;
        EXPECT_EQ(LocalSaveCurrentHeader().comment, Failed(damage.read) ? u"mine" : u"") << damage.at;
        CLocalSaveInfo info;
        ASSERT_EQ(info.Reset(), S_OK);
        info.slot = 2;
        EXPECT_TRUE(Failed(info.Load())) << damage.at;
    }
    for (const std::size_t size : {std::size_t{0}, std::size_t{15}, std::size_t{100}, intact.size() - 1}) {
        m_folder.Put("Sarvel002.bin", intact.substr(0, size));
        EXPECT_EQ(LocalSaveVerifySlot(2), E_FILE_CORRUPT) << size;
    }
    m_folder.Put("Sarvel002.bin", intact.substr(0, intact.size() / 2));
    EXPECT_TRUE(Failed(LocalSaveLoadSlot(2)));
}

TEST_F(SaveSlot, LoadingBringsTheGameBackWithItsHead) {
    Scene().SetCursor(77);
    Scene().SetSaveTitle(u"at the inn");
    LocalSaveTakeSceneTitle();
    LocalSaveSetDifficulty(7);
    LocalSaveAddPlayTime(5000);
    ASSERT_EQ(LocalSaveSaveSlot(100, nullptr), S_OK);
    Scene().SetCursor(5);
    LocalSaveResetState();
    EXPECT_EQ(Scene().GetCursor(), 0u);
    ASSERT_EQ(LocalSaveLoadSlot(100), S_OK);
    EXPECT_EQ(Scene().GetCursor(), 77u);
    EXPECT_EQ(LocalSaveCurrentHeader().title, u"at the inn");
    EXPECT_EQ(LocalSaveGetDifficulty(), 3u);
    LocalSaveAddPlayTime(0xFFFFFFFF);
    EXPECT_EQ(LocalSaveCurrentHeader().playTime, 3'596'400'000u);
}

TEST_F(SaveSlot, AFailedSaveLeavesTheOldOne) {
    ASSERT_EQ(LocalSaveSaveSlot(1, nullptr), S_OK);
    const std::string old = Content(1);
    Scene().SetCursor(3);
    {
        const DiskFull full(old.size() / 2);
        EXPECT_TRUE(Failed(LocalSaveSaveSlot(1, nullptr)));
    }
    EXPECT_EQ(Content(1), old);
    chmod(ToUtf8(LocalSaveGetSlotPath(1)).c_str(), 0444);
    EXPECT_EQ(LocalSaveSaveSlot(1, nullptr), E_READ_ONLY);
    EXPECT_EQ(Content(1), old);
    EXPECT_EQ(m_folder.Count(), 1u);
}

TEST_F(SaveSlot, AGameThatCanNotKeepItselfSaysSoOnceUntilItCan) {
    LocalSaveKeepGame();
    LocalSaveTellFailedKeeping();
    ASSERT_EQ(LocalSaveFindNewest(), InterruptSlot);
    const std::size_t before = ShownMessageBoxes().size();
    chmod(ToUtf8(LocalSaveGetSlotPath(InterruptSlot)).c_str(), 0444);
    for (int rest = 0; rest < 3; ++rest) {
        LocalSaveKeepGame();
        LocalSaveTellFailedKeeping();
    }
    EXPECT_EQ(ShownMessageBoxes().size(), before + 1);
    for (const mode_t mode : {0644, 0444}) {
        chmod(ToUtf8(LocalSaveGetSlotPath(InterruptSlot)).c_str(), mode);
        LocalSaveKeepGame();
        LocalSaveTellFailedKeeping();
    }
    EXPECT_EQ(ShownMessageBoxes().size(), before + 2);
}

TEST_F(SaveSlot, SlotZeroIsNone) {
    m_folder.Put("Sarvel000.bin", "the player's progress");
    EXPECT_FALSE(LocalSaveGetAttributes(0).exists);
    EXPECT_FALSE(LocalSaveIsSlotFile(0));
    EXPECT_FALSE(LocalSaveDeleteSlot(0));
    EXPECT_EQ(LocalSaveVerifySlot(0), E_INVALIDARG);
    EXPECT_EQ(LocalSaveLoadSlot(0), E_INVALIDARG);
    EXPECT_EQ(LocalSaveSaveSlot(0, nullptr), E_INVALIDARG);
    EXPECT_EQ(Content(0), "the player's progress");
}

TEST_F(SaveSlot, DeletingTheNewestSaveForgetsIt) {
    ASSERT_EQ(LocalSaveSaveSlot(4, nullptr), S_OK);
    TheSystemInf.SetNewestSlot(4);
    EXPECT_TRUE(LocalSaveDeleteSlot(4));
    EXPECT_EQ(TheSystemInf.GetNewestSlot(), -1);
    EXPECT_FALSE(LocalSaveDeleteSlot(4));
}

TEST_F(SaveSlot, RotationsFillTheirPlacesAndThenReplaceTheOldest) {
    CLocalSaveDeque rotation;
    ASSERT_EQ(rotation.Init(RotationSlotCount, FirstAutoSlot), S_OK);
    EXPECT_EQ(Save(rotation, 12), "101 102 103 104 105 106 107 108 109 110 101 102 ");
    EXPECT_EQ(rotation.GetEntry(0)->slot, 102u);

    Put(105, "damaged");
    chmod(ToUtf8(LocalSaveGetSlotPath(103)).c_str(), 0444);
    CLocalSaveDeque next;  // of the next start
    ASSERT_EQ(next.Init(RotationSlotCount, FirstAutoSlot), S_OK);
    EXPECT_EQ(next.GetSaveCount(), 9u);
    EXPECT_EQ(Save(next, 12), "105 104 106 107 108 109 110 101 102 105 104 106 ");
    EXPECT_EQ(rotation.Init(10, 9990), E_INVALIDARG);
}

TEST_F(SaveSlot, ASaveThatCouldNotBeReadAtTheStartIsWrittenOverInItsTurn) {
    CLocalSaveDeque rotation;
    ASSERT_EQ(rotation.Init(3, FirstAutoSlot), S_OK);
    Save(rotation, 2);
    const std::string intact = Content(101);
    Put(101, "unreadable");
    CLocalSaveDeque next;
    ASSERT_EQ(next.Init(3, FirstAutoSlot), S_OK);
    Put(101, intact);
    EXPECT_EQ(Save(next, 3), "103 101 102 ");
}

TEST_F(SaveSlot, AGameThatWasLeftKeepsItsPlaceUntilItIsAmongTheAutomaticSaves) {
    TheAutoSaves.Init(1, FirstAutoSlot);
    Save(TheAutoSaves, 1);
    const std::string place = ToUtf8(LocalSaveGetSlotPath(FirstAutoSlot));
    Scene().SetCursor(1);
    LocalSaveKeepGame();
    const std::string left = Content(InterruptSlot);

    chmod(place.c_str(), 0444);
    LocalSaveKeepEarlierGame();
    Scene().SetCursor(2);
    LocalSaveKeepGame();
    EXPECT_TRUE(Failed(LocalSaveSaveSlot(InterruptSlot, nullptr)));
    EXPECT_EQ(Content(InterruptSlot), left);
    chmod(place.c_str(), 0644);
    LocalSaveKeepGame();
    EXPECT_EQ(Content(FirstAutoSlot), left);
    EXPECT_NE(Content(InterruptSlot), left);

    Put(InterruptSlot, "damaged");
    LocalSaveKeepEarlierGame();
    LocalSaveKeepGame();
    EXPECT_EQ(LocalSaveVerifySlot(InterruptSlot), S_OK);
}

TEST_F(SaveSlot, AQuickSaveMakesNoOtherGameOfTheSamePlace) {
    LocalSaveInitRotations();
    ASSERT_EQ(LocalSaveSaveSlot(1, nullptr), S_OK);
    ASSERT_EQ(SaveDataThumbnail().FillColor(D3DCOLOR::Argb(0xFF, 0xFF, 0xFF, 0xFF)), S_OK);
    ASSERT_TRUE(QuickSaveExecute());
    LocalSaveFinishKeeping();
    EXPECT_TRUE(LocalSaveHoldSameGame(1, InterruptSlot));
    LocalSaveSetDifficulty(1);
    ASSERT_EQ(LocalSaveSaveSlot(1, nullptr), S_OK);
    EXPECT_FALSE(LocalSaveHoldSameGame(1, InterruptSlot));
    LocalSaveKeepGame();
    LocalSaveFinishKeeping();
    ASSERT_TRUE(LocalSaveHoldSameGame(1, InterruptSlot));
    Scene().SetCursor(9);
    ASSERT_EQ(LocalSaveSaveSlot(1, nullptr), S_OK);
    EXPECT_FALSE(LocalSaveHoldSameGame(1, InterruptSlot));
}

TEST_F(SaveSlot, QuickSavesSayWhetherTheyWorked) {
    EXPECT_FALSE(QuickSaveExecute()) << "the rotation isn't there";
    EXPECT_EQ(AutoSaveGetNewestQuickSlot(), 0u);
    LocalSaveInitRotations();
    Scene().SetSaveTitle(u"quick");
    EXPECT_TRUE(QuickSaveExecute());
    EXPECT_EQ(AutoSaveGetNewestQuickSlot(), 111u);
    EXPECT_EQ(TheQuickSaves.GetEntry(0)->header.title, u"quick");

    EXPECT_TRUE(LocalSaveDeleteSlot(111));
    EXPECT_EQ(AutoSaveGetNewestQuickSlot(), 0u);
    EXPECT_TRUE(QuickSaveExecute());
    EXPECT_EQ(AutoSaveGetNewestQuickSlot(), 111u);
}

TEST_F(SaveSlot, AnAutomaticSaveIsKnownUntilItsWritingFails) {
    LocalSaveInitRotations();
    Scene().SetSaveTitle(u"the pier");
    EXPECT_EQ(AutoSaveExecute().get(), S_OK);
    LocalSaveFinishKeeping();
    ASSERT_EQ(TheAutoSaves.GetSaveCount(), 1u);
    EXPECT_EQ(TheAutoSaves.GetEntry(0)->header.title, u"the pier");
    m_folder.Put("Sarvel102.bin.new/in the way", "");
    EXPECT_TRUE(Failed(AutoSaveExecute().get()));
    EXPECT_EQ(TheAutoSaves.GetSaveCount(), 2u);
    LocalSaveFinishKeeping();
    EXPECT_EQ(TheAutoSaves.GetSaveCount(), 1u);
}
