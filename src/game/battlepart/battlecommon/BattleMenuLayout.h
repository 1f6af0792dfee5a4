// Where everything of the command menu stands. Positions 0 to 3 are the name bars of side 1 on the left, 4 to 7 those
// of side 0 on the right, and 8 to 15 the panels below them.
#pragma once

#include "battlecommon/BattleMenuArt.h"
#include "battlecommon/BattleParam.h"
#include "battlecommon/BtlButtonSelect.h"

namespace BattleMenuLayout {
inline constexpr std::int32_t PositionCount = 16, CommandCount = 5;
constexpr std::int32_t SideOf(std::int32_t position) {
    return position / BattleSlotCount % 2 == 0 ? 1 : 0;
}
constexpr std::int32_t SlotOf(std::int32_t position) {
    return position % BattleSlotCount;
}
constexpr bool IsPanel(std::int32_t position) {
    return position >= PositionCount / 2;
}

using Places = std::array<std::array<POINT, BattleSlotCount>, BattleSideCount>;
inline constexpr Places Panels{
    {{{{404, 106}, {417, 232}, {417, 343}, {417, 454}}}, {{{18, 106}, {4, 232}, {4, 343}, {4, 454}}}}};
static_assert(Panels[0][2].y - Panels[0][1].y == CharPanelArt::SeenHeight);
/// Of a side with a single character, whose other places hold more of its skills.
inline constexpr Places SinglePanels{
    {{{{407, 106}, {422, 197}, {422, 288}, {422, 379}}}, {{{18, 106}, {3, 197}, {3, 288}, {3, 379}}}}};
inline constexpr std::int32_t HeaderHeight = 24;  ///< The header lies above the first panel.

constexpr POINT PanelOf(std::int32_t side, std::int32_t slot, bool isSingle) {
    return (isSingle ? SinglePanels : Panels)[static_cast<std::size_t>(side)][static_cast<std::size_t>(slot)];
}
constexpr POINT HeaderOf(std::int32_t side, std::int32_t slot, bool isSingle) {
    const POINT panel = PanelOf(side, slot, isSingle);
    return {panel.x, panel.y - HeaderHeight};
}
/// Where the mouse meets a position. Nothing for the name bars that a single character doesn't have.
constexpr SBattleSprite AreaOf(std::int32_t position, bool isSingle) {
    const POINT panel = PanelOf(SideOf(position), SlotOf(position), isSingle);
    if (IsPanel(position)) {
        return {panel.x + 6, panel.y + 2, 368, 45, {}};
    }
    const bool isThere = !isSingle || SlotOf(position) == 0;
    return isThere ? SBattleSprite{panel.x + 88, panel.y - 19, 286, 18, {}} : SBattleSprite{0, 0, 0, 0, {}};
}

constexpr std::int32_t CommandY = 560;
inline constexpr std::array<std::int32_t, CommandCount> CommandX{669, 539, 422, 199, 59};
inline constexpr std::array<POINT, 2> TabIcons{{{425, 563}, {542, 563}}};

inline constexpr std::array<SBtlButtonWays, CommandCount + 1> CommandWays{
    {{0, 0, 0, 0}, {-1, -1, 1, 4}, {-1, -1, 2, 0}, {-1, -1, 3, 1}, {-1, -1, 4, 2}, {-1, -1, 0, 3}}};

/// Up and down within a side, left and right to the other one. Beside a single character name bars lead to its panels.
using PositionWays = std::array<SBtlButtonWays, PositionCount + 1>;
constexpr PositionWays MakePositionWays(bool isSide0Single, bool isSide1Single) {
    PositionWays ways{};
    ways[0] = {15, 4, 4, 4};
    for (std::int32_t i = 0; i < PositionCount; ++i) {
        const std::int32_t slot = SlotOf(i), side = SideOf(i);
        const std::int32_t first = side == 1 ? 0 : 4, other = side == 1 ? 4 : 0;
        const std::int32_t up = IsPanel(i) ? first + slot : slot == 0 ? -1 : 8 + first + slot - 1;
        const std::int32_t down = !IsPanel(i) ? 8 + first + slot : slot == 3 ? -1 : first + slot + 1;
        const bool isOtherSingle = side == 1 ? isSide0Single : isSide1Single;
        const bool isOwnSingle = side == 1 ? isSide1Single : isSide0Single;
        const bool isMixed = isSide0Single != isSide1Single;
        const bool toPanel = isMixed ? (isOtherSingle && slot > 0) || (IsPanel(i) && !isOwnSingle) : IsPanel(i);
        const std::int32_t across = (toPanel ? 8 : 0) + other + slot;
        ways[static_cast<std::size_t>(i + 1)] = {static_cast<std::int8_t>(up), static_cast<std::int8_t>(down),
                                                 static_cast<std::int8_t>(across), static_cast<std::int8_t>(across)};
    }
    return ways;
}
}  // namespace BattleMenuLayout
