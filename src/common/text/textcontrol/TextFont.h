// Changes of font and colour within a page.
#pragma once

#include <optional>

#include "base/Color.h"
#include "textcontrol/TextInfoBuffer.h"

class CTextField;

/// Sizes are given by codes: 1 to 7 for a part or multiple of the base size, or one of these.
namespace TextSizeCode {
inline constexpr std::uint16_t Alternate = 0xFFFD;
inline constexpr std::uint16_t Base = 0xFFFE;
inline constexpr std::uint16_t Keep = 0xFFFF;
}  // namespace TextSizeCode

inline constexpr std::uint32_t LastTextSizePercentCode = 7;

/// A colour, or one of these.
namespace TextColorCode {
inline constexpr std::uint32_t Keep = 0xFF000000;
inline constexpr std::uint32_t Default = 0xFF000001;
inline constexpr std::uint32_t Alternate = 0xFF000002;
}  // namespace TextColorCode

inline constexpr std::uint32_t TextFaceKeep = 0xFFFFFFFF;

/// False for a code that means nothing. The size stays empty when the text's is to be kept.
bool TextFontResolveSize(std::optional<std::int32_t>& size, std::int32_t base, std::int32_t alternate,
                         std::uint16_t code);
bool TextFontResolveColour(std::optional<COLORREF>& color, COLORREF defaultColor, COLORREF alternate,
                           std::uint32_t code);

struct STextFontInfo {
    std::uint32_t face = TextFaceKeep;
    std::uint16_t line = 0;
    std::uint16_t column = 0;
    std::uint16_t count = 0;  ///< Characters.
    std::uint16_t sizeCode = TextSizeCode::Keep;
    std::uint32_t colorCode = TextColorCode::Keep;
    std::uint32_t shadowColorCode = TextColorCode::Keep;

    static constexpr std::string_view Tag = "FONT";
    static constexpr auto Fields =
        std::tuple(&STextFontInfo::face, &STextFontInfo::line, &STextFontInfo::column, &STextFontInfo::count,
                   &STextFontInfo::sizeCode, &STextFontInfo::colorCode, &STextFontInfo::shadowColorCode);
    static constexpr bool NeedsNoCommit = true;

    bool operator==(const STextFontInfo&) const = default;
};

/// What the codes of sizes and colours stand for in one window.
struct STextFontCodes {
    std::uint8_t quality = 0;  ///< Of glyphs whose size changes.
    std::int32_t baseSize = 0;
    std::int32_t alternateSize = 0;
    COLORREF defaultColor = White;
    COLORREF alternateColor = White;
    COLORREF defaultShadowColor = Black;
    COLORREF alternateShadowColor = Black;
};

class CTextFontInfoBuffer : public TTextInfoBuffer<STextFontInfo> {
public:
    HRESULT Apply(CTextField& field, std::uint16_t line, std::uint16_t column, const STextFontCodes& codes) const;
};
