#include "userinterface/UIFButton.h"

#include "app/InputPlus.h"

namespace GsUIF {

namespace {

/// Change the state before calling it: the parent may answer by moving the focus or destroying the button.
bool Notify(CItem& item, ItemEvent event) {
    return item.NotifyParent({.event = event, .item = &item});
}

}  // namespace

std::uint64_t CButtonForm::MouseButtons() const {
    return m_options.rightButton ? Button::MouseLeft | Button::MouseRight : Button::MouseLeft;
}

void CButtonForm::OnKey(CItem& item, const SItemKeys& keys) {
    switch (m_state) {
        case State::Focused:
            if (KeyFocused(item, keys)) {
                return;
            }
            break;
        case State::Pressed:
            KeyPressed(item, keys);
            return;
        case State::PressedOutside:
            if (!(keys.held & MouseButtons())) {
                const bool staysFocused = item.KeepsFocus();
                item.InvalidateHover();
                item.KillFocus();
                if (staysFocused) {
                    item.SetFocusQuietly();
                }
            }
            return;
        case State::Idle:
            break;
    }
    IItemHandler::OnKey(item, keys);
}

bool CButtonForm::KeyFocused(CItem& item, const SItemKeys& keys) {
    if (keys.pushed & Button::Confirm) {
        if (item.IsUnusable()) {
            return false;
        }
        Notify(item, ItemEvent::Decided);
        return true;
    }
    if (keys.pushed & Button::Cancel) {
        if (Notify(item, ItemEvent::Cancelled)) {
            item.KillFocus();
        }
        return true;
    }
    const std::uint64_t pressing = m_options.pressOnHold ? keys.held : keys.pushed;
    if (!(pressing & MouseButtons()) || item.IsUnusable()) {
        return false;
    }
    m_state = State::Pressed;
    if (!m_options.pressOnHold) {
        item.BeginCapture();
    }
    Notify(item, ItemEvent::Pressed);
    return true;
}

void CButtonForm::KeyPressed(CItem& item, const SItemKeys& keys) {
    if (!(keys.held & MouseButtons())) {
        m_state = State::Focused;
        item.EndCapture();
        item.InvalidateHover();
        Notify(item, ItemEvent::Clicked);
    } else if (keys.repeated & MouseButtons()) {
        Notify(item, ItemEvent::Repeated);
    }
}

void CButtonForm::OnMouse(CItem& item, POINT /*position*/, bool inside) {
    if (m_state == State::Pressed && !inside) {
        m_state = State::PressedOutside;
        Notify(item, ItemEvent::DraggedOff);
    } else if (m_state == State::PressedOutside && inside) {
        m_state = State::Pressed;
        Notify(item, ItemEvent::Pressed);
    }
}

bool CButtonForm::OnFocusGained(CItem& item, CItem* /*previous*/, bool byMouse) {
    m_state = State::Focused;
    Notify(item, byMouse ? ItemEvent::FocusByMouse : ItemEvent::FocusByKeys);
    return false;
}

bool CButtonForm::OnFocusLost(CItem& item, CItem* /*next*/) {
    m_state = State::Idle;
    Notify(item, ItemEvent::FocusLost);
    return false;
}

}  // namespace GsUIF
