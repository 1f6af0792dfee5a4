#include "fonts/Font.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "TestFiles.h"

TEST(Font, IdeographsFillACellAsHighAsRequested) {
    for (const std::int32_t height : {12, 24, 48}) {
        const auto font = Font::Create({.height = height});
        ASSERT_NE(font, nullptr);
        const FontMetrics metrics = font->GetMetrics();
        EXPECT_EQ(metrics.height, height);
        EXPECT_EQ(metrics.internalLeading, 0);

        AbcWidths widths;
        ASSERT_TRUE(font->GetAbcWidths(u'國', widths));
        EXPECT_EQ(widths.a + widths.b + widths.c, height);

        GlyphImage glyph;
        ASSERT_TRUE(font->DrawGlyph(u'國', {}, glyph));
        const std::int32_t top = metrics.ascent - glyph.originY;
        const std::int32_t bottom = top + static_cast<std::int32_t>(glyph.height);
        EXPECT_GE(top, 0);
        EXPECT_LE(bottom, height);
        EXPECT_GT(glyph.height * 10, static_cast<std::uint32_t>(height) * 8) << "the glyph is too small";
    }
}

TEST(Font, LevelsReachTheMaximumAskedFor) {
    const auto font = Font::Create({.height = 40, .weight = 700});
    ASSERT_NE(font, nullptr);
    for (const std::uint32_t maxLevel : {1u, 4u, 16u, 64u}) {
        GlyphImage glyph;
        ASSERT_TRUE(font->DrawGlyph(u'中', {.maxLevel = maxLevel}, glyph));
        EXPECT_EQ(*std::ranges::max_element(glyph.levels), maxLevel);
    }
}

TEST(Font, CharactersThatFontsLeaveBlankAreSeen) {
    const auto font = Font::Create({.height = 24});
    ASSERT_NE(font, nullptr);
    for (const char16_t code : {u'ˊ', u'ˇ', u'ˋ', u'˙', u'Ⅴ', u'Ⅹ', u'℃', u'℉'}) {
        GlyphImage glyph;
        ASSERT_TRUE(font->DrawGlyph(code, {}, glyph));
        EXPECT_FALSE(glyph.levels.empty()) << std::hex << static_cast<int>(code);
    }
}

TEST(Font, OnlyIdeographsStandUprightInAColumn) {
    const auto font = Font::Create({.height = 40});
    ASSERT_NE(font, nullptr);
    GlyphImage line, column;
    ASSERT_TRUE(font->DrawGlyph(u'中', {}, line));
    ASSERT_TRUE(font->DrawGlyph(u'中', {.vertical = true}, column));
    EXPECT_EQ(column.levels, line.levels);
    EXPECT_EQ(column.advanceY, 40);
    ASSERT_TRUE(font->DrawGlyph(u'I', {}, line));
    ASSERT_TRUE(font->DrawGlyph(u'I', {.vertical = true}, column));
    EXPECT_GT(column.width, column.height);
}
