// The pieces of the field map's image.wag, for the program that draws them and for whoever paints them.
#pragma once

#include "directgraphics/DrawCells.h"

namespace FieldMapArt {

inline constexpr std::int32_t Edge = 512;

constexpr SGsImageCell Piece(std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height) {
    return {.srcX = x, .srcY = y, .width = width, .height = height, .advance = width};
}
/// Two caps and a middle that stretches, side by side.
constexpr SGsFrameSlices Bar(std::int32_t x, std::int32_t y, std::int32_t height, std::int32_t start,
                             std::int32_t end) {
    constexpr std::int32_t Middle = 8;
    return {Piece(x, y, start, height), Piece(x + start, y, Middle, height), Piece(x + start + Middle, y, end, height)};
}
constexpr SGsNumberCells Digits(std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height) {
    SGsNumberCells cells;
    for (SGsImageCell& digit : cells.digits) {
        digit = Piece(x, y, width, height);
        x += width;
    }
    return cells;
}

// The event faces are pasted into the picture: three rows of five, each with a border of a texel.
inline constexpr SIZE Face{66, 66};
inline constexpr POINT FirstFace{1, 196};
inline constexpr std::size_t FacesInRow = 5, FaceLimit = 15;
inline constexpr POINT NoFace{345, 200};  ///< A house, for events without a face.
inline constexpr RECT FaceFrame{431, 131, 497, 197};

inline constexpr SGsFrameSlices BottomBar = Bar(1, 1, 21, 8, 8);

// Words of the control guide.
inline constexpr SIZE GuideWord{28, 14};
inline constexpr POINT GuideSave{40, 1}, GuideLoad{70, 1}, GuideMenu{100, 1};

// Markers: plates with the name of a place. The faces of its events begin on the plate and can reach below it.
inline constexpr SGsFrameSlices PlatePlain = Bar(226, 1, 23, 12, 12), PlateLit = Bar(262, 1, 69, 12, 12);
inline constexpr SGsFrameSlices EventTitle = Bar(226, 26, 30, 12, 12);

// The list of places.
inline constexpr SGsImageCell ListTitle = Piece(1, 159, 178, 36);
inline constexpr SGsImageCell Row = Piece(180, 159, 212, 28), RowLit = Piece(180, 131, 212, 28);
inline constexpr POINT ListFrame{298, 1};
inline constexpr std::int32_t ListBorder = 7, ListCentre = 16;
inline constexpr SIZE ListFrameLeast{226, 2 * ListBorder};

// The date: a plate, and what stands around the number.
inline constexpr SGsImageCell DatePlate = Piece(1, 23, 223, 76);
inline constexpr SGsImageCell DayWord = Piece(402, 76, 74, 40);
inline constexpr SGsImageCell SpaceDayWord = Piece(433, 321, 78, 40);
inline constexpr SGsImageCell RemainingDayWord = Piece(433, 389, 78, 40);
inline constexpr SGsImageCell RemainingWord = Piece(463, 361, 48, 28);
inline constexpr SGsNumberCells DayDigits = Digits(172, 99, 18, 32);
inline constexpr SGsImageCell DayAndEvening[] = {Piece(1, 99, 84, 59), Piece(85, 99, 84, 59)};
inline constexpr SGsImageCell Halves[] = {Piece(427, 203, 84, 59), Piece(427, 262, 84, 59)};

// The gauge, and the second number.
inline constexpr SGsImageCell GaugeEmpty = Piece(162, 395, 8, 20), GaugeFilled = Piece(151, 395, 8, 20);
inline constexpr SGsFrameSlices GaugeFrame = Bar(1, 395, 37, 128, 11), SpaceGaugeFrame = Bar(172, 395, 37, 128, 11);
inline constexpr SGsNumberCells GaugeDigits = Digits(1, 483, 14, 20);
inline constexpr SGsImageCell NumberPlate = Piece(0, 457, 194, 24);
inline constexpr SGsNumberCells SmallDigits = Digits(150, 483, 12, 18);

}  // namespace FieldMapArt
