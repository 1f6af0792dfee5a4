#include "savecontrol/LocalSaveData.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "AppFolders.h"
#include "RoomSaveParts.h"
#include "TestFiles.h"
#include "TestGraphics.h"
#include "VariableWriter.h"
#include "app/SaveDataChunk.h"
#include "scenariocontrol/ScenarioVariables.h"

namespace {

constexpr SavePartKey<TestPlace> PlacePart{SavePart::FieldMap};

class LocalSaveData : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        JoinRoomSaveParts();
        AppFolders().data = m_folder.Root();
        m_folder.Put("tev/sarvel.var", WriteVariableFile(ParseVariableSource("local gold")));
        EXPECT_EQ(ScenarioVariablesInit(), S_OK);
        EXPECT_EQ(m_data.Initialize(), S_OK);
    }
    void TearDown() override {
        EXPECT_EQ(m_data.Reset(), S_OK);
        ScenarioVariablesRelease();
        AppFolders() = {};
        GraphicsFixture::TearDown();
    }

    CLocalSavePrivateData& Current() { return m_data.GetPrivateDataSet().GetCurrent(); }

    const TempFolder m_folder;
    CLocalSaveData m_data;
};

}  // namespace

TEST_F(LocalSaveData, RecoveryPointsKeepAStateOfTheirOwn) {
    Current().Find(PlacePart)->number = 5;
    Current().GetVariables().Values()[499] = 7;
    Current().GetSceneParam().SetLabelName(u"inn");
    ASSERT_EQ(m_data.StoreRecoveryPoint2(), S_OK);
    Current().Find(PlacePart)->number = 6;
    Current().GetVariables().Values()[499] = 8;
    ASSERT_EQ(m_data.NewGame(), S_OK);
    EXPECT_EQ(Current().GetSceneParam().GetScenarioName(), u"main2");
    EXPECT_EQ(Current().Find(PlacePart)->number, 6) << "a new story keeps the other parts";
    EXPECT_FALSE(Current().Find(PlacePart)->isRecovery);
    ASSERT_EQ(m_data.RestoreRecoveryPoint2(), S_OK);
    EXPECT_EQ(Current().Find(PlacePart)->number, 5);
    EXPECT_TRUE(Current().Find(PlacePart)->isRecovery);
    EXPECT_EQ(Current().GetVariables().Values()[499], 7);
    EXPECT_EQ(Current().GetSceneParam().GetLabelName(), u"inn");
}

TEST_F(LocalSaveData, AFileBringsBackEveryStateOrSaysWhatIsWrong) {
    Current().Find(PlacePart)->number = 5;
    Current().GetSceneParam().SetCursor(77);
    m_data.StoreRecoveryPoint3();
    Current().GetSceneParam().SetCursor(88);
    *Current().GetVariables().FindValue(u"gold") = 9;

    const Path path = m_folder.Put("save", "");
    File file;
    ASSERT_EQ(file.Open(path, FileMode::Create), S_OK);
    ASSERT_EQ(m_data.Write(file), S_OK);
    ASSERT_EQ(file.Seek(0, SeekFrom::Start), S_OK);
    CLocalSaveData loaded;
    ASSERT_EQ(loaded.Initialize(), S_OK);
    ASSERT_EQ(loaded.Read(file), S_OK);
    CLocalSavePrivateDataSet& states = loaded.GetPrivateDataSet();
    EXPECT_EQ(states.GetCurrent().GetSceneParam().GetCursor(), 88u);
    EXPECT_EQ(*states.GetCurrent().GetVariables().FindValue(u"gold"), 9);
    EXPECT_EQ(states.GetRecoveryPoint(3).GetSceneParam().GetCursor(), 77u);
    EXPECT_EQ(states.GetRecoveryPoint(3).Find(PlacePart)->number, 5);
    EXPECT_EQ(states.GetRecoveryPoint(1).Find(PlacePart)->number, 0);

    const auto readWith = [&](std::int64_t at, SaveTag tag, std::uint32_t version) {
        file.Seek(at, SeekFrom::Start);
        ByteWriter header;
        header.Write(tag);
        header.Write(version);
        header.Write(0);
        WriteCheckedBlock(file, header);
        file.Seek(0, SeekFrom::Start);
        return loaded.Read(file);
    };
    EXPECT_EQ(readWith(14, MakeTag("LSPS"), 1), E_BAD_VERSION);
    EXPECT_EQ(readWith(0, MakeTag("LSPS"), 0), E_FILE_CORRUPT);
    EXPECT_EQ(readWith(0, MakeTag("LSD_"), 1), E_BAD_VERSION);
}

TEST_F(LocalSaveData, APartThatAnOldFileEndsWithoutIsCleared) {
    constexpr SavePartKey<TestPlace> last{SavePart::Shop};
    SavePartFunctions<TestPlace> unknown;
    unknown.write = [](TestPlace&, File&) { return S_OK; };
    unknown.clear = [](TestPlace& place) { place = {}; };
    SavePartJoin(last, unknown);
    CLocalSaveData old;
    ASSERT_EQ(old.Initialize(), S_OK);
    old.GetPrivateDataSet().GetCurrent().Find(PlacePart)->number = 5;
    SavePartJoinFactory(last.part, nullptr);
    JoinRoomSaveParts();

    File file;
    ASSERT_EQ(file.Open(m_folder.Root() + u"save", FileMode::Create), S_OK);
    ASSERT_EQ(old.Write(file), S_OK);
    ASSERT_EQ(file.Seek(0, SeekFrom::Start), S_OK);
    Current().Find(last)->number = 7;
    ASSERT_EQ(m_data.Read(file), S_OK);
    EXPECT_EQ(Current().Find(last)->number, 0);
    EXPECT_EQ(Current().Find(PlacePart)->number, 5);
}

TEST_F(LocalSaveData, EarlierStatesOfAFileAreKeptAndTrimmedAroundThePosition) {
    File file;
    ASSERT_EQ(file.Open(m_folder.Root() + u"history", FileMode::Create), S_OK);
    const auto read = [&](std::uint32_t count, std::uint32_t position) {
        file.Seek(0, SeekFrom::Start);
        CSaveDataChunk chunk;
        chunk.Begin(file, MakeTag("LSH_"), 0);
        ByteWriter head;
        head.WriteText("LSHH");
        head.Write(count);
        head.Write(position);
        WriteCheckedBlock(file, head);
        for (std::uint32_t index = 0; index < std::min(count, 12u); ++index) {
            Current().GetSceneParam().SetCursor(index);
            m_data.GetPrivateDataSet().Write(file);
        }
        chunk.End();
        file.Seek(0, SeekFrom::Start);
        return m_data.GetHistory().Read(file);
    };
    CLocalSaveHistory& history = m_data.GetHistory();
    EXPECT_EQ(read(1001, 0), E_BAD_CHUNK);
    ASSERT_EQ(read(12, 9), S_OK);
    history.Trim();
    EXPECT_EQ(history.GetCount(), 10u);
    EXPECT_EQ(history.GetPosition(), 6u);
    ASSERT_EQ(history.Restore(m_data.GetPrivateDataSet(), 0), S_OK);
    EXPECT_EQ(Current().GetSceneParam().GetCursor(), 2u) << "the first two are gone";
    EXPECT_EQ(history.Restore(m_data.GetPrivateDataSet(), 10), E_NO_MORE_ITEMS);
    ASSERT_EQ(read(1, 99), S_OK);
    EXPECT_EQ(history.GetPosition(), 0u) << "a position beyond the end is the end";
}

TEST_F(LocalSaveData, NothingIsSavedUntilEveryRoomHasJoined) {
    SavePartJoinFactory(SavePart::Shop, nullptr);
    CLocalSaveData data;
    File file;
    ASSERT_EQ(file.Open(m_folder.Root() + u"save", FileMode::Create), S_OK);
    EXPECT_EQ(data.Write(file), E_NOT_INITIALISED);
    ASSERT_EQ(file.Seek(0, SeekFrom::Start), S_OK);
    ASSERT_EQ(m_data.Write(file), S_OK);
    ASSERT_EQ(file.Seek(0, SeekFrom::Start), S_OK);
    EXPECT_EQ(data.Read(file), E_NOT_INITIALISED);
    JoinRoomSaveParts();
}
