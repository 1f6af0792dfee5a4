#include <gtest/gtest.h>

#include "CharacterCode.h"

TEST(CharacterCode, FourCharactersHaveOne) {
    EXPECT_EQ(GameGetCharacterCode(0), u"CH001a");
    EXPECT_EQ(GameGetCharacterCode(3), u"CH004a");
    EXPECT_TRUE(GameGetCharacterCode(4).empty());
}
