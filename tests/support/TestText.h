// Text fields on a drawing device without a screen.
#pragma once

#include "TestGraphics.h"
#include "textcontrol/TextField.h"

/// The font table is filled, and fields can be made.
class TextFixture : public GraphicsFixture {
protected:
    void SetUp() override;
    void TearDown() override;

    /// A page as it is stored: each line in the texts' code page.
    static std::vector<std::string> Page(std::initializer_list<std::u16string_view> lines);
    /// Puts a field of this size into use.
    void Start(CTextField& field, std::int32_t width, std::int32_t height);

    CTextFieldCharTextureBuffer m_glyphs;
};
