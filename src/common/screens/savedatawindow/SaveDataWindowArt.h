// Where everything lies in the one picture that the save screen is made of. Whoever paints the picture reads it here.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "base/Geometry.h"

namespace SaveArt {

inline constexpr std::u16string_view Archive = u"wnd.arc";
inline constexpr std::u16string_view File = u"SaveDataWindow.wag";
inline constexpr std::int32_t Edge = 512;

constexpr RECT Cell(std::int32_t x, std::int32_t y, SIZE size) {
    return {x, y, x + size.cx, y + size.cy};
}

// One for each mode. The last columns of a title are stretched to the right edge of the screen.
inline constexpr SIZE TitleSize{437, 19};
inline constexpr std::int32_t TitleTail = 10;
constexpr RECT Title(std::int32_t mode) {
    return Cell(1, 1 + 21 * mode, TitleSize);
}

// On the slots.
inline constexpr SIZE PictureSize{120, 90};
inline constexpr RECT NoPicture = Cell(1, 66, PictureSize);
inline constexpr RECT Rule = Cell(125, 66, {222, 1});
inline constexpr SIZE LampSize{18, 16};
inline constexpr std::int32_t LampCount = 6;
/// The first three and the others have colours of their own.
constexpr RECT Lamp(std::int32_t number, bool isLit) {
    return Cell((number < LampCount / 2 ? 101 : 139) + (isLit ? 0 : 19), 251, LampSize);
}
inline constexpr RECT NewestBadge = Cell(295, 136, {43, 18});

// Buttons.
inline constexpr std::int32_t ManualPageCount = 10;
inline constexpr std::int32_t PageCount = ManualPageCount + 2;  ///< Automatic and quick saves have one each.
inline constexpr std::int32_t TabHeight = 16;
constexpr std::int32_t TabWidth(std::int32_t page) {
    constexpr std::array<std::int32_t, 3> LastWidths{37, 76, 80};
    return page < 9 ? 28 : LastWidths.at(static_cast<std::size_t>(page - 9));
}
constexpr std::int32_t TabX(std::int32_t page) {
    return page == 0 ? 0 : TabX(page - 1) + TabWidth(page - 1);
}
/// The page that is shown has a brighter one.
constexpr RECT Tab(std::int32_t page, bool isShown) {
    return Cell(1 + TabX(page), isShown ? 288 : 270, {TabWidth(page), TabHeight});
}

inline constexpr SIZE ModeSize{74, 16};
constexpr RECT Mode(std::int32_t mode) {
    return Cell(1 + 76 * mode, 306, ModeSize);
}

enum Command : std::int32_t { Quit, Menu, Close, CommandCount };
inline constexpr std::array<SIZE, CommandCount> CommandSizes{{{85, 15}, {85, 15}, {95, 15}}};
constexpr RECT CommandCell(std::int32_t command) {
    return Cell(1 + 87 * command, 324, CommandSizes.at(static_cast<std::size_t>(command)));
}

inline constexpr SIZE ArrowSize{15, 122};
constexpr RECT Arrow(bool isNext) {
    return Cell(isNext ? 480 : 463, 66, ArrowSize);
}

// Frames, each with borders of 6 around a centre of 12.
enum Frame : std::int32_t {
    PanelGround,
    PanelLine,
    ManualSlot,
    AutoSlot,
    QuickSlot,
    FocusedSlot,
    Button,
    FocusedButton,
    FrameCount,
};
inline constexpr std::int32_t FrameBorder = 6;
inline constexpr std::int32_t FrameCentre = 12;
inline constexpr SIZE FrameSize{2 * FrameBorder + FrameCentre, 2 * FrameBorder + FrameCentre};
constexpr RECT FrameCell(std::int32_t frame) {
    return Cell(1 + 26 * frame, 342, FrameSize);
}

}  // namespace SaveArt
