// The panel on which the player chooses a floor, in "cockpit.wag": where each piece lies in its picture, and on the
// screen. The program cuts it with these tables, and the painter paints by them.
#pragma once

#include "CockpitArt.h"

namespace FloorSelectArt {

using CockpitArt::Cell;

inline constexpr std::u16string_view Picture = u"ダンジョン_ワープポータル.png";

/// In the order in which they are drawn.
enum Piece : std::uint8_t {
    Back,
    CancelButton,
    CancelHover,
    OkButton,
    OkHover,
    DownHover,
    UpHover,
    Down,
    DownPressed,
    DownNone,  ///< There is nothing below.
    Up,
    UpPressed,
    UpNone,
    Place,
    Stage,
    CancelFace,
    CancelPressed,
    OkFace,
    OkPressed,
    PieceCount
};

/// Places count from 1.
constexpr RECT PlaceName(std::int32_t place) {
    return Cell(0, 136 + 25 * (place - 1), 194, 24);
}
/// A stage is thirty floors, counted from 0.
constexpr RECT StageName(std::int32_t place, std::int32_t stage) {
    const std::int32_t number = 4 * (place - 1) + stage;
    return Cell(number < 8 ? 0 : 175, 236 + 27 * (number % 8), 174, 26);
}

inline constexpr std::array<SCockpitPiece, PieceCount> Pieces{{{{152, 198}, Cell(0, 0, 497, 80)},
                                                               {{451, 246}, Cell(131, 97, 130, 15)},
                                                               {{451, 246}, Cell(131, 81, 130, 15)},
                                                               {{276, 246}, Cell(0, 97, 130, 15)},
                                                               {{276, 246}, Cell(0, 81, 130, 15)},
                                                               {{417, 223}, Cell(337, 81, 23, 17)},
                                                               {{417, 204}, Cell(313, 81, 23, 17)},
                                                               {{421, 228}, Cell(262, 93, 16, 11)},
                                                               {{421, 228}, Cell(296, 93, 16, 11)},
                                                               {{421, 228}, Cell(279, 93, 16, 11)},
                                                               {{421, 205}, Cell(262, 81, 16, 11)},
                                                               {{421, 205}, Cell(296, 81, 16, 11)},
                                                               {{421, 205}, Cell(279, 81, 16, 11)},
                                                               {{167, 210}, PlaceName(1)},
                                                               {{448, 210}, StageName(1, 0)},
                                                               {{451, 246}, Cell(131, 477, 130, 15)},
                                                               {{451, 246}, Cell(131, 461, 130, 15)},
                                                               {{276, 246}, Cell(0, 477, 130, 15)},
                                                               {{276, 246}, Cell(0, 461, 130, 15)}}};

}  // namespace FloorSelectArt
