#include "TestText.h"

#include "text/Text.h"
#include "textcontrol/FontTable.h"

void TextFixture::SetUp() {
    GraphicsFixture::SetUp();
    ASSERT_EQ(FontTableRegisterAll(u""), S_OK);
    ASSERT_EQ(m_glyphs.Init(TheGraphics, {{512}}), S_OK);
}

void TextFixture::TearDown() {
    m_glyphs.Release();
    FontTableRemoveAll();
    GraphicsFixture::TearDown();
}

std::vector<std::string> TextFixture::Page(std::initializer_list<std::u16string_view> lines) {
    std::vector<std::string> records;
    for (const std::u16string_view line : lines) {
        records.push_back(WideToMb(line));
    }
    return records;
}

void TextFixture::Start(CTextField& field, std::int32_t width, std::int32_t height) {
    ASSERT_EQ(field.Init(TheGraphics), S_OK);
    ASSERT_EQ(m_glyphs.Attach(field), S_OK);
    ASSERT_EQ(field.SetSize(width, height), S_OK);
}
