// The choices of the story and of battles: up to six wide buttons in the middle of the screen. The window is a task
// that ends by itself after the choice; its slot is then empty and the result stands.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "base/Result.h"
#include "directgraphics/Surface.h"
#include "tasksystem/TaskInfo.h"

namespace GsUIF {
class CItem;
}

enum class ChoiceUsage : std::uint32_t { Selectable = 0, Disabled = 1, Hidden = 2 };

struct SChoice {
    static constexpr std::size_t MaxLength = 60;

    std::u16string text;
    ChoiceUsage usage = ChoiceUsage::Selectable;
};

/// What the choice leaves behind. The window and its opener share it: either may end first.
struct SChoiceOutcome {
    std::int32_t result = -1;  ///< The choice's place among those that are shown, from 0 on.
    CSSurface thumbnail;       ///< The scene before the choice, for a save, if it was asked for.
};

struct SDestCreateParams {
    static constexpr std::size_t MaxChoices = 6;

    std::uint32_t movePriority = 0;
    std::uint32_t drawPriority = 0;
    std::span<const SChoice> choices;
    std::shared_ptr<SChoiceOutcome> outcome;
    bool makesThumbnail = false;
    /// The system buttons: after the choice only automatic reading and skipping stay usable. Must outlive the window;
    /// may be null.
    const TaskSlot* tray = nullptr;
};

/// E_FAIL when none of the choices can be selected.
HRESULT DestCreate(TaskSlot& slot, CTaskInfo* parent, const SDestCreateParams& params);
/// False while the player is to choose, and when there is no window.
bool DestIsRunning(const CTaskInfo* window);
/// Off while something else interrupts the story, such as a menu: the choices stay, but can't be chosen.
HRESULT DestEnableInput(CTaskInfo* window, bool enable);
/// The first or last button that can be chosen; null without one.
GsUIF::CItem* DestGetEdgeButton(const CTaskInfo* window, bool first);
