#pragma once

#include <cstdint>

#include "tasksystem/TaskInfo.h"
#include "userinterface/UIFItem.h"

/// What system buttons and choices tell their parent task, and ask it: the code is one of TrayCode. A parent that takes
/// care of a command itself answers 1, or a failure.
struct SPanelEvent : STaskEvent {
    // For TrayCode::WhereTo: a direction key leads out of the panel.
    GsUIF::Direction direction = GsUIF::Direction::Up;
    GsUIF::CItem* target = nullptr;  ///< For the answer; null: nowhere.
};

/// The commands of the system buttons. From Save to Settings they are one higher when they were given by mouse.
namespace TrayCode {
inline constexpr std::int32_t None = 0;
inline constexpr std::int32_t Taken = 1;  ///< The tray has used the input; it is nobody else's.
inline constexpr std::int32_t Auto = 2, Skip = 3, HideWindows = 4, Pin = 6;  ///< The same by mouse.
inline constexpr std::int32_t Save = 7, Load = 9, QuickSave = 11, QuickLoad = 13, Backlog = 15, StatusMenu = 17;
inline constexpr std::int32_t Settings = 19;
inline constexpr std::int32_t AutoWaits = 21;  ///< Sent in each frame while automatic reading lets a page stand.
inline constexpr std::int32_t WhereTo = 22;
constexpr bool IsByMouse(std::int32_t code) {
    return code >= Save && code % 2 == 0;
}
}  // namespace TrayCode

/// Asks the parent of a panel's task where a direction key leads that leaves the panel.
GsUIF::CItem* PanelAskWhereTo(CTaskInfo& panel, GsUIF::Direction direction);
