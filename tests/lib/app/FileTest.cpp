#include "app/File.h"

#include <gtest/gtest.h>

#include "TestFiles.h"
#include "app/Crc.h"
#include "app/DataChunk.h"

TEST(PartialFile, IsAWindowOfItsSource) {
    const TempFolder folder;
    File source;
    ASSERT_EQ(source.Open(folder.Put("a", "0123456789"), FileMode::Read), S_OK);
    ASSERT_EQ(source.Seek(3, SeekFrom::Start), S_OK);
    CPartialFile window;
    EXPECT_EQ(window.Open(source, 8), E_INVALIDARG);
    EXPECT_FALSE(window.GetHandle().IsOpen());
    ASSERT_EQ(window.Open(source, 4), S_OK);
    source.Close();

    char buffer[5] = {};
    EXPECT_EQ(window.Read(buffer, 5), E_END_OF_FILE);
    EXPECT_EQ(window.Read(buffer, 4), S_OK);
    EXPECT_STREQ(buffer, "3456");
    std::uint32_t position = 0;
    EXPECT_EQ(window.Tell32(position), S_OK);
    EXPECT_EQ(position, 4u);

    struct Case {
        std::int64_t distance;
        SeekFrom from;
        HRESULT expected;
    };
    const Case cases[] = {
        {0, SeekFrom::End, S_OK},
        {1, SeekFrom::End, E_END_OF_FILE},
        {-1, SeekFrom::Start, E_NEGATIVE_SEEK},
        {-4, SeekFrom::Current, S_OK},
        {INT64_MIN, SeekFrom::End, E_NEGATIVE_SEEK},
        {INT64_MAX, SeekFrom::End, E_END_OF_FILE},
    };
    for (const Case& row : cases) {
        EXPECT_EQ(window.Seek64(row.distance, row.from), row.expected) << row.distance;
    }
    std::vector<std::byte> content;
    EXPECT_EQ(window.ReadAll(content), S_OK);
    EXPECT_EQ(content, Bytes("3456"));
    window.Close();
    EXPECT_EQ(window.Read(buffer, 1), E_INVALID_HANDLE);
}

TEST(RWFile, SizesAbove31BitsAreRefused) {
    const TempFolder folder;
    CRWFile file;
    ASSERT_EQ(file.Open(folder.Root() + u"big", FileMode::Create), S_OK);
    std::uint32_t size = 0;
    ASSERT_EQ(file.GetHandle().SetSize(0x7FFFFFFF), S_OK);
    EXPECT_EQ(file.GetSize32(size), S_OK);
    ASSERT_EQ(file.GetHandle().SetSize(0x80000000), S_OK);
    EXPECT_EQ(file.GetSize32(size), E_OUTOFMEMORY);
}

TEST(RWFile, RunsCrcAndMd5Along) {
    const TempFolder folder;
    CRWFile file;
    ASSERT_EQ(file.Open(folder.Root() + u"a", FileMode::Create), S_OK);
    std::uint16_t crc = 0;
    ASSERT_EQ(file.WriteCrc("123456789", 9, crc), S_OK);
    EXPECT_EQ(crc, 0x31C3);
    const std::uint8_t stored[] = {0x31, 0xC3};
    ASSERT_EQ(file.Write(stored, 2), S_OK);

    ASSERT_EQ(file.Seek64(0, SeekFrom::Start), S_OK);
    char block[11];
    crc = 0;
    EXPECT_EQ(file.ReadCrc(block, 11, crc), S_OK);
    EXPECT_EQ(crc, 0);
    Md5Digest digest, expected;
    EXPECT_EQ(file.CalcMd5(digest), S_OK);
    CMD5 md5;
    md5.Update(block, 11);
    EXPECT_EQ(digest, md5.GetDigest());
    EXPECT_NE(digest, expected = {});
}

TEST(Md5, KnownDigests) {
    struct Case {
        std::string text;
        std::u16string_view digest;
    };
    const Case cases[] = {
        {"", u"d41d8cd98f00b204e9800998ecf8427e"},
        {"message digest", u"f96b697d7cb7938d525a2f31aaf161d0"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         u"57EDF4A22BE3C955AC49DA2E2107B67A"},
        {std::string(55, 'a'), u"ef1772b6dff9a122358552954ad0df65"},
        {std::string(56, 'a'), u"3b0c8ac703f828b04c6c197006d17218"},
    };
    for (const Case& row : cases) {
        CMD5 md5;
        for (const char c : row.text) {  // the digest may be taken in between
            md5.GetDigest();
            md5.Update(&c, 1);
        }
        Md5Digest expected;
        EXPECT_EQ(Md5FromHex(expected, row.digest), S_OK);
        EXPECT_EQ(md5.GetDigest(), expected) << row.text;
    }
    Md5Digest digest;
    EXPECT_EQ(Md5FromHex(digest, u"d41d8cd98f00b204e9800998ecf8427g"), E_INVALID_DATA);
    EXPECT_EQ(Md5FromHex(digest, u"d41d"), E_INVALID_DATA);
}

TEST(DataChunk, HeaderTellsTheSizeOfWhatFollows) {
    const TempFolder folder;
    CRWFile file;
    ASSERT_EQ(file.Open(folder.Root() + u"a", FileMode::Create), S_OK);
    CDataChunk chunk;
    EXPECT_EQ(chunk.End(), S_FALSE);
    ASSERT_EQ(chunk.Begin(file), S_OK);
    ASSERT_EQ(file.Write("one", 3), S_OK);
    ASSERT_EQ(chunk.Begin(file), S_OK);  // ends the first
    ASSERT_EQ(file.Write("seven77", 7), S_OK);
    ASSERT_EQ(chunk.End(), S_OK);
    const std::string written = ReadAll(folder.Root() + u"a");
    EXPECT_EQ(ToHex(Bytes(written.substr(0, 8))), "FA DA 03 00 00 00 FD 2E");

    std::uint32_t size = 0;
    ASSERT_EQ(file.Seek64(11, SeekFrom::Start), S_OK);
    EXPECT_EQ(CDataChunk::ReadHeader(file.GetHandle(), size), S_OK);
    EXPECT_EQ(size, 7u);
    for (std::size_t damaged = 0; damaged < 8; ++damaged) {
        std::string bytes = written;
        bytes[damaged] ^= 1;
        File copy;
        ASSERT_EQ(copy.Open(folder.Put("b", bytes), FileMode::Read), S_OK);
        EXPECT_EQ(CDataChunk::ReadHeader(copy, size), E_FILE_CORRUPT);
    }
}
