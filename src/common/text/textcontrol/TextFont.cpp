#include "textcontrol/TextFont.h"

#include "textcontrol/TextField.h"

namespace {

constexpr std::array<std::int32_t, LastTextSizePercentCode + 1> SizePercents{0, 25, 50, 75, 100, 150, 200, 300};
constexpr std::int32_t WholePercent = 100;
constexpr std::uint32_t LastColor = 0xFFFFFF;

/// False when one of the codes means nothing.
bool MakeChange(const STextFontInfo& font, const STextFontCodes& codes, STextStyleChange& change) {
    std::optional<std::int32_t> size;
    std::optional<COLORREF> color;
    std::optional<COLORREF> shadowColor;
    if (!TextFontResolveSize(size, codes.baseSize, codes.alternateSize, font.sizeCode) ||
        !TextFontResolveColour(color, codes.defaultColor, codes.alternateColor, font.colorCode) ||
        !TextFontResolveColour(shadowColor, codes.defaultShadowColor, codes.alternateShadowColor,
                               font.shadowColorCode)) {
        return false;
    }
    change = {.line = font.line, .column = font.column, .count = font.count};
    if (font.face != TextFaceKeep) {
        change.face = font.face;
        change.mask |= TextChange::Face;
    }
    if (size.value_or(0) != 0) {
        change.size = static_cast<std::uint16_t>(*size);
        change.style.quality = codes.quality;
        change.mask |= TextChange::Size | TextChange::Quality;
    }
    if (color) {
        change.style.color = *color;
        change.mask |= TextChange::Color;
    }
    if (shadowColor) {
        change.style.shadowColor = *shadowColor;
        change.mask |= TextChange::ShadowColor;
    }
    return true;
}

}  // namespace

bool TextFontResolveSize(std::optional<std::int32_t>& size, std::int32_t base, std::int32_t alternate,
                         std::uint16_t code) {
    size.reset();
    switch (code) {
        case TextSizeCode::Keep:
            return true;
        case TextSizeCode::Base:
            size = base;
            return true;
        case TextSizeCode::Alternate:
            size = alternate;
            return true;
        default:
            break;
    }
    if (code == 0 || code >= SizePercents.size()) {
        return false;
    }
    size = base * SizePercents[code] / WholePercent;
    return true;
}

bool TextFontResolveColour(std::optional<COLORREF>& color, COLORREF defaultColor, COLORREF alternate,
                           std::uint32_t code) {
    color.reset();
    switch (code) {
        case TextColorCode::Keep:
            return true;
        case TextColorCode::Default:
            color = defaultColor;
            return true;
        case TextColorCode::Alternate:
            color = alternate;
            return true;
        default:
            break;
    }
    if (code > LastColor) {
        return false;
    }
    color = COLORREF{code};
    return true;
}

HRESULT CTextFontInfoBuffer::Apply(CTextField& field, std::uint16_t line, std::uint16_t column,
                                   const STextFontCodes& codes) const {
    return ForEachFrom(line, column, [&](const STextFontInfo& font) {
        STextStyleChange change;
        return MakeChange(font, codes, change) ? field.ChangeStyle(change) : E_FAIL;
    });
}
