#include "userinterface/UIFEditBox.h"

#include "MainWindow.h"
#include "app/InputPlus.h"
#include "window/GameWindow.h"

namespace GsUIF {

void CEditBoxForm::SetCaret(const std::optional<RECT>& caret) {
    if (TheMainWindow && (caret || m_caret)) {
        TheMainWindow->SetTextInput(caret);
    }
    m_caret = caret;
}

void CEditBoxForm::OnKey(CItem& item, const SItemKeys& keys) {
    constexpr std::uint64_t Starts = Button::Confirm | Button::MouseLeft, Ends = Starts | Button::Cancel;
    constexpr std::int32_t CaretWidth = 2;
    if (m_caret) {
        if (keys.pushed & Ends) {
            SetCaret({});
            item.EndCapture();
        }
    } else if (keys.pushed & Starts) {
        const RECT place = item.GetScreenRect();
        SetCaret(RECT{place.left, place.top, place.left + CaretWidth, place.bottom});
        item.BeginCapture();
    } else {
        IItemHandler::OnKey(item, keys);
    }
}

bool CEditBoxForm::OnFocusGained(CItem& item, CItem* /*previous*/, bool byMouse) {
    item.NotifyParent({.event = byMouse ? ItemEvent::FocusByMouse : ItemEvent::FocusByKeys, .item = &item});
    return false;
}

bool CEditBoxForm::OnFocusLost(CItem& item, CItem* /*next*/) {
    SetCaret({});
    item.NotifyParent({.event = ItemEvent::FocusLost, .item = &item});
    return false;
}

}  // namespace GsUIF
