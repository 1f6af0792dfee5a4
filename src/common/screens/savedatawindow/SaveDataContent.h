// What the save screen shows on one of its ten places: a picture and three texts.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "directgraphics/Texture.h"
#include "textcontrol/TextField.h"

class CSaveDataInfo2;

/// As the screen's texts are written: with a thin outline.
STextFieldString SaveWindowText(std::u16string_view text, std::uint16_t size, std::uint32_t placement,
                                COLORREF color = White);

class CSaveDataContent {
public:
    HRESULT Init();
    void ClearTexts();
    /// A slot without a save shows nothing but its label. Automatic and quick saves have a colour of their own.
    HRESULT Show(const CSaveDataInfo2& record, std::u16string_view label, bool isManual);

    void DrawPicture(POINT at, std::uint16_t alpha) const;
    void DrawTexts(POINT slot, std::uint16_t alpha);

private:
    HRESULT SetTexts(const CSaveDataInfo2& record, std::u16string_view label, bool isManual);

    CSTexture m_image;
    std::unique_ptr<CVTexture> m_picture;
    CTextFieldCharTextureBuffer m_glyphs;
    CTextField m_title;
    CTextField m_playTime;
    CTextField m_date;
};
