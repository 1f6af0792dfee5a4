// The characters of a text field.
#pragma once

#include <cstdint>
#include <memory>

#include "textcontrol/TextCharaImage.h"
#include "textcontrol/TextField.h"

class CTextField::CChar final : public CTextCharaImage {
public:
    void SetNewline(std::int32_t extent) {
        SetCode(u'\n');
        SetCell(extent, extent);
    }
    bool IsNewline() const { return GetCode() == u'\n'; }
    bool IsVisible() const;

    std::int32_t x = 0, y = 0;  ///< In the field.
    std::uint32_t face = DefaultTextFace;
    std::uint16_t size = 0;
    std::uint16_t weight = 0;
    std::uint32_t placement = TextPlacement::Default;
    std::int32_t advance = 0;  ///< Along its line, as laid out.
    std::int32_t colorId = NoColorId;
    COLORREF baseColor;  ///< Its own, where no id gives another.
    STextAtlasPlace place;
    bool isDrawn = false;
    std::unique_ptr<CTextFieldCharaEffectUnit> effect;
};

class CTextField::CRubyChar final : public CTextCharaImage {
public:
    std::int32_t x = 0, y = 0;    ///< In the field.
    const CChar* base = nullptr;  ///< Without one it isn't drawn.
    STextAtlasPlace place;
};
