// The pieces of SystemTray.wag, for the program that draws them and for whoever paints them.
#pragma once

#include <array>

#include "base/Geometry.h"

namespace SystemTrayArt {

inline constexpr SIZE Tray{800, 41};

/// `place` is in the tray, `artX` in the picture. There a button's four looks lie below each other: at rest, with the
/// focus, pressed or on, unusable.
struct Button {
    POINT place;
    SIZE size;
    std::int32_t artX;
};
inline constexpr std::int32_t FirstLookY = 85;
inline constexpr std::int32_t LookDistance = 19;
inline constexpr std::int32_t LookCount = 4;
inline constexpr std::array<Button, 10> Buttons{{
    {{439, 21}, {39, 19}, 1},    // automatic reading
    {{480, 21}, {28, 19}, 41},   // skipping
    {{510, 21}, {31, 19}, 70},   // backlog
    {{637, 21}, {35, 19}, 102},  // save
    {{673, 21}, {39, 19}, 138},  // load
    {{543, 21}, {44, 19}, 178},  // quick save
    {{588, 21}, {48, 19}, 223},  // quick load
    {{713, 21}, {47, 19}, 272},  // settings
    {{783, 1}, {15, 15}, 320},   // hides the windows
    {{766, 1}, {15, 15}, 336},   // keeps the tray where it is
}};

// Frames in three pieces side by side, each with its borders and the middle between them.
struct Strip {
    POINT place;
    std::int32_t border, middle, height;
};
inline constexpr Strip Ground{{1, 1}, 16, 16, 41};
inline constexpr Strip Trim{{51, 1}, 16, 16, 41};
inline constexpr Strip WideFocus{{101, 1}, 10, 10, 18};
inline constexpr Strip SmallFocus{{133, 1}, 5, 5, 15};

inline constexpr RECT AutoSaveNotice{97, 68, 190, 84};

}  // namespace SystemTrayArt
