// What the menus of the field map and of the status menu offer beside their own: saving, loading, the settings, the way
// back to the title. A menu starts the function as its child, and hears from it in TaskMsg_ChildEvent; it decides
// itself what follows.
#pragma once

#include <cstdint>

#include "tasksystem/TaskInfo.h"

enum class SystemFunction : std::uint8_t { Save, Load, QuickSave, QuickLoad, Backlog, Settings, ReturnToTitle };

/// The codes of SSystemFunctionEvent.
namespace SystemFunctionCode {
inline constexpr std::int32_t ScreenOpened = 0, ScreenClosed = 1;
inline constexpr std::int32_t Over = 3;           ///< Nothing is left to do.
inline constexpr std::int32_t LoadSlot = 4;       ///< The player has chosen a saved game.
inline constexpr std::int32_t ReturnToTitle = 5;  ///< The player wants back to the title. The screen is black already.
}  // namespace SystemFunctionCode

struct SSystemFunctionEvent : STaskEvent {
    std::uint32_t slot = 0;  ///< Of LoadSlot; 0 for a new game.
};

struct SSystemFunction {
    SystemFunction function = SystemFunction::Save;
    // Of the save screen.
    bool noSave = false;
    bool noLoad = false;
    bool captureScreen = false;  ///< The picture of saves is what the player sees now; else it was captured before.
    std::uint32_t movePriority = 0;
    std::uint32_t drawPriority = 0;
};

/// After its last event the task stays until its parent ends it, or until this function puts the next one into the
/// slot. `byMouse` says whether the player uses the mouse, and receives whether he answered a question with it; it may
/// be null.
HRESULT SystemCommonFunctionsCreate(TaskSlot& slot, CTaskInfo* parent, const SSystemFunction& function,
                                    bool* byMouse = nullptr);
