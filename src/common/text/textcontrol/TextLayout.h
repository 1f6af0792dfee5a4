// Breaks characters into lines or columns and places them in a box.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <vector>

#include "textcontrol/TextFieldChar.h"

/// The box, and how the field wants its text.
struct STextLayoutRules {
    SIZE box;
    std::uint32_t flags = 0;  ///< TextFieldFlag
    std::int32_t lineSpace = 0;
    std::int32_t charSpace = 0;
    const std::map<std::uint16_t, std::uint16_t>& indents;  ///< Columns by source line.
};

/// A horizontal line or a vertical column: "along" runs with the text, "across" to the next line.
struct STextLayoutLine {
    std::size_t first = 0;
    std::size_t end = 0;    ///< Behind the newline, if one ends the line.
    std::size_t count = 0;  ///< Without the newline.
    std::int32_t start = 0;
    std::int32_t along = 0;  ///< The indent included.
    std::int32_t across = 0;
    std::uint32_t placement = TextPlacement::Default;
};

class CTextLayout {
public:
    using Characters = std::span<const std::unique_ptr<CTextField::CChar>>;

    CTextLayout(Characters characters, const STextLayoutRules& rules);
    /// Sets the characters' places.
    std::vector<STextLayoutLine> Run();

private:
    /// The indent of the source line being broken.
    struct SIndent {
        std::size_t column = 0;   ///< Of the next character in the source line.
        std::size_t wanted = 0;   ///< Further lines start below the character of this column.
        std::int32_t offset = 0;  ///< Where that is, in pixels.
    };
    void BreakLines();
    STextLayoutLine BreakLine(std::size_t first, std::uint32_t placement, SIndent& indent);
    SIndent FindIndent(std::uint16_t sourceLine) const;
    void PlaceAlong(const STextLayoutLine& line);
    void PlaceAcross(const STextLayoutLine& line);
    void StackLines();

    SIZE CellSize(const CTextField::CChar& character) const;
    std::int32_t Along(SIZE size) const { return m_vertical ? size.cy : size.cx; }
    std::int32_t Across(SIZE size) const { return m_vertical ? size.cx : size.cy; }
    std::int32_t& AlongOf(CTextField::CChar& character) const { return m_vertical ? character.y : character.x; }
    std::int32_t& AcrossOf(CTextField::CChar& character) const { return m_vertical ? character.x : character.y; }

    Characters m_characters;
    const STextLayoutRules& m_rules;
    bool m_vertical;
    std::vector<STextLayoutLine> m_lines;
};
