// The pieces of ItemTransfer.wag, for the dialog that asks how many, and for whoever paints them.
#pragma once

#include "StatusMenuArt.h"

namespace ItemTransferArt {

using StatusMenuArt::Piece;

inline constexpr std::int32_t Edge = 256;
inline constexpr RECT Ground = Piece(2, 2, 4, 60);                                   ///< Stretched.
inline constexpr RECT Frame = Piece(10, 2, 18, 18), Button = Piece(210, 2, 16, 16);  ///< Their corners stay.
inline constexpr std::int32_t FrameBorder = 7;
inline constexpr RECT Up = Piece(50, 2, 23, 17), Down = Piece(50, 22, 23, 17);
inline constexpr RECT Money = Piece(76, 2, 20, 20);
/// Move, buy, sell; the last one is to cancel.
constexpr RECT Caption(std::int32_t row) {
    return Piece(100, 2 + 22 * row, 100, 21);
}
inline constexpr std::array Captions{Caption(0), Caption(1), Caption(2), Caption(3)};
inline constexpr POINT Icon{8, 90};  ///< Room for one of 18 x 18.
inline constexpr SGsNumberCells Digits = StatusMenuArt::Digits({30, 90}, {18, 27}, 15);

}  // namespace ItemTransferArt
