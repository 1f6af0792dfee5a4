// Text fields on a drawing device without a screen.
#pragma once

#include "TestGraphics.h"
#include "textcontrol/TextField.h"

/// The font table is filled, and fields can be made.
class TextFixture : public GraphicsFixture {
protected:
    void SetUp() override;
    void TearDown() override;

    /// Puts a field of this size into use.
    void Start(CTextField& field, std::int32_t width, std::int32_t height);

    CTextFieldCharTextureBuffer m_glyphs;
};
