// The pieces of the status menu's two picture sheets, for the program that draws them and for whoever paints them.
#pragma once

#include <array>

#include "directgraphics/DrawCells.h"

namespace StatusMenuArt {

inline constexpr std::int32_t Edge = 1024;  ///< Of both sheets.

constexpr RECT Piece(std::int32_t x, std::int32_t y, std::int32_t width, std::int32_t height) {
    return {x, y, x + width, y + height};
}
constexpr SGsNumberCells Digits(POINT first, SIZE size, std::int32_t advance) {
    SGsNumberCells cells;
    for (std::int32_t n = 0; n < 10; ++n) {
        cells.digits[static_cast<std::size_t>(n)] = {
            .srcX = first.x + n * size.cx, .srcY = first.y, .width = size.cx, .height = size.cy, .advance = advance};
    }
    return cells;
}

/// Frames, buttons, digits.
namespace Common {

// Frames: corners of 7 x 7, and edges that stretch between them.
inline constexpr RECT Frame = Piece(1, 1, 17, 17);
inline constexpr std::int32_t FrameBorder = 7, FrameCentre = 3;

inline constexpr RECT Background = Piece(626, 1, 4, 600);  ///< Stretched over the screen's width.

// The side menu: its ground, also stretched, a label for each entry, and a title for each page, which goes on in its
// last row down to the end of the screen. There is room for more labels from y = 571 to 822, and for titles at x = 978
// and 998.
inline constexpr RECT SidePanel = Piece(633, 2, 183, 4);
constexpr RECT Label(std::int32_t y) {
    return Piece(1, y, 181, 34);
}
inline constexpr std::array Labels{Label(95),  Label(129), Label(163), Label(197), Label(231), Label(469), Label(503),
                                   Label(333), Label(265), Label(299), Label(537), Label(367), Label(401), Label(435)};
constexpr RECT Title(std::int32_t x, std::int32_t height = 348) {
    return Piece(x, 1, 18, height);
}
inline constexpr std::array Titles{Title(818), Title(858), Title(838),      Title(878, 600),
                                   Title(898), Title(918), Title(938, 446), Title(958, 347)};
inline constexpr RECT PlayTime = Piece(322, 251, 56, 23), Colon = Piece(585, 221, 6, 18);
inline constexpr RECT Money = Piece(322, 221, 32, 29);

/// The line below a page's title, and the light behind it: two ends and a middle that stretches.
constexpr SGsFrameSlices Slices(POINT at, SIZE size, std::int32_t end) {
    return {{0, 0, at.x, at.y, end, size.cy},
            {0, 0, at.x + end, at.y, size.cx - 2 * end, size.cy},
            {0, 0, at.x + size.cx - end, at.y, end, size.cy}};
}
inline constexpr SGsFrameSlices TitleLine = Slices({820, 620}, {40, 4}, 16);
inline constexpr SGsFrameSlices TitleGlow = Slices({820, 626}, {40, 20}, 16);

constexpr RECT SkillProperty(std::int32_t number) {
    return Piece(588 + 17 * number, 734, 17, 17);
}

// Lists.
inline constexpr RECT BarArrow = Piece(599, 381, 20, 10), BarArrowLit = Piece(599, 393, 20, 10);
inline constexpr RECT BarThumb = Piece(599, 405, 20, 10), BarThumbLit = Piece(599, 417, 20, 10);
inline constexpr RECT BarLine = Piece(621, 382, 2, 44);
inline constexpr RECT Cursor = Piece(185, 80, 13, 13);
inline constexpr std::int32_t CursorBorder = 5, CursorCentre = 3;

/// The window with the bars of a member's values: its upper border is nearly all of it.
inline constexpr RECT Graph = Piece(608, 1, 15, 226);
inline constexpr std::int32_t GraphBorder = 4, GraphTop = 211, GraphCentre = 2;

inline constexpr SGsNumberCells SideDigits = Digits({355, 221}, {17, 22}, 13);
inline constexpr SGsNumberCells LargeDigits = Digits({20, 24}, {18, 27}, 15);
inline constexpr SGsNumberCells SmallDigits = Digits({20, 52}, {16, 25}, 13);

}  // namespace Common

/// The item page, and the buttons of all pages and their dialogs.
namespace Items {

inline constexpr RECT Button = Piece(185, 375, 16, 16);  ///< Its corners stay, the rest stretches.
inline constexpr std::int32_t ButtonBorder = 5, ButtonCentre = 6;
/// With the focus. It lies beside the other one in each sheet that has buttons.
constexpr RECT LitButton(const RECT& button) {
    return Piece(button.right + 2, button.top, button.Width(), button.Height());
}
constexpr RECT Caption(std::int32_t row) {
    return Piece(185, 96 + 25 * row, 122, 25);
}
/// Tabs, then: begin to discard, check all, uncheck all, discard.
inline constexpr std::array Captions{Caption(0), Caption(1), Caption(2), Caption(3), Caption(4),
                                     Caption(5), Caption(6), Caption(7), Caption(8), Caption(9)};
inline constexpr std::array Containers{Piece(185, 350, 60, 22), Piece(250, 350, 60, 22)};  ///< Bag, storage.
inline constexpr RECT TurnBack = Piece(240, 375, 16, 18), TurnForward = Piece(258, 375, 16, 18);

inline constexpr RECT Details = Piece(276, 375, 16, 17), DetailsLit = Piece(294, 375, 16, 17);
inline constexpr RECT Slash = Piece(185, 402, 10, 18), Times = Piece(198, 402, 9, 9);
inline constexpr RECT New = Piece(210, 402, 30, 12), Worn = Piece(243, 402, 14, 12);
inline constexpr SGsNumberCells CountDigits = Digits({185, 423}, {12, 17}, 9);

/// Of the dialog about a stack: close, use, move, discard.
constexpr RECT Command(std::int32_t row) {
    return Piece(185, 442 + 22 * row, 120, 21);
}
inline constexpr std::array Commands{Command(0), Command(1), Command(2), Command(3)};

inline constexpr RECT KeyItem = Piece(65, 854, 18, 18);
/// Used, worn, material; below them those that are unidentified, and what stands for a skill.
constexpr RECT Icon(std::int32_t column, bool isUnidentified) {
    return Piece(9 + 18 * column, isUnidentified ? 984 : 966, 18, 18);
}
inline constexpr RECT UsedIcon = Icon(0, false), EquipmentIcon = Icon(2, false), MaterialIcon = Icon(3, false);
inline constexpr RECT UnknownUsedIcon = Icon(0, true), SkillIcon = Icon(1, true), UnknownEquipmentIcon = Icon(2, true);

/// For each heroine: she can wear it, she can't.
constexpr std::array<RECT, 2> Badges(std::int32_t heroine) {
    return {Piece(633, 209 + 64 * heroine, 73, 30), Piece(633, 241 + 64 * heroine, 73, 30)};
}
inline constexpr std::array MemberBadges{Badges(0), Badges(1), Badges(2), Badges(3)};

}  // namespace Items

/// The members, in the four places of the party. Pictures and names are pasted in when the menu opens.
namespace Members {

inline constexpr SIZE Picture{300, 300};
inline constexpr std::array<POINT, 4> Pictures{{{422, 1}, {723, 1}, {422, 302}, {723, 302}}};
inline constexpr SIZE NameLimit{276, 42};
inline constexpr std::array<POINT, 4> Names{{{1, 720}, {1, 677}, {1, 634}, {1, 591}}};

/// Behind each heroine, stretched over the panel.
inline constexpr std::array Bands{Piece(802, 603, 3, 300), Piece(797, 603, 3, 300), Piece(792, 603, 3, 300),
                                  Piece(787, 603, 3, 300)};
inline constexpr RECT GreyBand = Piece(787, 803, 3, 100);  ///< The end of the last one.

struct SDecoration {
    POINT at;  ///< In the panel.
    RECT piece;
};
inline constexpr std::array<SDecoration, 4> Decorations{{{{36, 0}, Piece(2, 764, 262, 259)},
                                                         {{0, 0}, Piece(280, 603, 299, 221)},
                                                         {{83, 0}, Piece(580, 603, 205, 300)},
                                                         {{0, 0}, Piece(279, 825, 300, 187)}}};
inline constexpr RECT FirstBadge = Piece(580, 905, 296, 55), OtherBadge = Piece(580, 960, 296, 55);
inline constexpr RECT NameBand = Piece(928, 603, 18, 59);
inline constexpr RECT Level = Piece(808, 766, 40, 29), Hp = Piece(848, 766, 43, 29), Slash = Piece(891, 766, 20, 29);
inline constexpr RECT NextLevel = Piece(808, 795, 66, 26);

}  // namespace Members

}  // namespace StatusMenuArt
