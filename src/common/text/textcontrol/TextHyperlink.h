// Links of a page. Saves keep them; no text of this game makes any.
#pragma once

#include "textcontrol/TextInfoBuffer.h"

class CTextField;

struct STextHyperlinkInfo {
    std::uint32_t id = 0;
    std::uint16_t line = 0;
    std::uint16_t column = 0;
    std::uint16_t count = 0;  ///< Characters.
    std::uint32_t valueA = 0;
    std::uint32_t valueB = 0;
    std::string payload{};

    static constexpr std::string_view Tag = "HYLK";
    static constexpr auto Fields =
        std::tuple(&STextHyperlinkInfo::id, &STextHyperlinkInfo::line, &STextHyperlinkInfo::column,
                   &STextHyperlinkInfo::count, &STextHyperlinkInfo::valueA, &STextHyperlinkInfo::valueB);
    static constexpr auto Text = &STextHyperlinkInfo::payload;

    bool IsValid() const { return true; }
    bool operator==(const STextHyperlinkInfo&) const = default;
};

class CTextHyperlinkInfoBuffer : public TTextInfoBuffer<STextHyperlinkInfo> {
public:
    void Apply(CTextField& field, std::uint16_t line, std::uint16_t column) const;
};
