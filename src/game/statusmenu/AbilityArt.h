// The pieces of the ability page in the status menu's common sheet.
#pragma once

#include "StatusMenuArt.h"

namespace StatusMenuArt::Abilities {

inline constexpr std::int32_t CellEdge = 33;  ///< Of a node in the tree, and of its icon.
inline constexpr std::size_t IconCount = 35;  ///< What the sheet has room for.
/// Icons are pasted with a rim of one pixel.
constexpr RECT IconPlace(std::size_t node) {
    const auto n = static_cast<std::int32_t>(node);
    return Piece(322 + 36 * (n % 7), 275 + 36 * (n / 7), CellEdge + 2, CellEdge + 2);
}
constexpr RECT Icon(std::size_t node) {
    const RECT place = IconPlace(node);
    return Piece(place.left + 1, place.top + 1, CellEdge, CellEdge);
}

/// Frames around an icon: four for how far the ability is, then for the focus, and for those that a skill is made of.
enum Frame : std::uint8_t { Locked, Unlocked, Raisable, Full, Focused, Marked, FrameCount };
inline constexpr std::int32_t FrameEdge = 41;
constexpr RECT NodeFrame(std::int32_t frame) {
    return Piece(864 + 43 * (frame % 3), 690 + 43 * (frame / 3), FrameEdge, FrameEdge);
}

inline constexpr RECT Points = Piece(8, 830, 98, 21), Level = Piece(575, 529, 30, 22);
inline constexpr RECT Cost = Piece(8, 855, 56, 18), CostUnit = Piece(8, 873, 71, 19);
inline constexpr RECT SmallLevel = Piece(487, 534, 18, 17), Rise = Piece(589, 846, 40, 31);
inline constexpr RECT Needs = Piece(660, 881, 127, 17);

/// To the member before and to the next one: at rest, with the focus, pressed.
constexpr RECT Arrow(std::int32_t button, std::int32_t look) {
    return Piece(547 + 17 * button, 590 + 18 * look, 16, 18);
}

/// The words for what an ability makes stronger: HP, the five status values, the first two, the next two, all.
constexpr RECT Effect(std::int32_t kind) {
    return Piece(820 + 90 * (kind % 2), 780 + 18 * (kind / 2), 88, 17);
}
inline constexpr std::int32_t EffectCount = 9;

inline constexpr SGsNumberCells Digits = [] {
    SGsNumberCells cells = Items::CountDigits;
    cells.plus = {.srcX = 820, .srcY = 650, .width = 12, .height = 17, .advance = 9};
    return cells;
}();

/// The edges of the panel that tells about an ability.
inline constexpr SGsFrameSlices Rule = Common::Slices({870, 620}, {24, 3}, 8);
inline constexpr SGsFrameSlices UprightRule{{0, 0, 900, 620, 3, 8}, {0, 0, 900, 628, 3, 8}, {0, 0, 900, 636, 3, 8}};

}  // namespace StatusMenuArt::Abilities
