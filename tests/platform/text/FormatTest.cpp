#include "text/Format.h"

#include <gtest/gtest.h>

#include "base/Result.h"

TEST(Format, ConvertsEachKindOfArgument) {
    struct Case {
        std::u16string got;
        std::u16string_view expected;
    };
    const Case cases[] = {
        {Format(u"%s存檔%03u.bin", u"資料", 7u), u"資料存檔007.bin"},
        {Format(u"hr=0x%08X", MakeResult(0x8007049C)), u"hr=0x8007049C"},
        {Format(u"%08x %x", -1, std::int8_t{-1}), u"ffffffff ff"},
        {Format(u"%d %i %u", -5, 0xFFFFFFFFu, -1), u"-5 -1 4294967295"},
        {Format(u"%d", std::int64_t{-9000000000}), u"-9000000000"},
        {Format(u"%0*u|%4u|%-4u|", 5, 42u, 7u, 7u), u"00042|   7|7   |"},
        {Format(u"%.1f %.2f %05.1f", 0.25, -1.005, -2.5), u"0.2 -1.00 -02.5"},
        {Format(u"100%% %c", u'字'), u"100% 字"},
        {Format(u"%s %s", static_cast<const char16_t*>(nullptr)), u"(null) "},
        {Format(u"%.3s", u"abcdef"), u"abc"},
        {Format(u"%d%"), u""},
    };
    for (const Case& row : cases) {
        EXPECT_EQ(row.got, row.expected);
    }
}
