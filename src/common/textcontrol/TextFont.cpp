#include "textcontrol/TextFont.h"

namespace {

constexpr std::array<std::int32_t, 8> SizePercents{0, 25, 50, 75, 100, 150, 200, 300};
constexpr std::int32_t WholePercent = 100;
constexpr std::uint32_t LastColor = 0xFFFFFF;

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
