#include "textcontrol/TextLayout.h"

#include <algorithm>

namespace {

constexpr std::uint32_t AlongBits = 0x13;
constexpr std::uint32_t AcrossBits = 0x2C;
constexpr std::uint32_t HasAlong = 0x10;
constexpr std::uint32_t HasAcross = 0x20;

enum class Side { Near, Middle, Far };

// The first bit means the middle, the second the far side. Both together, as in Spread, count as the middle.
Side HorizontalSide(std::uint32_t placement) {
    return (placement & 0x01) != 0 ? Side::Middle : (placement & 0x02) != 0 ? Side::Far : Side::Near;
}
Side VerticalSide(std::uint32_t placement) {
    return (placement & 0x04) != 0 ? Side::Middle : (placement & 0x08) != 0 ? Side::Far : Side::Near;
}

std::int32_t Align(Side side, std::int32_t room) {
    return side == Side::Near ? 0 : side == Side::Middle ? room >> 1 : room;
}

/// The line's placement behind this character: what the character doesn't say stays as it was.
std::uint32_t TakeOver(std::uint32_t line, std::uint32_t character) {
    if ((character & HasAlong) != 0) {
        line = (line & ~AlongBits) | (character & AlongBits);
    }
    if ((character & HasAcross) != 0) {
        line = (line & ~AcrossBits) | (character & AcrossBits);
    }
    return line;
}

}  // namespace

CTextLayout::CTextLayout(Characters characters, const STextLayoutRules& rules)
    : m_characters(characters), m_rules(rules), m_vertical((rules.flags & TextFieldFlag::Vertical) != 0) {}

std::vector<STextLayoutLine> CTextLayout::Run() {
    BreakLines();
    for (const STextLayoutLine& line : m_lines) {
        PlaceAlong(line);
        PlaceAcross(line);
    }
    StackLines();
    return std::move(m_lines);
}

SIZE CTextLayout::CellSize(const CTextField::CChar& character) const {
    SIZE size = character.GetCellSize();
    if ((m_rules.flags & TextFieldFlag::RoomForOutline) != 0) {
        size.cx += character.GetStyle().outlineX;
        size.cy += character.GetStyle().outlineY * 2;
    }
    return size;
}

CTextLayout::SIndent CTextLayout::FindIndent(std::uint16_t sourceLine) const {
    const auto found = m_rules.indents.find(sourceLine);
    return {.wanted = found != m_rules.indents.end() && !m_vertical ? found->second : std::size_t{0}};
}

void CTextLayout::BreakLines() {
    std::uint16_t sourceLine = 0;
    SIndent indent = FindIndent(sourceLine);
    std::uint32_t placement = TextPlacement::Default;
    for (std::size_t at = 0; at < m_characters.size(); at = m_lines.back().end) {
        m_lines.push_back(BreakLine(at, placement, indent));
        placement = m_lines.back().placement;
        if (m_characters[m_lines.back().end - 1]->IsNewline()) {
            indent = FindIndent(++sourceLine);
        }
    }
}

STextLayoutLine CTextLayout::BreakLine(std::size_t first, std::uint32_t placement, SIndent& indent) {
    STextLayoutLine line{.first = first, .end = first, .placement = placement};
    line.start = line.along = indent.offset;
    while (line.end < m_characters.size()) {
        CTextField::CChar& character = *m_characters[line.end];
        character.x = character.y = 0;
        if (character.IsNewline()) {
            line.across = std::max(line.across, Across(character.GetCellSize()));
            ++line.end;
            return line;
        }
        const SIZE cell = CellSize(character);
        const std::int32_t along = line.along + Along(cell) + m_rules.charSpace;
        if (along > Along(m_rules.box) && line.count != 0) {
            return line;
        }
        line.along = along;
        line.across = std::max(line.across, Across(cell));
        line.placement = TakeOver(line.placement, character.placement);
        character.advance = Along(cell);
        if (indent.column++ < indent.wanted) {
            indent.offset = along;
        }
        ++line.count;
        ++line.end;
    }
    return line;
}

void CTextLayout::PlaceAlong(const STextLayoutLine& line) {
    constexpr std::int64_t unit = 1024;
    const std::uint32_t placement = line.placement & AlongBits;
    const std::int32_t room = Along(m_rules.box) - line.along;
    std::int64_t position = line.start * unit;
    std::int64_t step = 0;
    if (placement == TextPlacement::Centre) {
        position = std::int64_t{room >> 1} * unit;
    } else if (placement == TextPlacement::End) {
        position = room * unit;
    } else if (placement == TextPlacement::Spread && line.count > 1) {
        step = room * unit / static_cast<std::int64_t>(line.count - 1);
    }
    for (std::size_t at = line.first; at < line.end; ++at) {
        CTextField::CChar& character = *m_characters[at];
        AlongOf(character) = static_cast<std::int32_t>(position >> 10);
        position += (character.advance + m_rules.charSpace) * unit + step;
    }
}

void CTextLayout::PlaceAcross(const STextLayoutLine& line) {
    for (std::size_t at = line.first; at < line.end; ++at) {
        CTextField::CChar& character = *m_characters[at];
        const std::uint32_t placement = character.placement;
        const Side side = m_vertical ? HorizontalSide(placement) : VerticalSide(placement);
        if ((placement & (m_vertical ? HasAlong : HasAcross)) != 0) {
            AcrossOf(character) = Align(side, line.across - Across(character.GetCellSize()));
        }
    }
}

void CTextLayout::StackLines() {
    constexpr std::uint32_t blockBits = 3;
    std::int32_t room = Across(m_rules.box);
    for (const STextLayoutLine& line : m_lines) {
        room -= line.across;
    }
    const std::uint32_t block = m_rules.flags & blockBits;
    const bool inTheMiddle =
        block == TextFieldFlag::BlockCentre || (block == TextFieldFlag::BlockCentreIfSingle && m_lines.size() == 1);
    std::int32_t offset = inTheMiddle ? room >> 1 : block == TextFieldFlag::BlockEnd ? room : 0;
    for (const STextLayoutLine& line : m_lines) {
        for (std::size_t at = line.first; at < line.end; ++at) {
            AcrossOf(*m_characters[at]) += offset;
        }
        const std::int32_t next = line.across + m_rules.lineSpace;
        offset += m_vertical ? -next : next;
    }
}
