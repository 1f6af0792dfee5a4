#include "user/TevBinaryTextScript.h"

#include "RecordFile.h"
#include "app/CheckedBlock.h"

using namespace std::string_literals;
using From = CTbtsStream::From;

namespace {

using Texts = std::vector<std::string>;
const std::string Chinese = "\xA4\xA4\xA4\x5C";  // two characters; the last byte is a backslash

std::vector<std::byte> MakeFile(std::uint32_t markCount, std::uint32_t markLength, const ByteWriter& data,
                                std::uint32_t size) {
    ByteWriter file;
    file.WriteText("TBTS");
    file.Write(size);
    file.Write(markCount);
    file.Write(markLength);
    file.WriteCrc();
    const std::size_t start = file.Size();
    file.WriteBytes(data.Data());
    file.WriteCrc(start);
    return file.Take();
}

}  // namespace

TEST(TbtsText, CountsWhatIsShown) {
    const struct {
        std::string text;
        int count;
    } cases[] = {
        {"", 0},
        {"ab" + Chinese, 4},
        {"\x01\x41\x42", 1},
        {"\x02\x41\x42", -1},
        {"\x02\xA4\x42\x43z", 2},
        {"\x03\x02"s, 0},
        {"\x03\x03"s, 0},
        {"a\nb", 2},
        {Chinese.substr(0, 3), -1},
        {"\x03", -1},
    };
    for (const auto& [text, count] : cases) {
        EXPECT_EQ(TbtsCountChars(text), count) << testing::PrintToString(text);
    }
}

TEST(TbtsStream, PendingTextIsReplacedBehindTheMark) {
    CTbtsStream stream;
    EXPECT_EQ(stream.SetPendingString("ab\ncd"), S_OK);
    EXPECT_EQ(stream.GetRecords(), (Texts{"ab", "cd"}));
    EXPECT_EQ(stream.GetPendingCount(), 2u);
    EXPECT_EQ(stream.SetPendingString("ab\n"), S_OK);
    EXPECT_EQ(stream.GetRecords(), (Texts{"ab", ""}));
    EXPECT_EQ(stream.SetPendingString("ab"), S_OK);
    stream.SetMark();
    EXPECT_EQ(stream.GetRecord(From::Mark, 0), "");
    EXPECT_EQ(stream.SetPendingString("xx\nyy"), S_OK);
    EXPECT_EQ(stream.SetPendingRecords(Texts{"cd", "ef", "gh"}), S_OK);
    EXPECT_EQ(stream.GetRecords(), (Texts{"abcd", "ef", "gh"}));
    EXPECT_EQ(stream.GetPendingCount(), 3u);
    EXPECT_EQ(stream.GetRecord(From::Mark, 0), "cd");
    EXPECT_EQ(stream.GetRecord(From::Mark, 2), "gh");
    EXPECT_EQ(stream.GetRecord(From::Mark, 3), "");
    EXPECT_EQ(stream.GetRecord(From::Start, 0), "abcd");
    stream.RevertToMark();
    EXPECT_EQ(stream.GetRecords(), (Texts{"ab"}));
}

TEST(TbtsStream, KeepsCharactersWhole) {
    CTbtsStream stream;
    EXPECT_EQ(stream.SetPendingString("a" + Chinese.substr(0, 3)), S_OK);
    EXPECT_EQ(stream.GetRecords(), (Texts{"a" + Chinese.substr(0, 2)}));
    EXPECT_EQ(stream.SetPendingString("a\0b"s), S_OK);
    EXPECT_EQ(stream.GetRecords(), (Texts{"a"}));
}

TEST(TbtsStream, HasLimits) {
    CTbtsStream stream(4);
    EXPECT_EQ(stream.SetPendingString(std::string(1025, 'a')), E_INVALIDARG);
    EXPECT_EQ(stream.AppendRecord("abcd", true), S_OK);
    EXPECT_EQ(stream.AppendRecord("e", false), E_INVALIDARG);
    while (stream.GetRecords().size() < CTbtsStream::MaxRecords) {
        ASSERT_EQ(stream.AppendLineBreak(), S_OK);
    }
    EXPECT_EQ(stream.AppendLineBreak(), E_INVALIDARG);
    EXPECT_EQ(stream.GetRecords().size(), CTbtsStream::MaxRecords);
}

TEST(TbtsStream, SavesWhatIsCommitted) {
    CTbtsStream stream, longer, loaded;
    EXPECT_EQ(WriteRecord(stream).size(), 18u);
    longer.SetPendingString("a text that is longer\nthan the other");
    longer.SetMark();
    stream.SetPendingString(Chinese + "\nend");
    stream.SetMark();
    const CTbtsStream committed = stream;
    stream.SetPendingString(" and more\nlines");
    const std::vector<std::byte> bytes = WriteRecord(stream);
    EXPECT_EQ(ToHex(std::span(bytes).first(16)), ToHex(FromHex("54425453 2500 0000 0200 0000 0300 0000")));
    ASSERT_EQ(ReadRecord(longer, bytes), S_OK) << "over a longer one";
    EXPECT_EQ(longer, committed);
    loaded.SetPendingString("a text that is longer\nthan the other\nonce more");
    ASSERT_EQ(loaded.CopyFrom(committed), S_OK);
    EXPECT_EQ(loaded, committed);
    EXPECT_EQ(loaded.CopyFrom(loaded), E_INVALIDARG);
    ExpectDamageIsNoticed<CTbtsStream>(bytes);
}

TEST(TbtsStream, RefusesWrongNumbersUnderRightChecksums) {
    ByteWriter data;
    data.Write(1u);
    data.Write(3u);
    data.WriteText("abc");
    CTbtsStream stream;
    EXPECT_EQ(ReadRecord(stream, MakeFile(1, 2, data, 11)), S_OK);
    EXPECT_EQ(stream.GetRecords(), Texts{"ab"});
    EXPECT_EQ(ReadRecord(stream, MakeFile(1, 4, data, 11)), E_FILE_CORRUPT) << "mark behind the record";
    EXPECT_EQ(ReadRecord(stream, MakeFile(2, 0, data, 11)), E_FILE_CORRUPT) << "mark behind the last record";
    EXPECT_EQ(ReadRecord(stream, MakeFile(0, 1, data, 11)), E_FILE_CORRUPT) << "mark without a record";
    EXPECT_EQ(ReadRecord(stream, MakeFile(1, 2, data, 0x7FFFFFFF)), E_FILE_CORRUPT) << "longer than the file";
    data.Patch(4, 4u);
    EXPECT_EQ(ReadRecord(stream, MakeFile(1, 2, data, 11)), E_FILE_CORRUPT) << "record longer than the data";
    EXPECT_EQ(stream.GetRecords(), Texts{"ab"}) << "a failure changes nothing";
}
