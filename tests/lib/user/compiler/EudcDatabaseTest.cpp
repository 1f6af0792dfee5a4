#include "user/compiler/EudcDatabase.h"

#include <gtest/gtest.h>

#include "TestFiles.h"

namespace {

constexpr std::string_view Digest = "\"0123456789abcdef0123456789ABCDEF\"";

HRESULT Load(CEudcDatabase& database, std::string text) {
    for (std::size_t at; (at = text.find("MD5")) != std::string::npos;) {
        text.replace(at, 3, Digest);
    }
    const TempFolder folder;
    return database.Load(folder.Put("eudd.dtax", text), false);
}

}  // namespace

TEST(EudcDatabase, FindsFontsAndCharacters) {
    CEudcDatabase database;
    ASSERT_EQ(Load(database,
                   "ExternalSingleByteFont 3 MD5 { char \"Heart\" 0x2665 65; }"
                   "ExternalDoubleByteFont 3 MD5 { char \"star\" 0x2606 0; }"),
              S_OK);
    ASSERT_NE(database.FindFont(EudcFontKind::DoubleByte, 3), nullptr);
    EXPECT_EQ(database.FindFont(EudcFontKind::DoubleByte, 3)->digest[1], 0x23);
    EXPECT_EQ(database.FindFont(EudcFontKind::SingleByte, 4), nullptr);
    const SEudcChar* const heart = database.FindChar(u"HEART");
    ASSERT_NE(heart, nullptr);
    EXPECT_EQ(heart->placeholder, 0x2665);
    EXPECT_EQ(heart->code, 65u);
    ASSERT_NE(database.FindChar(u"star"), nullptr);
    EXPECT_EQ(database.FindChar(u"star")->kind, EudcFontKind::DoubleByte);
    EXPECT_EQ(database.FindChar(u"star")->code, 0x2606u);
}

TEST(EudcDatabase, RefusesWrongDefinitions) {
    const std::string longName(65, 'a');
    const std::string cases[] = {
        "ExternalSingleByteFont 256 MD5 { }",
        "ExternalSingleByteFont 1 \"12\" { }",
        "ExternalSingleByteFont 1 MD5 { } ExternalSingleByteFont 1 MD5 { }",
        "ExternalSingleByteFont 1 MD5 { char \"\" 1 1; }",
        "ExternalSingleByteFont 1 MD5 { char \"a\" 0x10000 1; }",
        "ExternalSingleByteFont 1 MD5 { char \"a\" 1 256; }",
        "ExternalDoubleByteFont 1 MD5 { char \"a\" 0x10000 0; }",
        "ExternalDoubleByteFont 1 MD5 { char \"a\" 1 0; char \"A\" 2 0; }",
        "ExternalDoubleByteFont 1 MD5 { char \"" + longName + "\" 1 0; }",
    };
    for (const std::string& text : cases) {
        CEudcDatabase database;
        EXPECT_EQ(Load(database, text), E_FILE_CORRUPT) << text;
    }
}
