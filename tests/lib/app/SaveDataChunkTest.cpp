#include "app/SaveDataChunk.h"

#include <gtest/gtest.h>

#include "TestFiles.h"

namespace {

class SaveDataChunk : public testing::Test {
protected:
    SaveDataChunk() { EXPECT_EQ(m_file.Open(m_path, FileMode::Create), S_OK); }

    std::string Content() const { return ToHex(Bytes(ReadAll(m_path))); }

    const TempFolder m_folder;
    const Path m_path = m_folder.Put("chunks", "");
    File m_file;
};

}  // namespace

TEST_F(SaveDataChunk, NestedChunksHaveTheseBytes) {
    CSaveDataChunk outer;
    ASSERT_EQ(outer.Begin(m_file, MakeTag("LSD_"), 0), S_OK);
    for (const std::string_view data : {"ab", ""}) {
        CSaveDataChunk inner;
        ASSERT_EQ(inner.Begin(m_file, MakeTag("LSPS"), 1), S_OK);
        ASSERT_EQ(m_file.Write(data.data(), data.size()), S_OK);
        ASSERT_EQ(inner.End(), S_OK);
        EXPECT_EQ(inner.End(), E_WRONG_STATE);
    }
    ASSERT_EQ(outer.End(), S_OK);
    ASSERT_EQ(m_file.Write("!", 1), S_OK) << "the file stands behind the chunk";
    EXPECT_EQ(Content(), ToHex(FromHex("4C 53 44 5F 00 00 00 00 1E 00 00 00 50 8F"
                                       "4C 53 50 53 01 00 00 00 02 00 00 00 CF 7A 61 62"
                                       "4C 53 50 53 01 00 00 00 00 00 00 00 22 12 21")));
}

TEST_F(SaveDataChunk, ReaderJudgesTheHeader) {
    CSaveDataChunk chunk;
    EXPECT_EQ(chunk.Begin(m_file, 0, 0), E_INVALIDARG);
    ASSERT_EQ(chunk.Begin(m_file, MakeTag("LSH_"), 0), S_OK);
    ASSERT_EQ(chunk.End(), S_OK);
    const auto open = [&](SaveTag tag, std::uint32_t version) {
        m_file.Seek(0, SeekFrom::Start);
        return SaveDataOpenChunk(m_file, tag, version);
    };
    EXPECT_EQ(open(MakeTag("LSH_"), 0), S_OK);
    EXPECT_EQ(open(MakeTag("LSD_"), 0), E_FILE_CORRUPT);
    EXPECT_EQ(open(MakeTag("LSH_"), 1), E_BAD_VERSION);
    m_file.Seek(8, SeekFrom::Start);
    m_file.Write("\1", 1);
    EXPECT_EQ(open(MakeTag("LSH_"), 0), E_BAD_CHUNK);
    m_file.SetSize(13);
    EXPECT_EQ(open(MakeTag("LSH_"), 0), E_END_OF_FILE);
}
