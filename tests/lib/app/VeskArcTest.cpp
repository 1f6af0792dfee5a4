#include "app/VeskArc.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "ArchiveWriter.h"
#include "TestFiles.h"
#include "text/Text.h"

namespace {

const std::vector<ArchiveEntry> Entries{{u"b.txt", Bytes("second by name")}, {u"日本.txt", {}}, {u"A.TXT", Bytes("a")}};

}  // namespace

TEST(VeskArc, WritesTheseBytes) {
    EXPECT_EQ(ToHex(MakeArchive({{u"a", Bytes("xy")}})),
              "56 45 53 4B 02 00 00 00 41 6F 01 10 00 00 00 00 01 00 00 00 4A 0F 44 46 4E 4D 49 00 00 00 00 00 00 "
              "00 80 68 4E 44 49 58 01 10 3C 00 00 00 22 21 45 44 49 58 01 10 3C 00 00 00 22 21 01 10 00 00 00 00 "
              "01 00 43 99 C6 B9 8A 43 41 44 52 01 10 59 00 00 00 00 00 00 00 AE D6 44 41 54 41 00 00 00 00 00 00 "
              "00 00 00 00 00 00 00 00 00 00 00 00 00 00 02 00 00 00 86 23 78 79");
}

TEST(VeskArc, FindsEntriesByNameAndNumber) {
    const TempFolder folder;
    const Path arc = folder.Put("a.arc", MakeArchive(Entries));
    for (std::uint32_t number = 0; number < Entries.size(); ++number) {
        const ArchiveEntry& expected = Entries[number];
        File byName, byNumber;
        SArcEntryInfo info;
        EXPECT_EQ(VeskArcOpenEntryByName(byName, arc, ToLower(expected.name), info), ArcCode::Ok);
        EXPECT_EQ(info.size, expected.data.size());
        EXPECT_EQ(VeskArcOpenEntryByIndex(byNumber, arc, number, info), ArcCode::Ok);
        EXPECT_EQ(info.name, expected.name);
        std::int64_t position = 0;
        EXPECT_EQ(byName.Tell(position), S_OK);
        EXPECT_EQ(position, info.position);
        std::vector<std::byte> data(info.size);
        EXPECT_EQ(byNumber.Read(data.data(), data.size()), S_OK);
        EXPECT_EQ(data, expected.data);
    }
    File file;
    SArcEntryInfo info;
    EXPECT_EQ(VeskArcFindEntry(arc, u"B.txt"), ArcCode::Ok);
    EXPECT_EQ(VeskArcFindEntry(arc, u"c"), ArcCode::NoSuchName);
    EXPECT_EQ(VeskArcOpenEntryByIndex(file, arc, 3, info), ArcCode::NoSuchNumber);
    EXPECT_EQ(VeskArcFindEntry(folder.Root() + u"none.arc", u"c"), ArcCode::FileNotFound);
}

TEST(VeskArc, FindsEntriesThatAreSortedByOtherRules) {
    std::vector<std::byte> bytes = MakeArchive({{u"pier.bin", {}}, {u"pier-scene.bin", {}}});
    std::swap_ranges(&bytes[40], &bytes[48], &bytes[48]);  // the two records of the name index
    const TempFolder folder;
    const Path arc = folder.Put("a.arc", bytes);
    EXPECT_EQ(VeskArcFindEntry(arc, u"pier.bin"), ArcCode::Ok);
    EXPECT_EQ(VeskArcFindEntry(arc, u"pier-scene.bin"), ArcCode::Ok);
    EXPECT_EQ(VeskArcFindEntry(arc, u"pier"), ArcCode::NoSuchName);
}

TEST(VeskArc, SaysWhatIsWrongWithDamagedBytes) {
    // One entry, so that every record is read: file header 0, archive header 10, name block 22, indexes 36 and 48,
    // entry record 60, its name 70, addresses 73, data block 89.
    const std::vector<std::byte> intact = MakeArchive({{u"a", Bytes("xy")}});
    struct Case {
        std::size_t offset;
        ArcCode expected;
        std::size_t sealStart, sealSize;  // 0: the CRC stays as it was
        std::uint8_t value = 0xEE;
    };
    const Case cases[] = {
        {0, ArcCode::WrongTag, 0, 0},
        {8, ArcCode::WrongCrc, 0, 0},
        {4, ArcCode::WrongVersion, 0, 8, 1},
        {10, ArcCode::Malformed, 0, 0},
        {12, ArcCode::WrongTag, 10, 10, 1},  // an index of several volumes
        {12, ArcCode::WrongTag, 10, 10, 2},  // one of several volumes
        {12, ArcCode::Malformed, 10, 10, 3},
        {16, ArcCode::Malformed, 10, 10, 0},  // no entry
        {17, ArcCode::WrongCrc, 0, 0},
        {33, ArcCode::Malformed, 22, 12, 0x80},
        {34, ArcCode::WrongCrc, 0, 0},
        {36, ArcCode::Malformed, 0, 0},
        {42, ArcCode::WrongCrc, 0, 0},
        {45, ArcCode::ReadError, 40, 6},  // an entry far behind the end
        {60, ArcCode::Malformed, 0, 0},
        {67, ArcCode::Malformed, 60, 8, 0x02},
        {70, ArcCode::WrongCrc, 0, 0},
        {73, ArcCode::Malformed, 0, 0},
        {80, ArcCode::WrongCrc, 0, 0},
        {86, ArcCode::SeekFailed, 77, 10, 0x80},
        {89, ArcCode::Malformed, 0, 0},
        {113, ArcCode::WrongCrc, 0, 0},
        {116, ArcCode::Malformed, 89, 28, 0x90},
    };
    const TempFolder folder;
    for (const Case& row : cases) {
        std::vector<std::byte> bytes = intact;
        bytes[row.offset] = std::byte{row.value};
        if (row.sealSize > 0) {
            SealBlock(bytes, row.sealStart, row.sealSize);
        }
        File file;
        SArcEntryInfo info;
        EXPECT_EQ(VeskArcOpenEntryByName(file, folder.Put("a.arc", bytes), u"a", info), row.expected) << row.offset;
        EXPECT_FALSE(file.IsOpen());
    }
}
