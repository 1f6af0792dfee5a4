#include "menu/PopupMenu.h"

#include "app/Log.h"

namespace GsMenu {

namespace {

/// Null, and a line in the log, when the task is something else.
CTWork_PopupMenu* FindPopupMenu(const CTaskInfo* task) {
    CTWork_PopupMenu* work = nullptr;
    if (const HRESULT hr = GetWork(task, work); Failed(hr)) {
        LogHr(hr);
    }
    return work;
}

}  // namespace

bool CTWork_PopupMenu::HasFocus() const {
    const GsUIF::CItem* const menu = m_menu.Get();
    for (std::size_t i = 0; menu && i < menu->GetChildCount(); ++i) {
        if (menu->GetChildAt(i)->HasFocus()) {
            return true;
        }
    }
    return false;
}

void CTWork_PopupMenu::Close(std::int32_t result) {
    SPopupMenuEvent event;
    event.result = result;
    m_task.NotifyParent(event);
    m_task.Deactivate();
}

bool IsPopupMenu(const CTaskInfo* task) {
    return task && FindPopupMenu(task);
}

bool PopupMenuHasFocus(const CTaskInfo* task) {
    const CTWork_PopupMenu* const menu = FindPopupMenu(task);
    return menu && menu->HasFocus();
}

void ClosePopupMenu(const CTaskInfo* task) {
    if (CTWork_PopupMenu* const menu = FindPopupMenu(task)) {
        menu->Close(0);
    }
}

}  // namespace GsMenu
