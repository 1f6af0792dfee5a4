#include "MainWindow.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/DialogWindow.h"
#include "windowcontrol/Dialogs.h"

namespace {

constexpr std::uint32_t AnimationTime = 150;  // ms
constexpr std::uint64_t MouseButtons = Button::MouseLeft | Button::MouseRight;
/// These close a notice without a check box as well. Where there is one, the direction keys lead to it.
constexpr std::uint64_t OtherButtons = Button::Up | Button::Down | Button::Left | Button::Right | Button::Menu |
                                       Button::PreviousPage | Button::NextPage | Button::FastForward;

constexpr std::uint32_t PlacementOf(MessageLines lines) {
    switch (lines) {
        case MessageLines::Centred:
            return TextPlacement::Centre | TextPlacement::Bottom;
        case MessageLines::Right:
            return TextPlacement::End | TextPlacement::Bottom;
        case MessageLines::Spread:
            return TextPlacement::Spread | TextPlacement::Bottom;
        default:
            return TextPlacement::Default;
    }
}

class CTWork_MessageDialog final : public CDialogWindow {
public:
    CTWork_MessageDialog(const SMessageDialogParam& message, bool* byMouse)
        : CDialogWindow({.animationTime = AnimationTime, .confirm = message.confirm, .silent = message.silent}),
          m_message(message.text),
          m_lines(message.lines),
          m_byMouse(byMouse) {}

private:
    HRESULT CreateContent() override;
    void Wait() override;
    void DrawContent(std::uint16_t alpha) override;

    const std::u16string m_message;
    const MessageLines m_lines;
    bool* const m_byMouse;
    CTextField m_text;
    bool m_isMousePressed = false;
};

HRESULT CTWork_MessageDialog::CreateContent() {
    constexpr std::int32_t CheckBoxDistance = 10;
    constexpr std::int32_t HeightWithCheckBox = 70;
    RECT ink;
    TRY(SetText(m_text, m_message, PlacementOf(m_lines), ink));
    const std::int32_t checkBox = HasCheckBox() ? DialogCheckBoxSize.cy + HeightWithCheckBox : 2 * TextTop;
    SetHeight(ink.Height() + checkBox);
    const bool isBlock = m_lines == MessageLines::Block || m_lines == MessageLines::AlsoBlock;
    m_text.SetPosition(isBlock ? (GetRect().Width() - ink.Width()) / 2 : TextLeft, GetRect().top + TextTop);
    return CreateItems({}, 0, ink.Height() + TextTop + CheckBoxDistance, {});
}

/// A click anywhere closes it when the button comes up again. While the check box has the focus, the player is busy
/// with that.
void CTWork_MessageDialog::Wait() {
    if (TaskIsQuitDialogActive()) {
        return;
    }
    bool closes = TheInput.IsButtonPushed(Button::Cancel | (HasCheckBox() ? 0 : OtherButtons));
    if (!closes && GetItem(0)->HasFocus()) {
        return;
    }
    if (m_isMousePressed) {
        closes = closes || !TheInput.IsButtonDown(MouseButtons);
    } else {
        m_isMousePressed = TheInput.IsButtonPushed(MouseButtons);
    }
    if (closes || TheInput.IsButtonPushed(Button::Confirm)) {
        if (m_byMouse) {
            *m_byMouse = m_isMousePressed;
        }
        Close();
    }
}

void CTWork_MessageDialog::DrawContent(std::uint16_t alpha) {
    MayFail(m_text.Draw(alpha));
}

/// S_OK when the dialog is to be shown.
HRESULT Check(const SMessageDialogParam& message) {
    if (message.lines > MessageLines::Spread) {
        return LogFail(E_INVALIDARG);
    }
    return TheSystemInf.IsConfirmEnabled(message.confirm) ? S_OK : S_FALSE;
}

}  // namespace

HRESULT MessageDialogEsCreate(TaskSlot& slot, CTaskInfo* parent, const SMessageDialogParam& message, bool* byMouse) {
    const HRESULT hr = Check(message);
    return hr != S_OK ? hr
                      : CDialogWindow::Open(std::make_unique<CTWork_MessageDialog>(message, byMouse), slot, parent,
                                            {message.movePriority, message.drawPriority});
}

HRESULT MessageDialogInterCreate(const SMessageDialogParam& message, bool* byMouse) {
    const HRESULT hr = Check(message);
    return hr != S_OK ? hr : CDialogWindow::OpenModal(std::make_unique<CTWork_MessageDialog>(message, byMouse));
}
