// A popup menu that runs as a task of its own, and what its opener asks of it. The opener learns of its end by
// TaskMsg_ChildEvent.
#pragma once

#include <cstdint>

#include "tasksystem/TaskInfo.h"
#include "userinterface/UIFItem.h"

namespace GsMenu {

struct SPopupMenuEvent : STaskEvent {
    std::int32_t result = 0;  ///< 0: closed without a choice.
};

class CTWork_PopupMenu : public ITaskWork {
public:
    explicit CTWork_PopupMenu(CTaskInfo& task) : m_task(task) {}

    /// The menu's item; its direct children are the entries.
    GsUIF::CItemOwner& GetMenu() { return m_menu; }
    bool HasFocus() const;
    /// Tells the opener; the task ends with this frame.
    void Close(std::int32_t result);

private:
    CTaskInfo& m_task;
    GsUIF::CItemOwner m_menu;
};

bool IsPopupMenu(const CTaskInfo* task);
/// Whether one of its entries has the focus.
bool PopupMenuHasFocus(const CTaskInfo* task);
void ClosePopupMenu(const CTaskInfo* task);

}  // namespace GsMenu
