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
