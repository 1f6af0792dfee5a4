#include "textcontrol/FontTable.h"

#include <gtest/gtest.h>

#include "TestFiles.h"

TEST(FontTable, StandardFacesAlwaysServe) {
    ASSERT_EQ(FontTableRegisterAll(u""), S_OK);
    for (std::uint32_t face = 0; face < 4; ++face) {
        EXPECT_NE(FontTableCreateFont(face, 24, 0), nullptr);
    }
    EXPECT_EQ(FontTableCreateFont(4, 24, 0), nullptr);
    FontTableRemoveAll();
    EXPECT_EQ(FontTableCreateFont(0, 24, 0), nullptr);
}

TEST(FontTable, TwoFacesHaveFixedPitchAndTwoAreProportional) {
    ASSERT_EQ(FontTableRegisterAll(u""), S_OK);
    constexpr std::int32_t Height = 24;
    for (std::uint32_t face = 0; face < 4; ++face) {
        const auto font = FontTableCreateFont(face, Height, 0);
        const auto width = [&font](char16_t code) {
            AbcWidths widths;
            EXPECT_TRUE(font->GetAbcWidths(code, widths));
            return widths.a + widths.b + widths.c;
        };
        const bool isFixed = face == 0 || face == 2;
        EXPECT_EQ(width(u'i') == width(u'W'), isFixed) << face;
        EXPECT_EQ(width(u'W') == Height / 2, isFixed) << face;
        EXPECT_EQ(width(u'國'), Height) << face;
    }
    FontTableRemoveAll();
}

TEST(FontTable, PrivateFacesNeedTheirFingerprint) {
    const TempFolder folder;
    const SFontTableRow row{PrivateDoubleByteFace, u"Signs", folder.Put("signs.ttf", "no font"), false, false};
    CFontTable table;
    EXPECT_EQ(table.Register(row), E_INVALIDARG);
    const Md5Digest wrong{};
    EXPECT_EQ(table.Register(row, &wrong), E_FILE_CORRUPT);
    CMD5 digest;
    digest.Update("no font", 7);
    const Md5Digest right = digest.GetDigest();
    EXPECT_EQ(table.Register(row, &right), E_WRONG_STATE);
    EXPECT_EQ(table.Find(row.id), nullptr);
}
