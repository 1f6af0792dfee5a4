// How play moves from one part of the game to the next: the root task runs one part at a time, and a part ends by
// handing the task over to another part's first step.
#pragma once

#include "app/Log.h"
#include "dialogs/MessageBox.h"
#include "tasksystem/TaskUtility.h"

/// What lower rooms start though they can't include it: parts of the game, by their first steps, and a screen. Start-up
/// fills the table.
struct SGameParts {
    TaskProc newGame = nullptr;
    TaskProc title = nullptr;
    HRESULT (*staffRoll)(std::int32_t roll) = nullptr;  ///< A modal screen.
};
extern SGameParts TheGameParts;

/// In a part's first step: gives the root task the part's work. Null when the part before has left its own behind.
template <typename Work, typename... Args>
Work* BeginPart(CTaskInfo& root, GamePart part, Args&&... args) {
    TaskSetCurrentPart(part);
    if (root.GetWork()) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"工作のワークが設定されたままです。");
        return nullptr;
    }
    return TaskAttachWork<Work>(&root, TaskReleaseWorkProc, std::forward<Args>(args)...);
}

/// The last call of a part: its work is gone afterwards, and the next part begins in the next frame.
STaskResult EndPart(CTaskInfo& root, TaskProc next);

/// What a part shows: the root task itself is never drawn, so a child draws in its name.
class CPartScreen {
public:
    CPartScreen() = default;
    ~CPartScreen();
    CPartScreen(const CPartScreen&) = delete;
    CPartScreen& operator=(const CPartScreen&) = delete;

    /// The draw function gets the part's own work.
    HRESULT Show(CTaskInfo& root, TaskProc draw, std::uint32_t drawPriority = 0);

private:
    TaskSlot m_task;
};
