// From where on a page has the colour of which speaker.
#pragma once

#include "textcontrol/TextInfoBuffer.h"

class CTextField;

struct STextCharDefColorInfo {
    std::uint16_t line = 0;
    std::uint16_t column = 0;
    std::int32_t colorId = -1;  ///< For the field's colour resolver; -1 for none.

    static constexpr std::string_view Tag = "CDCl";
    static constexpr auto Fields =
        std::tuple(&STextCharDefColorInfo::line, &STextCharDefColorInfo::column, &STextCharDefColorInfo::colorId);

    bool operator==(const STextCharDefColorInfo&) const = default;
};

class CTextCharDefColorInfoBuffer : public TTextInfoBuffer<STextCharDefColorInfo> {
public:
    void Apply(CTextField& field, std::uint16_t line, std::uint16_t column) const;
};
