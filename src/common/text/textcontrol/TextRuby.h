// Ruby of a page: small texts over runs of its characters that tell how to read them.
#pragma once

#include "textcontrol/TextInfoBuffer.h"

class CTextField;
struct STextCharStyle;

struct STextRubyInfo {
    std::uint32_t id = 0;  ///< By which scripts remove it; 0 for that of the text itself.
    std::uint16_t line = 0;
    std::uint16_t column = 0;
    std::uint16_t baseLength = 0;  ///< Characters below it. 0: an order to remove the ruby of this id, or all for id 0.
    std::uint16_t placement = 0;   ///< TextRubyMode
    std::string text{};            ///< In code page 950.

    static constexpr std::string_view Tag = "RUBY";
    static constexpr auto Fields = std::tuple(&STextRubyInfo::line, &STextRubyInfo::column, &STextRubyInfo::baseLength,
                                              &STextRubyInfo::placement, &STextRubyInfo::id);
    static constexpr auto Text = &STextRubyInfo::text;

    bool IsRemoval() const { return baseLength == 0; }
    bool IsValid() const { return IsRemoval() || !text.empty(); }
    bool operator==(const STextRubyInfo&) const = default;
};

class CTextRubyInfoBuffer : public TTextInfoBuffer<STextRubyInfo> {
public:
    /// An id of 0 removes nothing.
    void RemoveById(std::uint32_t id);
    /// Moves the ruby of a text to where that text stands on the page. The columns are added on its first line only.
    void Offset(std::uint16_t lines, std::uint16_t columns);
    /// Does what the other's removals ask for, then adds all its entries, moved by the distance.
    HRESULT Merge(const CTextRubyInfoBuffer& other, std::uint16_t lines, std::uint16_t columns);

    /// Puts the ruby from this place on into the field.
    HRESULT Apply(CTextField& field, std::uint16_t line, std::uint16_t column, std::uint32_t face, std::uint16_t size,
                  std::uint16_t weight, const STextCharStyle& style) const;
};
