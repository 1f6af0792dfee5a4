// The lines between the nodes of an ability tree, drawn from small pieces.
#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "app/Columns.h"
#include "base/Result.h"

namespace StatusMenu {

/// One piece of a line. Rows leave out the names that are those of the row before.
struct SAbilityTreeLineElement {
    static constexpr std::uint16_t Origin = 33;  ///< Positions are stored this much too high, so that none is negative.

    TFixedText<64> from{};  ///< The node that has the line.
    TFixedText<64> to{};    ///< The ability that it leads to, or "down" for the trunk from which others branch off.
    std::uint8_t piece = 0;
    std::uint16_t x = Origin;
    std::uint16_t y = Origin;
    std::uint16_t width = 0;
    std::uint16_t height = 0;

    static void Columns(auto& self, auto&& column) {
        column("from", self.from);
        column("to", self.to);
        column("piece", self.piece);
        column("x", self.x);
        column("y", self.y);
        column("width", self.width);
        column("height", self.height);
    }
};

/// In pixels from the corner of its node's cell.
struct SAbilityTreeLinePoint {
    std::int32_t piece = 0;
    std::int16_t x = 0, y = 0;
    std::int16_t width = 0, height = 0;

    bool operator==(const SAbilityTreeLinePoint&) const = default;
};

struct CAbilityTreeEdge {
    bool down = false;  ///< Drawn first, below the other lines.
    std::vector<SAbilityTreeLinePoint> points;
};
/// The lines of one node, by where they lead.
using CAbilityTreeEdgeSet = std::map<std::u16string, CAbilityTreeEdge, std::less<>>;

class CAbilityTreeEdgeSetList {
public:
    /// From "dc.arc". Rows with mistakes are logged and passed over; with one or more the result is E_FILE_CORRUPT.
    HRESULT Load(std::u16string_view entry);
    HRESULT Build(std::span<const SAbilityTreeLineElement> rows, std::u16string_view name);

    /// Null for a node without lines.
    const CAbilityTreeEdgeSet* Find(std::u16string_view ability) const;

private:
    std::map<std::u16string, CAbilityTreeEdgeSet, std::less<>> m_sets;
};

/// Where the corner of a piece's picture lies in the status menu's first window texture; each is 11 by 11 texels.
struct SAbilityLinePiece {
    std::int32_t x, y;
};
/// Null, with a line in the log, for a piece that doesn't exist.
const SAbilityLinePiece* GetAbilityLinePiece(std::int32_t piece);

}  // namespace StatusMenu
