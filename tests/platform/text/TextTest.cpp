#include "text/Text.h"

#include <gtest/gtest.h>

TEST(Text, CodePagesBothWays) {
    struct Case {
        CodePage page;
        std::string_view narrow;
        std::u16string_view wide;
    };
    const Case cases[] = {
        {CodePage::Chinese, "A\xA4\xA4\xA4\xE5", u"A中文"},
        {CodePage::Chinese, "\xA4\x51\xA4\xCA\xF9\xF9", u"十卅═"},  // which have a second code each
        {CodePage::Japanese, "\xFB\xFC", u"髙"},
        {CodePage::Chinese, "\xFA\x40\xFE\xFE\x8E\x40\x81\x40\xC6\xA1\xC8\xFE",
         u"\uE000\uE310\uE311\uEEB8\uF6B1\uF848"},
        {CodePage::Japanese, "\x93\xFA\x96\x7B\xB1\xF0\x40\xF9\xFC", u"日本ｱ\uE000\uE757"},
        {CodePage::Utf8, "a\xC3\xA9\xE4\xB8\xAD\xF0\x9F\x98\x80", u"aé中\U0001F600"},
    };
    for (const Case& row : cases) {
        EXPECT_EQ(MbToWide(row.narrow, row.page), row.wide);
        EXPECT_EQ(WideToMb(row.wide, row.page), row.narrow);
    }
}

TEST(Text, WhatCannotBeConvertedIsReplacedAndTheRestGoesOn) {
    EXPECT_EQ(WideToMb(u"あ中"), "?\xA4\xA4");
    EXPECT_EQ(MbToWide("\xA4\xA4\x81"), u"中?");
    EXPECT_EQ(MbToWide("\xF9\xFF"
                       "b"),
              u"?b");
    EXPECT_EQ(FromUtf8("a\xC0\x80\xE4\xB8z\xED\xA0\x80"), u"a\uFFFD\uFFFD\uFFFDz\uFFFD");
    EXPECT_EQ(ToUtf8(std::u16string_view(u"\xD800x", 2)), "\xEF\xBF\xBDx");
}

TEST(Text, ComparesWithoutCase) {
    EXPECT_EQ(CompareNoCase(u"Wnd.ARC", u"wnd.arc"), 0);
    EXPECT_EQ(CompareNoCase(u"ＡБÉ", u"ａбé"), 0);
    EXPECT_LT(CompareNoCase(u"a", u"AB"), 0);
    EXPECT_GT(CompareNoCase(u"b", u"AB"), 0);
}
