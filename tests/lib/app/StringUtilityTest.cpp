#include "app/StringUtility.h"

#include <gtest/gtest.h>

TEST(StringUtility, ParseCommaList) {
    struct Case {
        std::u16string_view text;
        std::size_t count;
        bool expected;
    };
    const Case cases[] = {
        {u"1, 2,3", 3, true},     {u"1 2,3", 2, true},       {u"", 0, true},
        {u"1,2,", 2, false},      {u"1,,2", 2, false},       {u"1,2", 3, false},
        {u"1,2,3", 2, false},     {u"1,x", 2, false},        {u"", 1, false},
        {u"4294967295", 1, true}, {u"4294967296", 1, false}, {u"00000000001", 1, false},
    };
    std::uint32_t values[3];
    for (const Case& row : cases) {
        EXPECT_EQ(ParseCommaList(row.text, std::span(values).first(row.count)), row.expected)
            << testing::PrintToString(row.text);
    }
    EXPECT_TRUE(ParseCommaList(u"1 2,3", std::span(values).first(2)));
    EXPECT_EQ(values[0], 12u);
    EXPECT_EQ(values[1], 3u);
}

TEST(StringUtility, CombinePath) {
    struct Case {
        std::u16string_view folder, relative;
        CombineResult result;
        std::u16string_view expected;
    };
    const Case cases[] = {
        {u"C:\\data\\bg\\", u"001.png", CombineResult::Ok, u"C:\\data\\bg\\001.png"},
        {u"C:\\data\\", u"..\\x\\", CombineResult::Ok, u"C:\\x\\"},
        {u"C:\\", u"..\\x", CombineResult::Malformed, u""},
        {u"C:\\data", u"D:\\y", CombineResult::Ok, u"D:\\y"},
        {u"\\\\srv\\share", u".\\a", CombineResult::Ok, u"\\\\srv\\share\\a"},
        {u"/home/game/data", u"a.png", CombineResult::Ok, u"/home/game/data\\a.png"},
        {u"a", u"..\\..\\b", CombineResult::Malformed, u""},
        {u"a", u"...\\b", CombineResult::Malformed, u""},
        {u"a", u"b\\\\c", CombineResult::Malformed, u""},
        {u"a", u"0123456789012345678901234567890", CombineResult::TooLong, u""},
    };
    for (const Case& row : cases) {
        std::u16string path;
        EXPECT_EQ(CombinePath(path, 30, row.folder, row.relative), row.result);
        EXPECT_EQ(path, row.expected);
    }
}

TEST(StringUtility, PartsOfPaths) {
    EXPECT_EQ(PathFileName(u"dir/file"), u"file");
    EXPECT_EQ(PathFileName(u"\\abc"), u"\\abc");
    EXPECT_EQ(PathExtension(u"a\\b.arc"), u".arc");
    EXPECT_EQ(PathExtension(u"a\\b"), u"\\b");
    EXPECT_EQ(PathExtension(u".arc"), u"");
}

TEST(StringUtility, FormatsByteSizesAndShortTexts) {
    EXPECT_EQ(FormatByteSize(100), u"100.00");
    EXPECT_EQ(FormatByteSize(1536), u"1.50K");
    EXPECT_EQ(FormatByteSize(UINT64_MAX), u"16.00E");
    EXPECT_EQ(FormatString(u"%s", std::u16string(1023, u'a')).size(), 1023u);
    EXPECT_EQ(FormatString(u"%s", std::u16string(1024, u'a')), u"");
}
