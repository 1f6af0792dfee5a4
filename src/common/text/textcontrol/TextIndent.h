// Where the further lines of a wrapped line begin.
#pragma once

#include "textcontrol/TextInfoBuffer.h"

class CTextField;

struct STextIndentInfo {
    std::uint16_t line = 0;
    std::uint16_t column = 0;  ///< Of the character below which they begin.

    static constexpr std::string_view Tag = "INDT";
    static constexpr auto Fields = std::tuple(&STextIndentInfo::line, &STextIndentInfo::column);

    bool operator==(const STextIndentInfo&) const = default;
};

class CTextIndentInfoBuffer : public TTextInfoBuffer<STextIndentInfo> {
public:
    void Apply(CTextField& field, std::uint16_t line, std::uint16_t column) const;
};
