// The system buttons at the lower edge of the story's screen. The tray turns clicks, keys and the wheel into commands
// (TrayCode). Each goes to the parent task first, as an SPanelEvent; what that doesn't take, the owner gets from
// SystemTrayPollButton.
#pragma once

#include <cstdint>

#include "base/Result.h"
#include "tasksystem/TaskInfo.h"
#include "windowcontrol/PanelEvent.h"

/// Bits in the order of the buttons: automatic reading, skipping, backlog, save, load, quick save, quick load,
/// settings, hiding the windows.
namespace TrayButtons {
inline constexpr std::uint32_t All = 0x1FF;
inline constexpr std::uint32_t Modes = 0x3;
}  // namespace TrayButtons

/// What the story allows now. Bits.
namespace TrayAvailability {
inline constexpr std::uint32_t Save = 1, Load = 2, QuickSave = 4, QuickLoad = 8;
}

struct SSystemTrayParam {
    std::uint32_t movePriority = 0;
    std::uint32_t drawPriority = 0;
    std::uint16_t itemId = 0;
    std::uint32_t availability = 0;  ///< TrayAvailability
};

/// SystemTrayLoadArt comes before the first one.
HRESULT SystemTrayCreate(TaskSlot& slot, CTaskInfo* parent, const SSystemTrayParam& param);
bool SystemTrayIsShown(const CTaskInfo* tray);

/// This frame's command. The first who asks gets it, later ones get TrayCode::Taken. Commands end automatic reading and
/// skipping where the settings say so; unless `keepModes`, inputs that would advance the story do so, too.
HRESULT SystemTrayPollButton(CTaskInfo* tray, std::int32_t& code, bool keepModes = false);
/// When this frame's input is meant for a system button, the story's own waits ignore it until the tray's step, whether
/// or not somebody polls the command.
void SystemTrayTakeInput(CTaskInfo* tray);
void SystemTrayEnableInput(CTaskInfo* tray, bool enable);
void SystemTraySetAvailability(CTaskInfo* tray, std::uint32_t availability);
/// Whether the text that is shown can be skipped.
void SystemTraySetButtonMask(CTaskInfo* tray, bool canSkip);
/// The first or last button that can be used; null without one.
GsUIF::CItem* SystemTrayGetEdgeButton(const CTaskInfo* tray, bool first);

/// How long automatic reading still lets the page stand, in ms; 0 for no longer.
HRESULT SystemTraySetAutoWait(CTaskInfo* tray, std::uint32_t milliseconds);
bool SystemTrayIsAutoWaiting(const CTaskInfo* tray);
/// The tray stays for a moment before it hides again.
void SystemTrayRestartHideTimer(CTaskInfo* tray);

// Tasks that need the input for themselves name the buttons (TrayButtons) that stay usable meanwhile; at first all do.
HRESULT SystemTrayAddBlocker(CTaskInfo* tray, const CTaskInfo* task);
HRESULT SystemTraySetBlockerHidden(CTaskInfo* tray, const CTaskInfo* task, std::uint32_t usable);
HRESULT SystemTrayRemoveBlocker(CTaskInfo* tray, const CTaskInfo* task);
